#pragma once

#include <string>

#include "engine/Action.h"
#include "engine/Component.h"

class Animator;
class Button;
class Image;
class Picture;
class Text;

// The garden's way to a competition: what is collected, how long it lasts, and the player's place,
// with a mark that says whether he has risen or fallen since he saw it last.
class LeagueButton : public Component {
  COMPONENT(LeagueButton, Component)

 public:
  void InitializeButton(Ref<Picture> goal, Action onClick);
  void SetTimer(const std::string& text);
  void SetPlayerRank(int rank);

  std::string leagueButtonId;  // as competitions name it

 private:
  void Validate() const override;

  Ref<Button> leaderboardButton;
  Ref<Image> tournamentGoalImage;
  Ref<Text> timerText, playerRank;
  Ref<SceneObject> rankBadge, greenArrow, redArrow, dot;
  Ref<Animator> animator;
};
