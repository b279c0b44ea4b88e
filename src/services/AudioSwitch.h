#pragma once

#include "services/ObjectSwaper.h"

// A button with which the player switches sounds or music on and off, in any screen:
//
//   "Button": {}, "AudioSwitch": { "switches": "Music", "active": "On", "inactive": "Off" }
class AudioSwitch : public ObjectSwaper {
  COMPONENT(AudioSwitch, ObjectSwaper)

 public:
  enum class Switches { Sound, Music };

 private:
  void OnCreate() override;
  void OnEnable() override;
  void OnClick();

  Switches switches = Switches::Sound;
};
NAMES(AudioSwitch::Switches, Sound, Music)
