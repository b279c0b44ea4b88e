/*
 * Fills a petal of the wheel with its contents and animates it. InitSlot picks the petal's picture
 * by colour and passes the rewards on to icons: the big one for a single reward, the small ones
 * for several.
 */
#include "economy/WheelOfFortuneSlot.h"

#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "library/AmountText.h"
#include "mechanics/PlayerRewards.h"
#include "model/TranslationsManager.h"

DESCRIBE(WheelOfFortuneSlotIcon, image, bigCounter, smallCounter, nameText)
DESCRIBE(WheelOfFortuneSlot, slotImage, slotSprites, bigIcon, smallIcons)

void WheelOfFortuneSlotIcon::InitSlot(const RewardWrapper& wrapper) {
  const Type& kind = wrapper.reward->GetType();
  const bool isDouble = kind.Is(DoubleCoinsReward::type);
  const bool hasCounter = !isDouble && !kind.Is(ShortWateringReward::type);
  image->SetPicture(wrapper.reward->sprite);
  // A doubler shows its factor, such as 2x; a short watering leaves both counters empty.
  smallCounter->SetText(isDouble ? std::to_string(wrapper.amount) + "x" : "");
  bigCounter->SetText(hasCounter ? AmountText(wrapper.amount) : "");
  const std::string& name = wrapper.reward->rewardNameKey;
  nameText->SetText(name.empty() ? "" : Translate(name, name));
}

void WheelOfFortuneSlot::InitSlot(const WheelContent& content) {
  const auto petal = slotSprites.find(content.Color);
  if (petal != slotSprites.end()) {
    slotImage->SetPicture(petal->second);
  } else {
    // An unknown colour only costs the picture: the petal keeps the one it had and still gets its
    // rewards.
    LogWarning("The wheel has no petal of the colour " + content.Color);
  }

  const auto& rewards = content.rewardWrappers;
  bigIcon->Owner().SetActive(rewards.size() == 1);
  if (rewards.size() == 1) bigIcon->InitSlot(rewards[0]);
  for (size_t i = 0; i < smallIcons.size(); ++i) {
    // Two stand side by side, in the last two places.
    const size_t shown = rewards.size() == 2 ? smallIcons.size() - 1 - i : i;
    // With three places and two rewards, i = 0 gives 2 and stays hidden, i = 1 shows rewards[1]
    // and i = 2 shows rewards[0]. Three rewards fill the places in order; one or none leaves them
    // all hidden.
    const bool isUsed = rewards.size() > 1 && shown < rewards.size();
    smallIcons[i]->Owner().SetActive(isUsed);
    if (isUsed) smallIcons[i]->InitSlot(rewards[shown]);
  }
}

void WheelOfFortuneSlot::Bump() { Get<Animator>().Trigger("Bump"); }

void WheelOfFortuneSlot::Blink() {
  constexpr int bumps = 7;
  constexpr double secondsBetween = 0.5;
  Bump();
  // One bump has just been given, so the timer has six left, the last after 3 seconds.
  bumpsLeft = bumps - 1;
  blink = Every(secondsBetween, Do([this] {
    Bump();
    if (--bumpsLeft == 0) blink.Cancel();
  }));
}

void WheelOfFortuneSlot::PlayJackpotAnimation() { Get<Animator>().Trigger("Jackpot"); }
