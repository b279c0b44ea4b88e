/*
 * Decides which booster button should animate when the player has no fitting card. Setup reads the
 * conditions from the model into a sorted list and has to run first, as hints are off until then.
 * HandlePowerUpAnimation then checks whether a hint is due at all, and walks the list until
 * FindObstacle finds nothing against an entry. The searches read the live level and are limited in
 * depth or number of tries, so they can miss a way to finish the streak.
 */
#include "game/PowerUpHints.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/App.h"
#include "engine/Log.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/StreakManager.h"
#include "model/FeaturesModule.h"
#include "model/ModelManager.h"
#include "model/PowerUpAnimationModule.h"

DESCRIBE(PowerUpHints)

namespace {

using Counts = std::array<int, 13>;  // cards of each value

// Whether a row can go on from this value until it is long enough. `stepsLeft` limits the search.
bool CanFinishStreakFromCards(Counts& counts, CardValue from, int stillNeeded, int& stepsLeft) {
  // Checked before the budget, so a row that is complete counts even when no steps are left.
  if (stillNeeded <= 0) return true;
  // The counter is shared by all branches of one search, as each card can branch two ways. Running
  // out counts as a no: a row may be missed, but none is made up.
  if (--stepsLeft <= 0) return false;
  // The card is used up while the row goes on from it. With one five and one six open, a row from
  // the five that needs two more takes the six and then fails, as the five is gone.
  --counts[static_cast<int>(from)];
  const bool found = std::ranges::any_of(
      std::array{NextCard(from), PreviousCard(from)}, [&](const CardValue neighbour) {
        return counts[static_cast<int>(neighbour)] > 0 &&
               CanFinishStreakFromCards(counts, neighbour, stillNeeded - 1, stepsLeft);
      });
  // Put back on success as well, so the caller can go on with the same counts.
  ++counts[static_cast<int>(from)];
  return found;
}

// Peeks at the top of the pile, which throws when it is empty, so callers must have ruled that
// out.
void TellDevelopers(const std::string& what) {
  Log("[POWERUP] " + TheLevel().pile()->PeekAtTopPileCard()->ToString() + ": " + what);
}

}  // namespace

void PowerUpHints::SetUpPowerUpAnimationFromModel() {
  powerUpAnimationModel.clear();
  arePowerUpAnimationsEnabled =
      ModelManager::GetModule<FeaturesModule>()->ArePowerUpAnimationsEnabled();
  if (!arePowerUpAnimationsEnabled) return;
  const PowerUpAnimationModule& model = *ModelManager::GetModule<PowerUpAnimationModule>();
  for (const int index : PowerUpAnimationModule::GetAllPowerUpConditionIndexes()) {
    powerUpAnimationModel.push_back({index, model.GetPowerUpConditionPriority(index),
        model.GetPowerUpConditionMaxTalon(index), model.GetPowerUpConditionModifier(index)});
  }
  // Conditions of equal priority keep the order in which the module lists them.
  std::ranges::stable_sort(
      powerUpAnimationModel, std::greater(), &PowerUpAnimationModelEntry::priority);
}

void PowerUpHints::HandlePowerUpAnimation() {
  if (!ShouldCheckForPowerUpAnimation()) return;
  const std::string id = GetPowerUpAnimationToPlay();
  if (!id.empty()) TheLevel().minigameState->PlayPowerUpAnimation(id);
}

bool PowerUpHints::ShouldCheckForPowerUpAnimation() const {
  MinigameManager& game = TheLevel();
  // These cases end without a log line, and the empty pile must, since TellDevelopers would throw
  // on it.
  if (game.botEnabled() || !game.minigameState || !game.cardsMovingToPile.IsFree() ||
      game.gameFinished() || game.pile()->pilledCards.empty() || game.revealedBoardCards.empty()) {
    return false;
  }
  const bool hasStreakEnded = Manager::Get<StreakManager>()->wasStreakLevelReset;
  const char* reason = nullptr;
  if (!arePowerUpAnimationsEnabled) {
    reason = "hints are switched off";
  } else if (!game.AreBasicTutorialsFinished()) {
    reason = "the first lessons aren't over";
  } else if (game.IsMatchingCardOnBoard()) {
    // The first reason that applies is the one logged. A streak that has just ended holds a hint
    // back only while there are cards left to draw.
    reason = "a card fits";
  } else if (hasStreakEnded && !game.talon()->talonCards.empty()) {
    reason = "a streak has just ended";
  }
  if (reason) TellDevelopers(std::string("no hint, ") + reason);
  return !reason;
}

std::string PowerUpHints::GetPowerUpAnimationToPlay() const {
  // Looked up by conditionIndex, so the order has to match the index constants of
  // PowerUpAnimationModule. FindObstacle turns down indexes that it doesn't know, so they never
  // get here.
  constexpr const char* boosters[] = {"", "WILD_CARD", "SCISSORS", "SHOVEL", "SHOVEL"};
  const StreakManager& streaks = *Manager::Get<StreakManager>();
  // How many the streak still lacks: with a maximum of 8 and a value of 5 it is 3.
  const int remaining = streaks.currentMaxStreak - streaks.currentStreakValue;
  // With an empty talon the fallback is more cards, but a booster whose condition is met takes its
  // place.
  std::string id = TheLevel().talon()->talonCards.empty() ? "ADDITIONAL_CARDS" : "";
  std::string others;
  for (const PowerUpAnimationModelEntry& entry : powerUpAnimationModel) {
    const char* obstacle = FindObstacle(entry, remaining);
    if (!obstacle) {
      id = boosters[entry.conditionIndex];
      break;
    }
    others += fmt::format(", not {} ({})",
        PowerUpAnimationModule::GetPowerUpConditionName(entry.conditionIndex), obstacle);
  }
  TellDevelopers((id.empty() ? "no hint" : id) + others);
  return id;
}

const char* PowerUpHints::FindObstacle(
    const PowerUpAnimationModelEntry& entry, int remaining) const {
  constexpr const char *modifier = "modifier", *cards = "cards";
  // The limit itself still passes: with a maxTalon of 5, five cards are fine and six are too many.
  if (static_cast<int>(TheLevel().talon()->talonCards.size()) > entry.maxTalon) return "maxTalon";
  switch (entry.conditionIndex) {
    case PowerUpAnimationModule::WILDCARD_CONDITION_INDEX:
      // Here the modifier is an upper limit, for scissors and shovel a lower one. With a modifier
      // of 3 the wild card passes with up to 3 missing, the scissors from 3 on.
      if (remaining > entry.modifier) return modifier;
      return CanFinishStreakWithWildcard(remaining) ? nullptr : cards;
    case PowerUpAnimationModule::SCISSORS_CONDITION_INDEX:
      if (remaining < entry.modifier) return modifier;
      return CanFinishStreakWithScissors(remaining) ? nullptr : cards;
    case PowerUpAnimationModule::SHOVEL_CONDITION_INDEX:
      // The shovel search gives up above 3, so a modifier greater than 3 rules this condition out
      // altogether.
      if (remaining < entry.modifier) return modifier;
      return CanFinishStreakFromShovel(remaining) ? nullptr : cards;
    case PowerUpAnimationModule::SHOVEL_FINISHER_CONDITION_INDEX: {
      // The finisher goes by the cards left on the board instead of the streak, and needs exactly
      // one of them open.
      const int left = static_cast<int>(TheLevel().boardCards.size());
      if (left < entry.modifier) return modifier;
      const bool isOneOpen = TheLevel().revealedBoardCards.size() == 1;
      return isOneOpen && CanFinishStreakFromShovel(left) ? nullptr : cards;
    }
    default: return cards;
  }
}

// Any card may follow it, and then the row must go on by itself.
bool PowerUpHints::CanFinishStreakWithWildcard(int remaining) const {
  constexpr int mostSteps = 10000;
  Counts counts{};
  for (const Ref<BoardCard>& card : TheLevel().revealedBoardCards) {
    if (!card->IsUnderVine() && card->cardValues.value != CardValue::None) {
      ++counts[static_cast<int>(card->cardValues.value)];
    }
  }
  if (remaining == 1) return true;
  for (int value = 0; value < static_cast<int>(counts.size()); ++value) {
    // A fresh budget for each starting value, so that one long search can't starve the next.
    int stepsLeft = mostSteps;
    // The value tried is the first of the row. With 3 missing, two more must follow it.
    if (counts[value] > 0 &&
        CanFinishStreakFromCards(counts, static_cast<CardValue>(value), remaining - 1, stepsLeft)) {
      return true;
    }
  }
  return false;
}

bool PowerUpHints::CanFinishStreakWithScissors(int remaining) const {
  constexpr int lines = 5;  // that are tried over each card
  if (remaining == 1) return true;
  // Only a few level cuts near the open cards are tried, so a no means that none of these reaches
  // enough cards.
  for (const Ref<BoardCard>& card : TheLevel().revealedBoardCards) {
    const float height = card->GetHighestDetectorPos() - card->GetLowestDetectorPos();
    for (int line = 1; line <= lines; ++line) {
      // Spaced evenly and never on an edge: a height of 6 gives cuts at 1, 2, 3, 4 and 5 above the
      // lowest point.
      const float y =
          card->GetLowestDetectorPos() + height * static_cast<float>(line) / (lines + 1);
      const auto cut = Manager::Get<BoosterManager>()->GetCardsInScissorsWay({0, y}, 0);
      if (static_cast<int>(cut.size()) >= remaining) return true;
    }
  }
  return false;
}

bool PowerUpHints::CanFinishStreakFromShovel(int remaining) const {
  // The search sees three cards at most: an open one, the next, and the one after that.
  if (remaining > 3) return false;
  if (remaining == 1) return true;
  const BoosterManager& boosters = *Manager::Get<BoosterManager>();
  return std::ranges::any_of(TheLevel().revealedBoardCards, [&](const Ref<BoardCard>& card) {
    const Ref<BoardCard> next = boosters.FindNextCardForShovel(*card);
    // With 2 missing, the open card and its next one are enough, so finding the next settles it.
    if (!next || remaining == 2) return bool(next);

    // What the second one would uncover, with the first one gone.
    std::vector<std::pair<Ref<BoardCard>, std::vector<Ref<BoardCard>>>> covered;
    for (const Ref<BoardCard>& below : next->belowCards) {
      if (!below) continue;
      // The list is copied before the card is erased from it. These are the real cards of the
      // level, so nothing may return between here and the loop that puts the lists back.
      covered.emplace_back(below, below->aboveCards);
      std::erase(below->aboveCards, card);
    }
    const bool found = bool(boosters.FindNextCardForShovel(*next));
    for (auto& [below, above] : covered) below->aboveCards = std::move(above);
    return found;
  });
}
