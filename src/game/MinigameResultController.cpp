/*
 * Keeps the coin tally of a level's taken board cards, detects when the board is won and books a
 * win or a loss. HandleWinConditions starts the win: WinSequenceCO waits for streak payments and
 * prices the cards left over, then WinCO animates them, books the coins and replaces the level's
 * screen. Both coroutines run across frames and read the manager's state as they go, so the
 * level's objects must outlive them. A loss takes the short path through OnLoseSaveResult. Both
 * endings feed the same short history of results, which goes to the DifficultyManager.
 */
#include "game/MinigameResultController.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <stdexcept>

#include "game/BoardCardItem.h"
#include "game/LevelEvents.h"
#include "game/MinigameCardController.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/MinigameTweeningController.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "game/WinGameState.h"
#include "levels/DifficultyManager.h"
#include "levels/GradingManager.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/StreakManager.h"
#include "model/CurrencyModule.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "player/CurrencyManager.h"
#include "player/LeagueStanding.h"
#include "player/PlayerDataManager.h"
#include "player/Purse.h"
#include "player/SagaStanding.h"
#include "player/SolitaireEventsSender.h"
#include "presentation/ScreenEffectsManager.h"
#include "presentation/TweeningManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(ScoreConfig, firstCardScore, nextCardBonus)
DESCRIBE(MinigameResultController, scoreConfig, levelWonEvent, starsObtainedEvent)

void MinigameResultController::Validate() const {
  // All three are dereferenced later without a check, so a missing one has to stop here.
  if (!scoreConfig) throw std::runtime_error("score config is not assigned");
  if (!levelWonEvent) throw std::runtime_error("level won event is not assigned");
  if (!starsObtainedEvent) throw std::runtime_error("stars obtained is not assiged");
}

void MinigameResultController::Initialize(MinigameManager& manager) { minigameManager = manager; }

// Has to run before a level's first card is taken: the running price starts at 0, not at the
// configured one, and the last level's sum would be carried on.
void MinigameResultController::ResetCardScores() {
  cardScoreSum = 0;
  currentCardScore = scoreConfig->firstCardScore;
}

void MinigameResultController::AddCardScore(
    BoardCard& boardCard, MinigameTweeningController& tweening) {
  // The animation gets the price before it is raised. With a first score of 10 and a bonus of 5,
  // three cards pay 10, 15 and 20, and the sum is 45.
  tweening.PlayCurrencyAnimation(boardCard, currentCardScore);
  cardScoreSum += currentCardScore;
  currentCardScore += scoreConfig->nextCardBonus;
}

// ---- The win

bool MinigameResultController::CheckIfWon() {
  const auto mustBeCollected = [](const Ref<BoardCard>& card) {
    return card->currentState != CardState::Pile && !card->cardItem->doesntRequireCollectingToWin;
  };
  // An empty board passes this test, so cards still on their way are asked about separately below.
  if (std::ranges::any_of(minigameManager->boardCards, mustBeCollected)) return false;
  if (!minigameManager->cardsToCome.IsFree()) return false;
  minigameManager->SetState(GameState::Won);
  return true;
}

void MinigameResultController::HandleWinConditions() {
  // Once won, later calls do nothing; otherwise the win sequence would start again and pay twice.
  // Nothing in this class sets the flag back.
  if (gameFinished) return;
  gameFinished = CheckIfWon();
  if (!gameFinished) return;
  if (!minigameManager->botEnabled()) minigameManager->pile()->OnWon();
  minigameManager->minigameCardController().HideLosePanel();
  // Not awaited: the caller goes on while the payout runs over the next frames.
  WinSequenceCO();
}

Routine MinigameResultController::WinSequenceCO() {
  // The sum of streak coins is read only after this wait, when the last payment is through.
  const Ref<StreakManager> streakManager = Manager::Get<StreakManager>();
  while (streakManager->IsPaying()) co_await NextFrame();
  if (minigameManager->botEnabled()) co_return;

  Manager::Get<BoosterManager>()->SendWinningBoosterUse();
  const int progress = minigameManager->GetLevelProgress();
  const int levelScore =
      ModelManager::GetModule<LevelsModule>()->GetRewardBaseAmountAtTier(progress);

  // What may stay on the board is paid like the cards of the talon.
  std::vector<Ref<BoardCard>>& talonCards = minigameManager->talon()->talonCards;
  // They are appended to the talon's own list, behind its top card, and are therefore priced
  // first.
  std::ranges::copy_if(minigameManager->revealedBoardCards, std::back_inserter(talonCards),
      [](const Ref<BoardCard>& card) { return card->cardItem->doesntRequireCollectingToWin; });
  const std::vector<int> cardScores = CalculateCardScores(talonCards);
  Manager::Get<GradingManager>()->AddTaloonCardsBonus(static_cast<int>(cardScores.size()));
  co_await WinCO(cardScores, talonCards, levelScore, streakManager->streakCoinsRewardSum);
}

// Walks from the back, since the top card is last in the list, and counts each kind separately.
// For A, B, A from bottom to top, the top A is priced as first of its kind, B as first, the lower
// A as second. The scores come out in that order, the reverse of the cards.
std::vector<int> MinigameResultController::CalculateCardScores(
    const std::vector<Ref<BoardCard>>& cardsLeft) {
  const CurrencyModule* currency = ModelManager::GetModule<CurrencyModule>();
  std::vector<int> scores;
  std::map<std::string, int> countByKind;
  for (auto card = cardsLeft.rbegin(); card != cardsLeft.rend(); ++card) {
    const BoardCardItem& kind = *(*card)->cardItem;
    const int count = ++countByKind[kind.id];
    scores.push_back(currency->GetTalonCardReward(count, kind.PaidAs()));
  }
  return scores;
}

// Takes both lists by value: the coroutine is suspended during the animation, and its copies don't
// change with the talon.
Routine MinigameResultController::WinCO(std::vector<int> cardScores,
    std::vector<Ref<BoardCard>> cardsLeft, int levelScore, int streakScore) {
  Manager::Get<SolitaireEventsSender>()->SendStartupFunnelEvent(
      StartupFunnelActionType::FINISHED_FIRST_LEVEL);
  const Ref<TweeningManager> tweening = Manager::Get<TweeningManager>();
  if (ScreenEffectsManager* effects = Manager::Get<ScreenEffectsManager>()) {
    effects->ZoomOutBackground();
  }
  if (auto* next = TheScreens().GetStateInstance<WinGameState>()) next->FetchPictures();
  if (cardsLeft.empty()) {
    co_await Seconds(1);
  } else {
    co_await tweening->MoveTalonCardOnEndCO(cardsLeft, cardScores);
  }
  levelWonEvent->Raise();

  const Ref<Purse> purse = minigameManager->purse();
  const int purseCoins = purse ? purse->GetColectedCoins() : 0;
  const int talonCoins = std::accumulate(cardScores.begin(), cardScores.end(), 0);
  const int cardCoins = cardScoreSum + talonCoins;
  int coins = cardCoins + purseCoins;
  // With 350 coins from cards and purse and 40 from streaks, this gives 350 + 350 + 40 = 740.
  // Together with the 40 already paid that is 780, twice the whole 390.
  if (hasDoubleCurrency) coins += coins + streakScore;  // the streaks were paid once already

  // Read before OnWinSaveResult adds the coins, because the result needs the balance from before
  // the win.
  const int coinsBefore = Manager::Get<CurrencyManager>()->coinsAmount;
  SolitaireEventsSender& statistics = *Manager::Get<SolitaireEventsSender>();
  const int reportedCoins = talonCoins + levelScore;  // without those of the board and the purse
  statistics.SendFinishGameStat("Win", coinsBefore + reportedCoins, reportedCoins);
  OnWinSaveResult(coins);

  auto result = std::make_shared<WinGameStateParam>();
  result->initialCoins = coinsBefore;
  result->streakCoins = streakScore;
  result->cardsCoins = cardCoins;
  result->levelCoins = levelScore;
  result->purseCoins = purseCoins;
  result->levelNum = minigameManager->GetLevelProgress() + 1;
  result->hadDoubleCurrency = hasDoubleCurrency;
  result->isReplay = minigameManager->IsReplay();
  result->starsCount = Manager::Get<GradingManager>()->GetHowManyStars();
  result->starsBefore = App::State<SagaStanding>().stars;
  result->boostersUsed = Manager::Get<BoosterManager>()->nonUndoBoostersUsed;
  TheScreens().ReplaceState<MinigameState, WinGameState>(result);
}

// ---- Booking

void MinigameResultController::AddResult(bool won) {
  // Dropping the oldest first keeps the length: five losses and then a win leave four losses and
  // the win. An empty list grows to one.
  if (!playerResults.empty()) playerResults.erase(playerResults.begin());
  playerResults.push_back(won);
  Manager::Get<DifficultyManager>()->TryAddWinLoseEvent(playerResults);
}

void MinigameResultController::OnWinSaveResult(int coins) {
  if (minigameManager->botEnabled()) return;
  TellStars();
  AddResult(true);
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.AddCurrency(coins);
  const bool hasOwnLevels = App::State<LeagueStanding>().hasOwnLevels;
  // A star is counted only for a first win, and not for players with levels of their own.
  if (!hasOwnLevels && !minigameManager->IsReplay()) currency.starsAdded += 1;
}

void MinigameResultController::TellStars() {
  if (App::State<LeagueStanding>().hasOwnLevels) return;
  starsObtainedEvent->stars = Manager::Get<GradingManager>()->GetHowManyStars();
  // Can be zero or negative: 2 stars now against 3 before give -1, and the event is raised all the
  // same.
  starsObtainedEvent->amount = starsObtainedEvent->stars - App::State<SagaStanding>().stars;
  starsObtainedEvent->Raise();
}

void MinigameResultController::OnLoseSaveResult() {
  // A lost level still pays its taken board cards, but neither talon nor purse, and nothing is
  // doubled.
  Manager::Get<CurrencyManager>()->AddCurrency(cardScoreSum);
  AddResult(false);
  PlayerDataManager& player = *Manager::Get<PlayerDataManager>();
  player.SaveMinigameResults(5, false);
  player.SaveLevelLostResult(
      minigameManager->GetLevelProgress() + 1, Manager::Get<BoosterManager>()->nonUndoBoostersUsed);
}

void MinigameResultController::SetLevelProgress(
    int levelProgress, const std::vector<bool>& results) {
  minigameManager->levelProgress = levelProgress;
  // Limits the step back from the end: of seven results the last five are kept, of three all
  // three.
  const size_t recent = std::min<size_t>(results.size(), 5);
  playerResults.assign(results.end() - recent, results.end());
}
