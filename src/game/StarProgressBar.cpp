/*
 * Turns points into the width of a bar and switches stars on or off. Positions count stars from 1,
 * with 0 as the start of the bar, while SetStar counts from 0.
 */
#include "game/StarProgressBar.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Widget.h"
#include "sound/AudioManager.h"

DESCRIBE(StarProgressBar, progressBar, starAnimators)

float StarProgressBar::StarPosition(int star) const {
  return star < 1
             ? 0
             : starAnimators.at(star - 1)->Owner().position.x - progressBar->Owner().position.x;
}

void StarProgressBar::SetWidth(float width) {
  progressBar->SetSize({width, progressBar->Size().y});
}

void StarProgressBar::ResetStarProgress() {
  shown.assign(starAnimators.size(), false);
  SetWidth(0);
}

void StarProgressBar::UpdateStarProgress(
    float current, int fromStar, int toStar, float minimum, float maximum) {
  // An empty range counts as full, which also avoids a division by zero. With 150 points between
  // 100 and 200 the bar ends halfway between the two stars.
  const float fraction =
      maximum > minimum ? std::clamp((current - minimum) / (maximum - minimum), 0.0f, 1.0f) : 1;
  SetWidth(std::lerp(StarPosition(fromStar), StarPosition(toStar), fraction));
}

void StarProgressBar::SetStar(int star, bool value) {
  shown.resize(starAnimators.size());
  // The sound plays only when a star newly appears, not when it is set again.
  if (value && !shown.at(star)) {
    Manager::Get<AudioManager>()->PlaySound("game_grade_stars_" + std::to_string(star + 1));
  }
  shown.at(star) = value;
  starAnimators.at(star)->Set("Show", value);
}
