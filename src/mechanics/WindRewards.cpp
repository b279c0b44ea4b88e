#include "mechanics/WindRewards.h"

#include <stdexcept>

#include "framework/PositionVariables.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "levels/AdhocMinigameController.h"
#include "mechanics/BoosterManager.h"
#include "presentation/TweeningManager.h"

DESCRIBE(WindCardReward, windTemplate)
DESCRIBE(WindReward, windCardTemplate, spawnPos, replaceReward, replaceRewardAmount)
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
  const Hold running = Manager::Get<BoosterManager>()->Run();  // from now on
  SceneObject& card = windCardTemplate->Instantiate();
  card.SetWorldPosition(spawnPos->value);
  Manager::Get<TweeningManager>()->RunWindCard(
      card, Vec3(0), Action(card, [this, isRevertable, running] { Blow(isRevertable); }));
}

void WindBoosterReward::ClaimReward(int amount, bool) {
  TheLevel().AddMove(std::make_unique<MinigameMove>(nullptr));
  AdhocMinigameController& deal = TheLevel().adhocMinigameController();
  deal.AddCardsRemovedByBoosterToDynamicSystem(
      static_cast<int>(Manager::Get<BoosterManager>()->GetCardsToBlowByWind().size()));
  WindReward::ClaimReward(amount, true);
}
