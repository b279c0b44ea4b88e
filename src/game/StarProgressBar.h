#pragma once

#include <vector>

#include "engine/Component.h"

class Animator;
class Widget;

// Fills from star to star as the level is played.
class StarProgressBar : public Component {
  COMPONENT(StarProgressBar, Component)

 public:
  void ResetStarProgress();
  // How far the points are on the way from one star to another, which need that many.
  void UpdateStarProgress(float current, int fromStar, int toStar, float minimum, float maximum);
  void SetStar(int star, bool value);  // counted from 0

 private:
  float StarPosition(int star) const;
  void SetWidth(float width);

  Ref<Widget> progressBar;
  std::vector<Ref<Animator>> starAnimators;
  std::vector<bool> shown;
};
