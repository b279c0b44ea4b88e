/*
 * Looks up a picture's name by date, and two numbers for the loading bar with the constants below
 * as their defaults.
 */
#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"

// The picture that the loading screen shows on special days.
class SplashScreenModule : public ModelModule {
 public:
  static constexpr float PROGRESS_TO_CHANGE_BACKGROUND = 0.25f;
  static constexpr float PROGRESS_BAR_SPEED_MULTIPLIER = 1;

  // The date goes into the key as it is, so its spelling must match: "12/24/2026" reads
  // "event.background.12/24/2026", while "12/24/26" asks for a different key.
  std::string GetEventBackgroundName(std::string_view date) const {  // "12/24/2026"
    return settings->GetString(fmt::format("event.background.{}", date));
  }
  auto GetEventBackgrounds() const { return settings->GetStringsMatching("event.background."); }
  float GetProgressToChangeSplash() const {  // 0 to 1, of the loading bar
    return settings->GetFloat(
        "progress.to.change.splash.background", PROGRESS_TO_CHANGE_BACKGROUND);
  }
  float GetProgressBarSpeedMultipleir() const {
    return settings->GetFloat("progress.bar.speed.multiplier", PROGRESS_BAR_SPEED_MULTIPLIER);
  }
};
