#pragma once

#include "engine/Component.h"

// "Please wait", over everything. It is no screen, yet the server counts it as a popup.
class ThrobberStateConnector : public Component {
  COMPONENT(ThrobberStateConnector, Component)

 public:
  void Hide();  // it fades, and its object goes

 private:
  void OnStart() override;
  void Report(bool opened) const;

  double startTimeStamp = 0;  // seconds since 1970
};
