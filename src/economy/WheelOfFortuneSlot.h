#pragma once

#include <map>
#include <string>
#include <vector>

#include "economy/WheelManager.h"
#include "engine/Timer.h"

class Animator;
class Image;
class Text;

// A reward with its amount, and its name where there is room.
class WheelOfFortuneSlotIcon : public Component {
  COMPONENT(WheelOfFortuneSlotIcon, Component)

 public:
  void InitSlot(const RewardWrapper& wrapper);

 private:
  Ref<Image> image;
  Ref<Text> bigCounter, smallCounter, nameText;
};

// A petal of the wheel: one large reward, or up to three small ones.
class WheelOfFortuneSlot : public Component {
  COMPONENT(WheelOfFortuneSlot, Component)

 public:
  void InitSlot(const WheelContent& content);
  void Bump();   // it comes by below the bee
  void Blink();  // it has been chosen
  void PlayJackpotAnimation();

 private:
  Ref<Image> slotImage;
  std::map<std::string, Ref<Picture>> slotSprites;  // by colour
  Ref<WheelOfFortuneSlotIcon> bigIcon;
  std::vector<Ref<WheelOfFortuneSlotIcon>> smallIcons;
  Timer blink;
  int bumpsLeft = 0;
};
