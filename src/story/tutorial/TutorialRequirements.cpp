/*
 * Answers, one condition per class, whether a tutorial may start now. Each TryToFulfillRequirement
 * looks at the running game, the screens or the player's records and stores its answer in
 * isRequirementFulfilled, where TutorialObject reads it. Most kinds overwrite the answer on every
 * call, but some return early or only ever set it to true. For those an earlier answer lives on
 * until Init clears it.
 */
#include "story/tutorial/TutorialRequirements.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Preferences.h"
#include "game/BoardCard.h"
#include "game/BoardCardItemWind.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "mechanics/StreakManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "player/CurrencyManager.h"
#include "screens/StateMachineManager.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"

DESCRIBE(TutorialRequirementObject)
DESCRIBE(TutorialLevelRequirement, levelName)
DESCRIBE(TutorialNotThisLevelRequirement, levelName)
DESCRIBE(TutorialOnAnyOfThoseLevelsRequirement, levelNames)
DESCRIBE(TutorialSpecialMechanicsRequirement, mechanicId)
DESCRIBE(TutorialIsMinigameRequirement)
DESCRIBE(TutorialWateringRequirement)
DESCRIBE(TutorialCardNumberRequirement, numberOfCards)
DESCRIBE(TutorialIsTalonEmptyRequirement)
DESCRIBE(TutorialIsWindCardOnPileRequirement)
DESCRIBE(TutorialNoMatchingCardRequirement)
DESCRIBE(TutorialNotWonRequirement)
DESCRIBE(TutorialIsWinningWithBoosterRequirement, boosterType)
DESCRIBE(TutorialStreakRequirement, streakValue)
DESCRIBE(TutorialNumberOfErrorsRequirement, maxNumberOfErrors)
DESCRIBE(TutorialNoMoneyRequirement)
DESCRIBE(TutorialQuestNumberRequirement, currentEpisodeName)

// ---- Where the player is

void TutorialLevelRequirement::TryToFulfillRequirement() {
  // The answer is overwritten each time, so it turns false again once the player is in another
  // level.
  isRequirementFulfilled = TheLevel().levelName == levelName;
}

void TutorialNotThisLevelRequirement::TryToFulfillRequirement() {
  isRequirementFulfilled = TheLevel().levelName != levelName;
}

void TutorialOnAnyOfThoseLevelsRequirement::TryToFulfillRequirement() {
  isRequirementFulfilled = std::ranges::find(levelNames, TheLevel().levelName) != levelNames.end();
}

void TutorialSpecialMechanicsRequirement::TryToFulfillRequirement() {
  const std::string& name = TheLevel().levelName;
  // Only the part before the first underscore is searched: "tut0_noCheater" gives "tut0", which
  // contains "tut", while "garden_tut" gives "garden", which doesn't. A name without an underscore
  // is searched whole, because substr then gets npos as its length.
  isRequirementFulfilled = name.substr(0, name.find('_')).find(mechanicId) != std::string::npos;
}

void TutorialIsMinigameRequirement::TryToFulfillRequirement() {
  // The level may lie anywhere in the stack, so this also holds while another screen covers it.
  isRequirementFulfilled = TheScreens().IsStateInStack(MinigameState::type);
}

void TutorialWateringRequirement::TryToFulfillRequirement() {
  // There is no else: once the garden has been on top, the answer stays true until Init.
  if (GardenManager::IsOnTop()) isRequirementFulfilled = true;
}

// ---- What lies on the table

void TutorialCardNumberRequirement::TryToFulfillRequirement() {
  isRequirementFulfilled = static_cast<int>(TheLevel().boardCards.size()) == numberOfCards;
}

void TutorialIsTalonEmptyRequirement::TryToFulfillRequirement() {
  const Ref<Talon> talon = TheLevel().talon();
  // Without a talon nobody can tell, and the earlier answer stays.
  if (talon) isRequirementFulfilled = talon->talonCards.empty();
}

void TutorialIsWindCardOnPileRequirement::TryToFulfillRequirement() {
  const Ref<Talon> talon = TheLevel().talon();
  if (!talon || talon->talonCards.empty()) return;
  // The card tested is the last of the talon, not one of the pile. The cast gives null for every
  // other kind of card, which becomes false.
  isRequirementFulfilled =
      dynamic_cast<BoardCardItemWind*>(talon->talonCards.back()->cardItem.Get());
}

void TutorialNoMatchingCardRequirement::TryToFulfillRequirement() {
  MinigameManager& game = TheLevel();
  const bool isPlayed = game.pile() && !game.pile()->pilledCards.empty();
  // With nothing on the pile or nothing on the board the answer is false, and the search for a
  // match isn't even made.
  isRequirementFulfilled = isPlayed && !game.boardCards.empty() && !game.IsMatchingCardOnBoard();
}

void TutorialNotWonRequirement::TryToFulfillRequirement() {
  isRequirementFulfilled = TheLevel().state() != GameState::Won;
}

void TutorialIsWinningWithBoosterRequirement::TryToFulfillRequirement() {
  // Unlike TutorialIsMinigameRequirement, this needs the level on top; under another screen the
  // earlier answer stays.
  if (!TheScreens().IsCurrentStateA<MinigameState>()) return;
  MinigameManager& game = TheLevel();
  const SolitaireBot& bot = game.minigameBotController().bot();
  switch (boosterType) {
    case BoosterType::Scissors:
      // With 5 cards on the board, a best cut of 5 fulfils this and one of 4 doesn't.
      isRequirementFulfilled = bot.GetBestCut().size() == game.boardCards.size();
      break;
    case BoosterType::Shovel: isRequirementFulfilled = bot.InterpretShovel().size() == 1; break;
  }
}

// ---- How the player is doing

void TutorialStreakRequirement::TryToFulfillRequirement() {
  isRequirementFulfilled = Manager::Get<StreakManager>()->IsStreakAlmostCompleted();
}

void TutorialNumberOfErrorsRequirement::TryToFulfillRequirement() {
  // The limit itself still counts: with maxNumberOfErrors at 2, two missed cards fulfil this and
  // three don't.
  isRequirementFulfilled =
      App::Current().preferences().GetInt("NumberOfMissedCards") <= maxNumberOfErrors;
}

void TutorialNoMoneyRequirement::TryToFulfillRequirement() {
  const MinigameManager& game = TheLevel();
  const int price =
      ModelManager::GetModule<LevelsModule>()->GetEntryCostAmountAtTier(game.levelProgress);
  // A free entry is enough to make this false, however little the player owns. Only without one
  // does the price at levelProgress count.
  isRequirementFulfilled =
      game.freeEntries <= 0 && !Manager::Get<CurrencyManager>()->HaveEnoughCurrency(price);
}

void TutorialQuestNumberRequirement::TryToFulfillRequirement() {
  const auto& tasks = Manager::Get<NotebookManager>()->avaliableTasks;
  // The name has to match an available task exactly; a part of it isn't enough.
  isRequirementFulfilled = std::ranges::find(tasks, currentEpisodeName) != tasks.end();
}
