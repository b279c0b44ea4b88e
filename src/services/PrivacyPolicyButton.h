#pragma once

#include <string>

#include "engine/Component.h"

class WebRequest;

// Makes the button beside it open the privacy policy. Where that lies the web server says each time
// such a button is seen; the game remembers it.
class PrivacyPolicyButton : public Component {
  COMPONENT(PrivacyPolicyButton, Component)

  void OnCreate() override;
  void OnStart() override;
  void OpenPrivacyPolicy();

  std::string defaultUrl;  // until the server has ever said anything
};
