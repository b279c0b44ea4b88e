/*
 * Turns a claimed reward into a wind. The paths meet in the virtual Blow, whose base version hands
 * the cards to the BoosterManager. WindReward first looks whether the level is won and otherwise
 * calls ApplyWind, which flies a card in and blows when it arrives. WindStreakReward has its own
 * ApplyWind, and WindBoosterReward wraps the claim in a move and reports the number of cards.
 */
#include "mechanics/WindRewards.h"

#include <stdexcept>

#include "framework/PositionVariables.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "levels/AdhocMinigameController.h"
#include "mechanics/BoosterManager.h"
#include "model/TranslationsManager.h"
#include "presentation/BoosterCardEffect.h"
#include "presentation/TweeningConfigsSet.h"
#include "presentation/TweeningManager.h"

DESCRIBE(WindCardReward, windTemplate)
DESCRIBE(WindReward, windCardTemplate, spawnPos, replaceReward, replaceRewardAmount)
OPTIONAL(WindReward, windCardTemplate)
DESCRIBE(WindStreakReward, title, effectTemplate, cardItem, tweeningSet)
DESCRIBE(WindBoosterReward)

void WindCardReward::Validate() const {
  if (!windTemplate) throw std::runtime_error("There is no wind");
}

void WindCardReward::Blow(std::vector<Ref<BoardCard>> cards, bool isRevertable, Action then) {
  constexpr bool countStreak = false;
  Manager::Get<BoosterManager>()->EnableWind(
      std::move(cards), *windTemplate, countStreak, isRevertable, std::move(then));
}

void WindCardReward::ClaimReward(int, bool isRevertable) {
  Blow(Manager::Get<BoosterManager>()->GetCardsToBlowByWind(), isRevertable);
}

void WindReward::ClaimReward(int, bool isRevertable) {
  // With the level won there is nothing to blow for; the replacement comes with its own amount and
  // can't be reverted.
  if (TheLevel().CheckIfWon()) return replaceReward->ClaimReward(replaceRewardAmount, false);
  ApplyWind(isRevertable);
}

void WindReward::ApplyWind(bool isRevertable) {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  SceneObject& card = windCardTemplate->Instantiate();
  card.SetWorldPosition(spawnPos->value);
  // The callback holds boosters.Run() from the start of the flight, so the boosters count as
  // running before the wind takes its own hold. The cards are chosen on arrival, not here.
  Manager::Get<TweeningManager>()->RunWindCard(
      card, Vec3(0), Action(card, [this, isRevertable, &boosters, running = boosters.Run()] {
        Blow(boosters.GetCardsToBlowByWind(), isRevertable,
            boosters.Do(&BoosterManager::FadeInAllCards));
      }));
}

void WindStreakReward::Validate() const {
  WindReward::Validate();
  if (!effectTemplate || !cardItem || !tweeningSet) {
    throw std::runtime_error("There is no card for the wind");
  }
}

void WindStreakReward::ApplyWind(bool isRevertable) {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  // Chosen at once: how fast the player goes on changes no draw.
  const auto cards = boosters.GetCardsToBlowByWind();
  // A bot gets the same cards without the flight, and nothing to hide afterwards.
  if (TheLevel().botEnabled()) return Blow(cards, isRevertable);

  const Ref<BoosterCardEffect> effect = effectTemplate->Instantiate().Get<BoosterCardEffect>();
  effect->Owner().SetWorldPosition(spawnPos->value);
  effect->Init(cardItem->sprite, Translate(title));
  effect->Show(false);
  constexpr Vec3 aboveBoard{0, 0, -2};
  // The callback copies the chosen cards and the reference to the effect. Hide is passed on as
  // what follows the wind, so the card stays up until the last gust.
  tweeningSet->Run(
      effect->Owner(), aboveBoard, Vec3(0), Action(*effect, [=, this, running = boosters.Run()] {
        Blow(cards, isRevertable, effect->Do(&BoosterCardEffect::Hide));
      }));
}

void WindBoosterReward::ClaimReward(int amount, bool) {
  // An empty move comes first, for the wind's additional moves to join. That is why the claim
  // below is revertable whatever the caller passed.
  TheLevel().AddMove(std::make_unique<MinigameMove>(nullptr));
  WindReward::ClaimReward(amount, true);
}

// The deal is told, as of every tool that takes cards away.
void WindBoosterReward::Blow(std::vector<Ref<BoardCard>> cards, bool isRevertable, Action then) {
  // Counted before the list is moved away. The number is that of the cards chosen, including those
  // the wind may pass over later.
  const int count = static_cast<int>(cards.size());
  WindReward::Blow(std::move(cards), isRevertable, std::move(then));
  TheLevel().adhocMinigameController().AddCardsRemovedByBoosterToDynamicSystem(count);
}
