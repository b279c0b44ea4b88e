#include "game/BoardCardItemExtra.h"

#include "mechanics/Reward.h"
#include "presentation/TweeningConfigsSet.h"

DESCRIBE(BoardCardItemExtra, rotateConfigAngle, pickUpDestinationPositionMultiplier, reward, set)

void BoardCardItemExtra::Init(MonoCard& card, int amount) {
  card.amount = amount;
  card.SetExtraCardsText(amount);
}
