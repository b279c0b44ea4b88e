#pragma once

#include <vector>

#include "engine/Component.h"

class Button;
class Image;
struct LeagueLeaderboardSlotData;
class Picture;
class Text;
class WheelOfFortuneSlotIcon;

// A player in the table of a competition: his place, his points, and what the place wins.
class LeagueLeaderboardSlot : public Component {
  COMPONENT(LeagueLeaderboardSlot, Component)

 public:
  void Init(const LeagueLeaderboardSlotData& row);

 private:
  Ref<Text> rankText, nameText, trophyText;
  Ref<Image> avatarImage, trophyImage, background;
  Ref<Picture> playerBg, otherBg;
  std::vector<Ref<SceneObject>> medals;  // of the first places: they take the number's place
  std::vector<Ref<WheelOfFortuneSlotIcon>> rewardslots;
  Ref<Button> editNameButton;  // only the player's own
};
