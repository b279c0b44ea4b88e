#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Graphic.h"
#include "protocol/MessageTypes.h"

class Picture;

enum class VisualMissionType { Comic, Map, PuzzleSquare, Elements, PuzzleHorizontal };

// How a series of missions tells a story: each mission uncovers one picture. The server names the
// pictures; those that the game lacks come from the content host.
struct VisualMissionConfig {
  // Null, and a warning, when the story has no pictures.
  static std::shared_ptr<const VisualMissionConfig> Load(const messages::MissionAvailable& push);

  bool IsOf(const messages::MissionAvailable& push) const;  // it tells this very story

  // Whether all that a story can't do without has arrived.
  bool BundlesDownloaded() const;

  VisualMissionType type = VisualMissionType::Comic;
  std::vector<Ref<Picture>> visualElements;                                 // one for each mission
  std::vector<Ref<Picture>> progressIcons;                                  // may be empty
  Ref<Picture> finalProgressIcon, leftUpperBadgeIcon, rightUpperBadgeIcon;  // may be missing
  Ref<Picture> ribbonShape, ribbonFrameShape, background, rewardIcon;
  Color ribbonColor, ribbonFrameColor;

  std::string titleText;
  std::string leftUpperBadgeText, leftLowerBadgeText, rightUpperBadgeText, rightLowerBadgeText;
  std::vector<std::string> visualElementsTexts;
  std::vector<std::string> topTexts, bottomTexts, leftTexts, rightTexts;  // one for each step

 private:
  struct Loader;

  std::string source;  // as the server has told it
  bool hasFinalProgressIcon = false;
  std::vector<std::unique_ptr<Picture>> downloaded;
};
