#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Picture.h"
#include "mechanics/StreakManager.h"

class Image;
class Particles;
class StreakPin;
class Vector3Variable;
class Widget;

// The vine on which a streak grows: a pin for each of its cards, and the prize at its end. What a
// card has earned flies to its pin; when the last one is lit, the bar shakes, and that clip hands
// the prize over.
class StreakUI : public Component {
  COMPONENT(StreakUI, Component)

 public:
  using Step = StreakManager::Step;

  void Init();
  void TryToCreateNewPins(int maxStreak);  // so many are shown
  void SetRewardImage(Ref<Picture> sprite);
  void PlayProperStreakSound();

  void ShowStreakEffect(const Step& step);  // flies, and lights its pin
  void LoseAllPins();
  void OnUndo();  // shows the streak as it is now

 private:
  void LateUpdate() override { PublishPrizePosition(); }  // the window may change
  void Validate() const override;
  void UpdateStreak(const Step& step);
  void Light(const StreakVizualizationData& step);
  void ShowIfClose();
  void PublishPrizePosition();

  std::vector<Ref<StreakPin>> streakPins;  // as many as the longest streak has cards
  Ref<Template> streakEffectTemplate;
  Ref<Image> streakRewardImage;
  Ref<Widget> bar;  // as long as its pins need
  float barLengthWithoutPins = 0;
  float pinDistance = 42, longestVine = 252;  // more pins than that has room for stand closer
  Ref<Vector3Variable> prizePosition;
  int currentPinsCount = 0;
  bool isUnknownStreakShown = true;  // until the first prize is known
};

// Called by the clip that shakes the bar.
class StreakHolder : public Component {
  COMPONENT(StreakHolder, Component)

 public:
  void GetReward();
};
