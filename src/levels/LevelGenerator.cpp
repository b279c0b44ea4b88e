/*
 * Loads a level by its name and lays out its board and talon. LoadLevel asks for the text, and the
 * checked result waits in an App state that outlasts the scene; each generator works on a copy of
 * it, fetched anew by TakeLoadedLevel. GenerateLevel then runs in a fixed order: the deal, the
 * board, the talon, the rewards, and at last the event that starts the game. Cards come from pools
 * and are set up by MakeCard, both for the first layout and for those that BringCard adds later.
 */
#include "levels/LevelGenerator.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Log.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/GameEvent.h"
#include "framework/PositionVariables.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MemoryManager.h"
#include "game/MinigameManager.h"
#include "game/Talon.h"
#include "levels/AdhocMinigameController.h"
#include "levels/GradingManager.h"
#include "levels/LevelSetup.h"
#include "levels/MinigameBotController.h"
#include "levels/TaloonSetup.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/StreakManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "net/ResourcesManager.h"
#include "presentation/CameraManager.h"
#include "presentation/ScreenEffectsManager.h"
#include "presentation/TweeningManager.h"

DESCRIBE(LevelGenerator, taloonPosition, taloonSetup, boardCardTemplate, spawnPositions,
    spawnRotations, levelGeneratedEvent, leftUpperDetector, rightLowerDetector, GenerateSpecials)

namespace {

// Outlives the scene of a level, which is loaded after it.
struct LoadedLevel {
  // Set alone by AssignLevelName, so until the text arrives the setup beside it may still be that
  // of the level before.
  std::string name;
  std::shared_ptr<const LevelSetup> setup;  // as its file says
};

LoadedLevel& Loaded() { return App::State<LoadedLevel>(); }

std::string NameOfNextLevel() {
  // After 14 levels of progress this asks for the name at 15.
  const int progress = TheLevel().GetLevelProgress();
  return ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(progress + 1);
}

// Null, and logged, when the text is no level that can be played.
std::shared_ptr<const LevelSetup> ReadLevel(
    const std::string& name, const std::optional<std::string>& text) {
  if (!text || text->empty()) {
    LogError("There is no level " + name);
    return nullptr;
  }
  try {
    auto level = std::make_shared<LevelSetup>(LevelSetup::FromJson(*text, "Level " + name));
    // Problems are gathered and logged together, so one attempt shows them all. Errors thrown by
    // FromJson end the reading at the first one; their text already names the level.
    std::vector<std::string> problems = level->FindProblems();
    for (const auto& node : level->levelNodes) {
      const std::string item = node->ItemName();
      // An element without an item name needs no item, so only a name that isn't found is a
      // problem.
      const bool isKnown = item.empty() || TheLevel().FindBoardItem(item);
      if (!isKnown) problems.push_back(node->name + " is of no known kind");
    }
    for (const std::string& problem : problems) LogError("Level " + name + ": " + problem);
    return problems.empty() ? level : nullptr;
  } catch (const std::exception& error) {
    LogError(error.what());
    return nullptr;
  }
}

// The squared distance is compared, so points closer than 0.00001 are equal: 0.000005 apart they
// are, 0.0001 apart they aren't.
bool AreEqual(Vec3 a, Vec3 b) { return glm::dot(a - b, a - b) < 1e-10f; }

BoardCard& TakeCard(CardElement& element, const std::string& poolTag) {
  SceneObject* object = Manager::Get<MemoryManager>()->GetPooledCard(poolTag);
  if (!object) throw std::runtime_error("There is no pool of cards for " + element.card);
  BoardCard& card = object->Get<BoardCard>();
  // A card from the pool may have been in play before, so it is reset before it gets its new
  // element. The element stays owned by the level setup.
  card.ResetCard();
  card.AssignElement(&element);
  return card;
}

}  // namespace

void LevelGenerator::Validate() const {
  const bool isComplete = taloonPosition && taloonSetup && boardCardTemplate && spawnPositions &&
                          spawnRotations && levelGeneratedEvent && leftUpperDetector &&
                          rightLowerDetector;
  if (!isComplete) throw std::runtime_error("One of its assets or corners is not assigned");
}

// ---- Loading

void LevelGenerator::AssignLevelName(const std::string& name) { Loaded().name = name; }
const std::string& LevelGenerator::levelName() { return Loaded().name; }

// The name comes from the bot if it has one, else from an earlier AssignLevelName, else from the
// progress. It stays assigned afterwards, so the next call without a bot's name loads the same
// level unless another is assigned.
void LevelGenerator::LoadLevel(Action OnLevelLoaded, int botLevelConfig, Action OnFailed) {
  MinigameManager& game = TheLevel();
  if (game.botEnabled()) {
    const std::string name = game.minigameBotController().GetBotLevelName(botLevelConfig);
    if (!name.empty()) AssignLevelName(name);
  }
  if (levelName().empty()) AssignLevelName(NameOfNextLevel());

  // Keeps its own copy of the name, as the assigned one may change before the text arrives; the
  // line below then sets name and setup together, so they belong to each other.
  const auto onText = [name = levelName(), OnLevelLoaded, OnFailed](
                          const std::optional<std::string>& text) {
    Loaded() = {name, ReadLevel(name, text)};
    // On failure the former setup is already replaced by null, and only OnFailed is called.
    if (!Loaded().setup) {
      LogError("LEVEL COULD NOT BE LOADED!");
      return OnFailed();
    }
    // A generator that is already in the world takes the level now; one that is created later does
    // so in OnCreate.
    if (const Ref builder = FindInWorld<LevelGenerator>()) builder->TakeLoadedLevel();
    OnLevelLoaded();
  };
  Manager::Get<ResourcesManager>()->GetSpecificLevel(
      levelName(), ResourcesManager::LevelListener(game, onText));
}

void LevelGenerator::OnCreate() {
  minigameManager = Manager::Get<MinigameManager>();
  TakeLoadedLevel();
}

// The deal changes the talon's length, so each game begins with the level as its file says.
void LevelGenerator::TakeLoadedLevel() {
  // With nothing loaded the present setup stays, which is null in a new generator.
  if (Loaded().setup) levelSetup = std::make_shared<LevelSetup>(*Loaded().setup);
}

// Needs a loaded level. The count also takes in spawned cards that GenerateBoard holds back for
// weeds and clams, and GradingManager builds its star thresholds from it.
void LevelGenerator::InitGradedCardsCount() {
  TakeLoadedLevel();
  const auto cards = levelSetup->GetSpawnedCards();
  Manager::Get<GradingManager>()->InitCardCount(static_cast<int>(cards.size()));
}

// ---- Laying it out

void LevelGenerator::GenerateLevel() {
  TakeLoadedLevel();
  // Only logged; the steps below still run.
  if (levelSetup->levelNodes.empty()) {
    LogError("No level nodes found in levelsetup while trying to generate level!");
  }
  // The manager shares this very copy, so both see the same elements while the game is dealt and
  // laid out.
  minigameManager->levelSetup = levelSetup;
  AdhocMinigameController& deal = minigameManager->adhocMinigameController();
  deal.GenerateScenario();  // the talon gets its length
  // Counted after the scenario, since AdjustTalon is given the total: 20 talon cards and 3 more
  // make 23. With 0 more the talon stays as dealt.
  if (const int more = minigameManager->minigameBotController().GetAdditionalTalonCardsCount()) {
    const auto cards = levelSetup->GetElementOfType<TalonCardElement>().size();
    deal.AdjustTalon(static_cast<int>(cards) + more);
  }

  GenerateBoard();
  GenerateTaloon();
  Manager::Get<StreakManager>()->GenerateRewards();

  minigameManager->levelGenerated = true;
  // Developers let the cards fly when they are ready.
  const bool startsByItself =
      minigameManager->botEnabled() || !DeveloperModeBehaviour::get()->isDeveloper;
  if (startsByItself) RaiseGameStartEvent();
}

void LevelGenerator::RaiseGameStartEvent() { levelGeneratedEvent->Raise(); }

void LevelGenerator::GenerateBoard() {
  // The file holds only ids; the pointers in weededCards and cardsInside, which are used below and
  // in LayCard, have to be there first.
  levelSetup->AssignNodesFromIds();
  const size_t count = levelSetup->GetElementOfType<CardElement>().size();
  // Clears what the last level left and makes room for every card element. LayCard fills the front
  // by index; places of cards that aren't laid stay zero.
  spawnPositions->value.assign(count, Vec3(0));
  spawnRotations->value.assign(count, Vec3(0));

  std::vector<CardElement*> cards = levelSetup->GetSpawnedCards();
  if (cards.empty()) LogError("NO CARDS FOUND IN LEVEL SETUP!!!");
  // By height from the lowest y, then from the smallest x: cards at (2, 0), (0, 1) and (0, 0) come
  // as (0, 0), (2, 0), (0, 1). The place in this order is the index that LayCard uses. Cards with
  // the same x and y keep their order.
  std::ranges::stable_sort(cards, {},
      [](const CardElement* card) { return std::pair(card->position.y, card->position.x); });

  std::vector<CardElement*> comeLater;  // by a weed or out of a clam
  for (const WeedElement* weed : levelSetup->GetElementOfType<WeedElement>()) {
    comeLater.insert(comeLater.end(), weed->weededCards.begin(), weed->weededCards.end());
  }
  for (const ClamCrackerElement* clam : levelSetup->GetElementOfType<ClamCrackerElement>()) {
    comeLater.insert(comeLater.end(), clam->cardsInside.begin(), clam->cardsInside.end());
  }
  // Goes by place and not by identity: a spawned card stays away when a later one has the same
  // position, depth included. Those on other layers of the same spot are laid.
  std::erase_if(cards, [&comeLater](const CardElement* card) {
    return std::ranges::any_of(comeLater,
        [card](const CardElement* later) { return AreEqual(later->position, card->position); });
  });

  for (size_t i = 0; i < cards.size(); ++i) {
    LayCard(*cards[i], static_cast<int>(i));
    if (!CheckCardIfOutsideTheBoard(cards[i]->position)) continue;

    // The card outside is already laid when it is noticed. The remaining ones aren't, but
    // GenerateLevel goes on with the talon.
    Manager::Get<ScreenEffectsManager>()->FadeOut(true, 1, 0.8f, 0);
    LogError("THERE IS A CARD OUTSIDE THE LEVEL!!!!!!");
    return;
  }
}

// The borders themselves count as outside: between corners at (-5, 3) and (5, -3) a card at x = 5
// is out and one at (4.9, 0) is in.
bool LevelGenerator::CheckCardIfOutsideTheBoard(Vec3 position) const {
  const Vec3 leftUpper = leftUpperDetector->WorldPosition();
  const Vec3 rightLower = rightLowerDetector->WorldPosition();
  return position.x <= leftUpper.x || position.x >= rightLower.x || position.y >= leftUpper.y ||
         position.y <= rightLower.y;
}

// The board is smaller on narrow screens, its depth is not.
Vec3 LevelGenerator::BoardPoint(Vec3 levelPosition) {
  const float scale = CameraManager::GetAdjustedScale();
  // With a scale of 0.8 the point (2, 1, 4) becomes (1.6, 0.8, 4), and BoardPlace makes (1.6, 0.8,
  // 2) of it.
  return levelPosition * Vec3(scale, scale, 1);
}

// Where its card lies when it has landed: layers are half as deep as in the file.
Vec3 LevelGenerator::BoardPlace(const CardElement& element) {
  return BoardPoint(element.position) * Vec3(1, 1, 0.5f);
}

void LevelGenerator::LayCard(CardElement& element, int index) {
  // Nothing flies in from the middle.
  if (element.spawnPosition == CardSpawnPosition::Center) {
    // Changed before MakeCard, which copies it to the card. The element belongs to this game's
    // copy, so the loaded level keeps its value.
    element.spawnPosition = CardSpawnPosition::Up;
  }
  const CardSpawnConfigWrapper& spawn =
      Manager::Get<TweeningManager>()->GetSpawnConfigWrapper(element.spawnPosition);
  // The goal is kept under the card's index while the card itself waits at its start. The depth is
  // still that of the level here, not halved as in BoardPlace.
  spawnPositions->value[index] = BoardPoint(element.position);
  spawnRotations->value[index] = element.rotationEuler;

  BoardCard& card = MakeCard(element, {element.color, element.value, ""});
  card.Owner().SetWorldPosition(element.position + spawn.startPositionOffset);
  // After MakeCard, which turns the card as its element says and would undo this rotation.
  if (spawn.overrideStartRotation) card.Owner().SetWorldRotation(FromEuler(spawn.startRotation));

  const auto* weed = dynamic_cast<const WeedElement*>(&element);
  if (weed) card.cardMechanicsController->InitWeed(weed->weededCards);
}

// For a card that joins on its own: it gets its goal directly instead of a slot in spawnPositions,
// and is put at start to fly home from there.
BoardCard& LevelGenerator::BringCard(CardElement& element, const Card& face, Vec3 start) {
  // Either half is enough: an element with a color but no value keeps both as they are, and the
  // given face counts only when both are None.
  const bool hasFace = element.color != CardColor::None || element.value != CardValue::None;
  BoardCard& card = MakeCard(element, hasFace ? Card{element.color, element.value, ""} : face);
  card.targetPosition = BoardPlace(element);
  card.flyingHomeTo = {card.targetPosition, element.rotationEuler};
  card.SetShadowBase(card.targetPosition.z);
  card.Owner().SetWorldPosition(start);
  return card;
}

// The element's card names the board item, and the item's templateTag the pool. The face, the
// variation and the place among the board cards are set before the item's Init, which therefore
// gets a card that is otherwise complete.
BoardCard& LevelGenerator::MakeCard(CardElement& element, const Card& face) {
  const Ref<BoardCardItem> kind = minigameManager->GetBoardItem<BoardCardItem>(element.card);
  BoardCard& card = TakeCard(element, kind->templateTag);
  card.Owner().SetWorldRotation(element.ConvertRotation());
  card.Owner().SetActive(true);

  const auto* changing = dynamic_cast<const ChangingCardElement*>(&element);
  card.spawnPosition = element.spawnPosition;
  card.isRevealedAtStart = card.isAlwaysRevealed = element.isRevealedAtStart;
  card.cardItem = kind;
  card.normalCardVariation =
      changing ? changing->normalCardVariationType : NormalCardVariationType::None;
  card.SetVisualisation(face.color, face.value, true);
  card.cardMechanicsController->isUnderVine = element.isUnderVine;
  card.blanketIndex = element.blanketIndex;

  minigameManager->AddToBoardCards(card);
  kind->Init(card, element.amount);
  return card;
}

// Reads the talon from the setup, so it has to run after the deal has settled its length.
void LevelGenerator::GenerateTaloon() {
  const CardSpawnConfigWrapper& spawn = Manager::Get<TweeningManager>()->taloonSpawnConfigWrapper;
  std::vector<TalonCardElement*> cards = levelSetup->GetElementOfType<TalonCardElement>();
  std::ranges::reverse(cards);  // the first one comes last, to lie on top

  for (size_t i = 0; i < cards.size(); ++i) {
    BoardCard& card = TakeCard(*cards[i], boardCardTemplate->tree->tag);
    card.cardItem = minigameManager->GetBoardItem<BoardCardItem>(cards[i]->card);
    // Each card lies one offset further than the one before. Of A, B and C in the level, C is laid
    // first without an offset, B at one and A at two, on top.
    card.Owner().SetWorldPosition(taloonPosition->value -
                                  static_cast<float>(i) * taloonSetup->offset +
                                  spawn.startPositionOffset);
    card.Owner().SetWorldAngles(spawn.startRotation);
    card.Owner().SetActive(true);
    minigameManager->AddToTalonOnTop(card, false);
    card.SetVisualisation(cards[i]->color, cards[i]->value, true);
  }
}
