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

void WindCardReward::Blow(bool isRevertable, Action callback) {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  boosters.EnableWind(
      boosters.GetCardsToBlowByWind(), *windTemplate, false, isRevertable, std::move(callback));
}

void WindCardReward::ClaimReward(int, bool isRevertable) { Blow(isRevertable); }

void WindReward::ClaimReward(int, bool isRevertable) {
  if (TheLevel().CheckIfWon()) return replaceReward->ClaimReward(replaceRewardAmount, false);
  ApplyWind(isRevertable);
}

void WindReward::ApplyWind(bool isRevertable) {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const Action brighten = boosters.Do(&BoosterManager::FadeInAllCards);
  SceneObject& card = windCardTemplate->Instantiate();
  card.SetWorldPosition(spawnPos->value);
  Manager::Get<TweeningManager>()->RunWindCard(card, Vec3(0),
      Action(card, [=, this, running = boosters.Run()] { Blow(isRevertable, brighten); }));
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
  const auto blow = [this, isRevertable, cards = boosters.GetCardsToBlowByWind()](Action then) {
    Manager::Get<BoosterManager>()->EnableWind(
        cards, *windTemplate, false, isRevertable, std::move(then));
  };
  if (TheLevel().botEnabled()) return blow({});

  const Ref<BoosterCardEffect> effect = effectTemplate->Instantiate().Get<BoosterCardEffect>();
  effect->Owner().SetWorldPosition(spawnPos->value);
  effect->Init(cardItem->sprite, Translate(title));
  effect->Show(false);
  constexpr Vec3 aboveBoard{0, 0, -2};
  tweeningSet->Run(effect->Owner(), aboveBoard, Vec3(0),
      Action(*effect, [blow, effect, running = boosters.Run()] {
        blow(effect->Do(&BoosterCardEffect::Hide));
      }));
}

void WindBoosterReward::ClaimReward(int amount, bool) {
  TheLevel().AddMove(std::make_unique<MinigameMove>(nullptr));
  WindReward::ClaimReward(amount, true);
}

// The deal is told, as of every tool that takes cards away.
void WindBoosterReward::Blow(bool isRevertable, Action callback) {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const auto cards = boosters.GetCardsToBlowByWind();
  boosters.EnableWind(cards, *windTemplate, false, isRevertable, std::move(callback));
  TheLevel().adhocMinigameController().AddCardsRemovedByBoosterToDynamicSystem(
      static_cast<int>(cards.size()));
}
