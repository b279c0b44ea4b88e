#pragma once

#include <string>

#include "engine/Component.h"

class Animator;
class Button;
class Image;
class MissionConfig;
class Picture;
class Slider;
class Text;

// The present mission in the garden: first how far it is, then in turns how much time is left. It
// comes and goes with the missions.
class MissionsPanel : public Component {
  COMPONENT(MissionsPanel, Component)

 public:
  void OnMissionsChanged();  // there is another one, or none any more

 private:
  enum class Mode { SHOWING_TIME, SHOWING_PROGRESS };

  void Validate() const override;
  void OnStart() override;
  void Update() override;
  void Swap();
  void Show(Mode mode);
  void ShowBottomText();

  Ref<Text> topText, bottomText;
  Ref<Button> openStatButton;
  Ref<Slider> progress;
  Ref<Image> icon;
  Ref<Animator> animator;
  bool swapping = true;
  float timeInterval = 4;  // seconds between two changes

  Mode currentMode = Mode::SHOWING_TIME;
  float currentTimer = 0;
  bool isShown = false;
};

// In a level: each step of the mission, or of what counts in a competition, shows here for a while.
class MissionsMinigamePanel : public Component {
  COMPONENT(MissionsMinigamePanel, Component)

 public:
  static MissionsMinigamePanel* InLevel();  // null while no level is on top

  void ShowMission(const MissionConfig& mission);
  void ShowTournamentGoal(Ref<Picture> trophy, const std::string& goal, int score);

 private:
  void Validate() const override;
  void Update() override;
  void Show(Ref<Picture> picture, const std::string& top, const std::string& bottom);

  Ref<Text> topText, bottomText;
  Ref<Slider> progress;
  Ref<Image> icon;
  Ref<Animator> animator;
  float secondsToShow = 3;

  float secondsLeft = 0;  // until it goes away
};
