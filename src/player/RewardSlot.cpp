#include "player/RewardSlot.h"

#include "engine/Image.h"
#include "engine/Text.h"
#include "mechanics/PlayerRewards.h"

DESCRIBE(RewardSlot, image, counter)

static std::string CountOf(const RewardWrapper& wrapper) {
  const std::string amount = std::to_string(wrapper.amount);
  if (!wrapper.reward) return amount;
  const Type& kind = wrapper.reward->GetType();
  if (kind.Is(DoubleCoinsReward::type)) return amount + "x";
  if (kind.Is(ShortWateringReward::type)) return "24h";
  return amount;
}

void RewardSlot::InitSlot(const RewardWrapper& wrapper) {
  image->Owner().SetActive(bool(wrapper.reward));  // an unknown one has no picture
  if (wrapper.reward) image->SetPicture(wrapper.reward->sprite);
  counter->SetText(CountOf(wrapper));
}
