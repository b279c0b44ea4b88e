/*
 * Runs a level from its preparation to its end and ties together the controllers that stand beside
 * it. InitManager prepares the level, OnStateStart generates it, and InitCards turns the cards
 * over and draws the first one from the talon. From then on cards reach the pile through
 * HandleAddingToPile and MoveCardToPile, or through GetTaloonCard. These share _state, the board
 * lists and the holds on cards in flight, from which TellPlayersTurn works out whether the player
 * is to move. A restart gives the cards back, clears the lists and initializes the controllers
 * again.
 */
#include "game/MinigameManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Collider.h"
#include "engine/Scenes.h"
#include "game/BoardCardItem.h"
#include "game/LevelEvents.h"
#include "game/MemoryManager.h"
#include "game/MinigameCardController.h"
#include "game/MinigameCards.h"
#include "game/MinigameMove.h"
#include "game/MinigameResultController.h"
#include "game/MinigameSequencer.h"
#include "game/MinigameState.h"
#include "game/MinigameTweeningController.h"
#include "game/MinigameUndoController.h"
#include "game/Pile.h"
#include "game/PowerUpHints.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/DifficultyManager.h"
#include "levels/GradingManager.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelSetup.h"
#include "levels/MinigameBotController.h"
#include "levels/deal/DeterministicRNG.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/Blanket.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardBlocker.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/SpecialItemsManager.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/StreakManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "player/InitialData.h"
#include "player/LeagueStanding.h"
#include "player/Purse.h"
#include "player/SagaStanding.h"
#include "player/TutorialProgress.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

DESCRIBE(MinigameManager, minigameCards, boardCardTakenEvent, talonCardTakenEvent, playersTurnEvent,
    rewardAddedToTalonEvent, rewardAddedToTalonParametrizedEvent, rewardRemovedFromTalonEvent,
    rewardRemovedFromTalonParametrizedEvent, OnStateStart, MoveTaloonAtStart, TweenNewCardsToBoard,
    OnInitialData)

MinigameManager::MinigameManager() = default;
// Stands here because a unique_ptr can destroy what it owns only where that type is complete, as
// the includes above make it.
MinigameManager::~MinigameManager() = default;

void MinigameManager::Validate() const {
  // Pairs a check with its message. The first event that is missing throws, so a second one shows
  // up after the first has been assigned.
  const std::pair<bool, const char*> events[] = {
      {bool(boardCardTakenEvent), "Board card taken event is not assigned"},
      {bool(talonCardTakenEvent), "Talon card taken is not assigned"},
      {bool(playersTurnEvent), "Player's turn event is not assigned"},
      {bool(rewardAddedToTalonEvent), "Reward added to talon is not assigned"},
      {bool(rewardRemovedFromTalonEvent), "Reward removed from talon is not assigned"},
      {bool(rewardAddedToTalonParametrizedEvent),
          "Reward added parametrized from talon is not assigned"},
      {bool(rewardRemovedFromTalonParametrizedEvent),
          "Reward removed parametrized from talon is not assigned"},
  };
  for (const auto& [isAssigned, message] : events) {
    if (!isAssigned) throw std::runtime_error(message);
  }
}

// ---- Who works with it

// Those of the level's scene go with it; the next scene brings new ones.
template <class T>
static Ref<T> FindInScenes(Ref<T>& cache) {
  // Searches while the cache is empty. If there is no such object yet the result is null, and the
  // next call searches again.
  if (!cache) cache = FindInWorld<T>();
  return cache;
}

Ref<Talon> MinigameManager::talon() { return FindInScenes(_taloon); }
Ref<Pile> MinigameManager::pile() { return FindInScenes(_pile); }
Ref<Purse> MinigameManager::purse() { return FindInScenes(_purse); }
Ref<LevelGenerator> MinigameManager::levelGenerator() { return FindInScenes(_levelGenerator); }

// The controllers share the manager's object and don't change with the scene, so these getters
// need no cache.
MinigameCardController& MinigameManager::minigameCardController() {
  return Owner().Get<MinigameCardController>();
}
MinigameTweeningController& MinigameManager::minigameTweeningController() {
  return Owner().Get<MinigameTweeningController>();
}
MinigameResultController& MinigameManager::minigameResultController() {
  return Owner().Get<MinigameResultController>();
}
MinigameUndoController& MinigameManager::minigameUndoController() {
  return Owner().Get<MinigameUndoController>();
}
MinigameBotController& MinigameManager::minigameBotController() {
  return Owner().Get<MinigameBotController>();
}
PowerUpHints& MinigameManager::powerUpHints() { return Owner().Get<PowerUpHints>(); }
AdhocMinigameController& MinigameManager::adhocMinigameController() {
  return Owner().Get<AdhocMinigameController>();
}

LevelScenarioController& MinigameManager::levelScenarioController() {
  // Made at the first call and kept from then on. Init calls this already, to hand it to the adhoc
  // controller.
  if (!_levelScenarioController) {
    _levelScenarioController = std::make_unique<LevelScenarioController>();
  }
  return *_levelScenarioController;
}

// The card controller stores talon and pile in its Initialize, so without this call it would hold
// on to those of a former scene.
void MinigameManager::ReinitializeControllers() {
  minigameBotController().Initialize(*this);
  minigameCardController().Initialize(*this);
  minigameUndoController().Initialize(*this);
  minigameResultController().Initialize(*this);
  minigameTweeningController().Initialize(*this);
}

// ---- The level's life

void MinigameManager::Init() {
  adhocMinigameController().SetReferences(*this, levelScenarioController());
  minigameBotController().ReadBuild();
  minigameBotController().InitSelectedSeeds();
  minigameResultController().Initialize(*this);  // hears of the player's progress before any level
  sequencer = Owner().Get<MinigameSequencer>();
  if (ResourcesManager* resources = Manager::Get<ResourcesManager>()) {
    // Reads levelProgress at the time of the call, so the resources follow the player's progress
    // and not the value it had during Init.
    resources->levelProgress = [this] { return levelProgress; };
  }
}

void MinigameManager::InitManager() {
  sequencer->Init();
  // Goes before PrepareGame, which places talon and pile through the card controller and needs the
  // references stored here.
  ReinitializeControllers();
  minigameResultController().ResetCardScores();
  PrepareGame();
  Manager::Get<GradingManager>()->OnMinigameStart();
  SaveToMissedCards(true);
  // Needs the levelName that PrepareGame has just set.
  Manager::Get<SpecialMechanicsManager>()->CheckUsedMechanics(levelName);
  adhocMinigameController().EnableDynamicSystem();
  Manager::Get<StreakManager>()->OnMinigameStart();
  Manager::Get<BoosterManager>()->OnMinigameStart();
  powerUpHints().SetUpPowerUpAnimationFromModel();
}

void MinigameManager::PrepareGame() {
  minigameCardController().SetPileTaloonPositions();
  // For the bot the state is Playing from the start, as in OnStateStart and SetState.
  _state = botEnabled() ? GameState::Playing : GameState::Init;
  levelGenerated = false;
  minigameCardController().ResetCanAddExtraCards();

  minigameState = dynamic_cast<MinigameState*>(TheScreens().currentState());
  // The cast gives null on another kind of screen, and the lines below read the level's name and
  // number from it.
  if (!minigameState) throw std::logic_error("A level starts from its screen alone");
  levelName = minigameState->levelName();
  levelNumber = minigameState->levelNum();

  // The loading screen has loaded it already; a developer's restart may ask for another one.
  if (levelGenerator()->levelSetup && LevelGenerator::levelName() == levelName) {
    return FinishGamePrepareation();
  }
  LevelGenerator::AssignLevelName(levelName);
  // The rest of the preparation runs as a callback, so InitManager may go on before it is done. If
  // loading fails the player lands in the main hub.
  LoadLevelSetup(Do(&MinigameManager::FinishGamePrepareation), 0,
      Do([] { TheScreens().SetState("MainHubState"); }));
}

void MinigameManager::LoadLevelSetup(Action OnLevelLoaded, int botLevelIndex, Action OnFailed) {
  LevelGenerator::LoadLevel(std::move(OnLevelLoaded), botLevelIndex, std::move(OnFailed));
}

// Both ways through PrepareGame end here, directly for a level that is there already, or after a
// load.
void MinigameManager::FinishGamePrepareation() {
  levelGenerator()->InitGradedCardsCount();
  minigameBotController().InitBot();
  minigameBotController().CheckIfTalonCheaterIsEnabled(levelName);
  minigameBotController().SetCardsToStartChecking(*levelGenerator());
}

void MinigameManager::OnStateStart() {
  // Moves left from an earlier game refer to cards that have gone back to the pool, so they are
  // dropped before the new deal.
  minigameUndoController().ClearMoves();
  checkCardOnPile = true;
  _state = botEnabled() ? GameState::Playing : GameState::Dealing;
  StartGame();
}

void MinigameManager::StartGame() {
  HandleDifficulty();
  adhocMinigameController().InitDeck();
  levelGenerator()->GenerateLevel();
  Manager::Get<GradingManager>()->OnMinigameStart();
}

void MinigameManager::HandleDifficulty() {
  // Games that the bot plays don't count for the difficulty.
  if (!botEnabled()) Manager::Get<DifficultyManager>()->AddToGamesPlayed();
}

void MinigameManager::InitCards() {
  // Cards are turned over before the first draw, because the draw looks for a missed match on the
  // board.
  minigameCardController().DetectForAllCards();
  if (adhocMinigameController().useDynamicSystem) adhocMinigameController().SetStartingCards();
  // Opens the pile. With an empty talon nothing is drawn and the level starts without a pile card.
  GetTaloonCard();
  Manager::Get<SpecialItemsManager>()->SetItemsNumber();
  minigameBotController().RunBot();
  minigameState->EnableLevelSettingsButton(true);
}

void MinigameManager::RestartGameNormal() {
  // Goes before ResetValues, so that cards being reset still find the lists filled.
  DestroyObjects();
  ResetValues();
  ReinitializeControllers();
  Manager::Get<StreakManager>()->OnMinigameStart();
}

void MinigameManager::RestartGameBot() {
  RestartGameNormal();
  adhocMinigameController().GenerateSeed(levelName);
}

static void ReturnAllCards() {
  MemoryManager& memory = *Manager::Get<MemoryManager>();
  const bool botPlays = App::Current().instant;
  // TakenCards returns a list of its own, so giving cards back doesn't disturb the loop.
  for (const Ref<SceneObject>& card : memory.TakenCards()) {
    // What is on a card goes while it still knows of it. The bot, whose games end at once, goes on
    // knowing: the next game resets its cards anyway.
    if (!botPlays) card->Get<BoardCard>().ResetCard();
    card->SetActive(false);
    // As isForgotten, true spares the Renew in TemplatePool::Return. For a player it is false, and
    // references still held to the card come up empty.
    memory.ReturnPooledCard(*card, botPlays);
  }
}

// They stand in their scene, below nothing else.
static void DestroyPieces() {
  // The pieces are gathered first and destroyed afterwards, since Destroy may change the children
  // that these loops walk through.
  std::vector<Ref<SceneObject>> pieces;
  for (const auto& scene : WorldRoot().Children()) {
    for (const auto& object : scene->Children()) {
      if (object->Alive() && (object->Find<CardBlocker>() || object->Find<Blanket>())) {
        pieces.push_back(*object);
      }
    }
  }
  for (const Ref<SceneObject>& piece : pieces) piece->Destroy();
}

void MinigameManager::DestroyObjects() {
  ReturnAllCards();
  // Told while blockers and blankets still stand; its lists are cleared after they have been
  // destroyed.
  Manager::Get<SpecialMechanicsManager>()->GameOver();
  DestroyPieces();
  Manager::Get<SpecialMechanicsManager>()->ClearLists();
}

void MinigameManager::ResetValues() {
  checkCardOnPile = true;
  SetGameFinished(false);
  talon()->talonCards.clear();
  boardCards.clear();
  revealedBoardCards.clear();
  pile()->pilledCards.clear();
}

void MinigameManager::UnloadScene() {
  DestroyObjects();
  // Unlike ResetValues this leaves the cards of talon and pile alone, because both go with the
  // scene. The two lists below belong to the manager and would stay.
  SetGameFinished(false);
  boardCards.clear();
  revealedBoardCards.clear();
  App::State<Scenes>().Unload("Gameplay");
}

void MinigameManager::StartDebugGame() { levelGenerator()->RaiseGameStartEvent(); }

void MinigameManager::SetState(GameState state) {
  _state = botEnabled() ? GameState::Playing : state;
  TellPlayersTurn();
}

void MinigameManager::TellPlayersTurn() {
  // Worked out anew at each call, as the parts change at different times. With two cards in flight
  // the first landing finds the other hold still taken and raises nothing, and the second landing
  // raises the event.
  const bool canThink = _state == GameState::Playing && !botEnabled() && !gameFinished() &&
                        cardsMovingToPile.IsFree() && !Manager::Get<StreakManager>()->IsPaying();
  if (canThink && pile() && !pile()->pilledCards.empty()) playersTurnEvent->Raise();
}

void MinigameManager::GoOn() {
  // A finished game goes before a chosen booster, so with both the state is Won. For the bot
  // SetState makes Playing of whatever is passed.
  const bool isToolChosen = bool(Manager::Get<BoosterManager>()->currentBooster);
  SetState(gameFinished() ? GameState::Won
           : isToolChosen ? GameState::Booster
                          : GameState::Playing);
  HandleUndoButtonHiding();
}

bool MinigameManager::botEnabled() const { return Owner().Get<MinigameBotController>().botEnabled; }
void MinigameManager::SetBotEnabled(bool enabled) {
  // Both flags get the same value here. ReturnAllCards goes by instant, the rest of this class by
  // botEnabled.
  minigameBotController().botEnabled = App::Current().instant = enabled;
}

// ---- Locks

Hold MinigameManager::LockInput(BlockInputType inputs, std::source_location by) {
  // The lock lasts as long as the returned Hold, so a caller who doesn't keep it unlocks at once.
  return App::State<InputLocks>().Take(inputs, by);
}
BlockInputType MinigameManager::inputBlock() const { return App::State<InputLocks>().Taken(); }

bool MinigameManager::CheckIfInputIsBlocked(BlockInputType type) const {
  const int asked = static_cast<int>(type);
  // The whole set asked for must be taken. Asking for 3 while 1 is taken gives 1 & 3 = 1, so
  // false; with 7 taken it gives 3, so true. Asking for nothing is false.
  return asked != 0 && (static_cast<int>(inputBlock()) & asked) == asked;
}

bool MinigameManager::IsIndicatorShown() const {
  const NetworkManager* network = Manager::Get<NetworkManager>();
  // Without a network manager no indicator counts as shown.
  return network && network->isIndicatorShown;
}

// ---- Chance

DeterministicRNG& MinigameManager::random() {
  if (!_random) {
    // Takes the seed as it is at the first use. A later change of currentSeed has no effect until
    // SetRandom puts in another generator, or null, which brings the next call back here.
    _random = std::make_unique<DeterministicRNG>(adhocMinigameController().currentSeed);
  }
  return *_random;
}

void MinigameManager::SetRandom(std::unique_ptr<DeterministicRNG> random) {
  _random = std::move(random);
}

// Callers share one generator, so an additional draw shifts the numbers that later callers get.
int MinigameManager::SeededRandomRange(int min, int max) { return random().Next(min, max); }

Card MinigameManager::GetRandomCard(CardColor color) {
  DeckOfCards& deck = levelScenarioController().deck;
  int cardsToRemove = 0;
  // For a continuous set this is the part of the deck that the level doesn't deal. A deckCount of
  // 52 with 30 board and 10 talon elements gives 12; with 60 elements it gives 0 instead of -8.
  if (const auto& level = levelGenerator()->levelSetup; level && level->continousSet) {
    const int dealt = static_cast<int>(level->GetElementOfType<CardElement>().size() +
                                       level->GetElementOfType<TalonCardElement>().size());
    cardsToRemove = std::max(0, deck.deckCount - dealt);
  }
  // A copy, so that the filter below leaves the deck itself whole. With the color None nothing is
  // filtered out.
  std::vector<Card> available = deck.allCards;
  if (color != CardColor::None) {
    std::erase_if(available, [color](const Card& card) { return card.color != color; });
  }
  return deck.GetRandomCard(cardsToRemove, available);
}

// ---- Taking a card

void MinigameManager::HandleAddingToPile(BoardCard& boardCard) {
  minigameResultController().AddCardScore(boardCard, minigameTweeningController());
  lastCard = boardCard.ToNewCard();
  lastBoardCard = boardCard;
  AddToPile(boardCard);
  boardCard.ActivateShadow();
  // Set just before the event is raised. Listeners have to read it then, as the next card
  // overwrites it.
  boardCardTakenEvent->taken = boardCard;
  boardCardTakenEvent->Raise();
}

void MinigameManager::MoveCardToPile(BoardCard& boardCard) {
  // Asked before CardTakenFromBoard, so the flight goes by the state the card had on the board.
  const bool isRoped = boardCard.cardMechanicsController->isRoped();
  // It counts as moving while this callback lives, so a cancelled flight gives it back, too.
  const auto moving = std::make_shared<Hold>(cardsMovingToPile.Take());
  minigameTweeningController().MoveBoardCardToPile(boardCard, isRoped, Do([this, moving] {
    // Given back first, or TellPlayersTurn below would still count this card as moving. If an
    // automatic card sets off in the next step, it takes its own hold and the turn waits for that
    // one.
    moving->reset();
    MoveAutoCollectableCards();
    HandleWinConditions();
    HandleUndoButtonHiding();
    powerUpHints().HandlePowerUpAnimation();
    TellPlayersTurn();
  }));
  boardCard.cardMechanicsController->CardTakenFromBoard();
}

void MinigameManager::PlayWhateverFits(BoardCard& boardCard, bool addMove) {
  // Checking is off for this one Play and on again right after it, whatever it was before.
  EnableCardChecking(false);
  boardCard.cardItem->Play(boardCard, addMove);
  EnableCardChecking(true);
}

void MinigameManager::CountStreak(BoardCard& boardCard) {
  if (boardCard.isCountingStreak) Manager::Get<StreakManager>()->OnBoardCard();
}

void MinigameManager::GetTaloonCard() {
  Talon& taloon = *talon();
  // A wind that blows from the first moment on keeps no level from being opened.
  const bool isToolAtWork = _state == GameState::Booster && !pile()->pilledCards.empty();
  if (taloon.talonCards.empty() || isToolAtWork) return;
  // Goes before the card is taken, so that a change to the talon already counts for this draw.
  minigameBotController().HandleTalonManipulation();
  // Has to look before the draw, while the old card still lies on top of the pile; afterwards the
  // board would be compared with the new one.
  if (!botEnabled()) CheckIfMissedMatch();

  const Ref<BoardCard> card = taloon.GetTaloonCard();
  Manager::Get<BoosterManager>()->ResetWinningBooster();
  card->StartRevealing();
  AddToPile(*card);
  sequencer->AddMoveToHistory(std::to_string(card->GetElementId()));

  const auto moving = std::make_shared<Hold>(cardsMovingToPile.Take());
  minigameTweeningController().MoveFromTalonToPile(*card, Do([this, moving] {
    // As in MoveCardToPile, the hold ends before the turn is announced.
    moving->reset();
    powerUpHints().HandlePowerUpAnimation();
    TellPlayersTurn();
  }));
  minigameTweeningController().MoveTalonForward(1, 0);
  // Asked after the draw, so the lose panel comes up as soon as the last card has been taken.
  minigameCardController().OnTalonEnd();
  lastTalonCard = card;

  auto draw = std::make_unique<TaloonToPileMove>(card);
  // The drawn card is on the pile by now, so a size of 1 means that the pile was empty, and 2 or
  // more that an older card lies below.
  if (pile()->pilledCards.size() > 1) {
    AddMove(std::move(draw));
    talonCardTakenEvent->Raise();
  } else {
    // On an empty pile it is part of the move that has emptied it. The one that opens a level has
    // none and stays: undone, it would leave no card to play on.
    AddAdditionalMove(std::move(draw));
  }
  Manager::Get<StreakManager>()->OnTalonCard();
  minigameCardController().OnTalonCardTaken();
  adhocMinigameController().SetNewRevealingTalonCard(*card);
}

bool MinigameManager::CheckIfMissedMatch() {
  const bool missed =
      minigameTweeningController().ShakeIfMissedMatch(minigameCardController().missedMatchEvent);
  // The shaking also tells whether a match was missed, and just then a mistake goes on record.
  if (missed) levelScenarioController().AddMinigameMistake(MinigameMistakeType::missedMatch);
  return missed;
}

void MinigameManager::DestroyBoardCard(BoardCard& boardCard) {
  // The vine takes the blow. The card isn't given back to the pool here, and none of the steps
  // below happen.
  if (boardCard.IsUnderVine()) return boardCard.cardMechanicsController->OnVineCut();

  lastCard = boardCard.ToNewCard();
  boardCard.SetState(CardState::None);
  boardCard.RevealUnderCards();
  // Leaves the list before the win check, which therefore sees the board without this card.
  RemoveFromBoardCards(boardCard);
  HandleWinConditions();
  boardCard.DisableCollider();
  boardCard.Owner().SetActive(false);
  // Comes last, because from here on the pool may hand the same object out again.
  Manager::Get<MemoryManager>()->ReturnPooledCard(boardCard.Owner());
}

void MinigameManager::CutVine(BoardCard& targetCard, Action callback) {
  const Ref<BoardCard> topCard = pile()->GetTopCard();
  if (pile()->pilledCards.empty()) GetTaloonCard();
  if (botEnabled()) {
    // The bot waits for no movement: the callback runs at once, and the card is hidden without a
    // flight.
    callback();
    topCard->Owner().SetActive(false);
  } else {
    minigameTweeningController().CutCard(*topCard, targetCard, std::move(callback));
  }
}

void MinigameManager::AddToTalonOnTop(BoardCard& boardCard, bool reward) {
  // Listeners hear of the reward before the controller puts it on the talon, so talonCards doesn't
  // show the new place yet.
  if (reward) TellRewardAdded(boardCard);
  minigameCardController().AddToTaloonOnTop(boardCard);
}

void MinigameManager::AddToTalonAtRandom(BoardCard& boardCard, int index, bool reward) {
  if (reward) TellRewardAdded(boardCard);
  minigameCardController().AddToTalonAtRandom(boardCard, index);
}

void MinigameManager::TellRewardAdded(BoardCard& boardCard) {
  rewardAddedToTalonEvent->Raise();
  // The first event says just that there was a reward, the second carries the card and needs it
  // filled in before it is raised.
  rewardAddedToTalonParametrizedEvent->taken = boardCard;
  rewardAddedToTalonParametrizedEvent->Raise();
}

// ---- Undo

void MinigameManager::UndoPilledCardToTaloon(BoardCard& boardCard) {
  // Withdrawn now; left to AddToTaloonOnTop, the panel would stay until the card has landed.
  minigameCardController().HideLosePanel();
  minigameTweeningController().MoveFromPileToTalon(boardCard, Do([this, card = Ref(boardCard)] {
    // The flight takes time, and the card may be gone when it ends, so the reference is tested
    // first.
    if (card) minigameCardController().AddToTaloonOnTop(*card);
  }));
  minigameTweeningController().TweenWholeTaloonBackwards(1);
}

void MinigameManager::UndoRewardCard(BoardCard& boardCard, int talonDistance) {
  Manager::Get<StreakManager>()->AddInitializedCard(boardCard.ToNewCard());
  const std::vector<Ref<BoardCard>>& cards = talon()->talonCards;
  const auto place = std::ranges::find(cards, Ref(boardCard));
  const int index = place == cards.end() ? -1 : static_cast<int>(place - cards.begin());
  // Counts the place from the end of the talon. Of 5 cards the one at index 4 gives 1 and the one
  // at index 1 gives 4. A card that isn't found has index -1 and gives 6, one more than there are.
  minigameTweeningController().MoveTalonForward(
      talonDistance, static_cast<int>(cards.size()) - index);
  boardCard.SetState(CardState::None);  // it leaves, and moves up with the others no more
  minigameTweeningController().MoveRewardCardBack(boardCard, Do([this, card = Ref(boardCard)] {
    if (card) DestroyBoardCard(*card);
    if (talon()->talonCards.empty()) minigameCardController().ShowLosePanel();
  }));
  // Here the event with the card goes first and the plain one second, the reverse of
  // TellRewardAdded.
  rewardRemovedFromTalonParametrizedEvent->untaken = boardCard;
  rewardRemovedFromTalonParametrizedEvent->Raise();
  rewardRemovedFromTalonEvent->Raise();
}

// ---- Win and lose

void MinigameManager::GameOver() { minigameState->GameOver(); }
void MinigameManager::OnInitialData(InitialData& data) {
  // The braces build a std::vector<bool> from the message's own list, since SetLevelProgress takes
  // no other type.
  SetLevelProgress(
      data->levelprogress(), {data->playerresults().begin(), data->playerresults().end()});
}

int MinigameManager::GetLevelProgress() {
  if (App::State<LeagueStanding>().hasOwnLevels) return levelProgress;  // they aren't on the map
  // A replayed level can lower the result but not raise it. At a progress of 30, replaying 12
  // gives 12, a value of 35 gives 30, and none at all gives 30.
  return std::min(App::State<SagaStanding>().replayedLevel.value_or(levelProgress), levelProgress);
}
// False in a league with levels of its own, where GetLevelProgress returns levelProgress itself.
bool MinigameManager::IsReplay() { return GetLevelProgress() < levelProgress; }

bool MinigameManager::IsInitialTutorialLevel() {
  return levelName.starts_with("tut") && App::State<TutorialProgress>().isTeaching;
}

bool MinigameManager::AreBasicTutorialsFinished() const {
  constexpr int lessons = 7;  // levels
  // The seventh level isn't enough: 7 gives false, 8 gives true.
  return levelProgress > lessons;
}

bool MinigameManager::CheckIfPlayerFinishedLevels() {
  // At a progress of 20 this asks for the name at 21. An empty name ends the test before the
  // resources are asked for it.
  const auto next = ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(levelProgress + 1);
  // The order may name levels that are still to be drawn.
  return next.empty() || !Manager::Get<ResourcesManager>()->GetLevelLocally(next);
}

void MinigameManager::SuggestInteraction() {
  if (!botEnabled()) minigameTweeningController().SuggestInteraction();
}
