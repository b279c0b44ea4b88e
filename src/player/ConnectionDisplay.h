#pragma once

#include "engine/Content.h"
#include "framework/Manager.h"
#include "net/IConnectionDisplay.h"

class SceneObject;
class ThrobberStateConnector;

// The wreath that turns while an answer is late, and the last words when a line is lost for good.
class ConnectionDisplay : public Manager, public IConnectionDisplay {
  COMPONENT(ConnectionDisplay, Manager)

 public:
  void Init() override {}

  void ShowIndicator() override;
  void HideIndicator() override;
  void ShowThrobberWindow() override;
  void HideThrobberWindow() override;
  void ShowReconnectionPopup() override;
  void ShowDoubleSessionPopup() override;

 private:
  Ref<Template> indicator, throbber;
  Ref<SceneObject> indicatorInstance;
  Ref<ThrobberStateConnector> throbberInstance;
  double startTimeStamp = 0;  // when the indicator was shown, in seconds since 1970
};
