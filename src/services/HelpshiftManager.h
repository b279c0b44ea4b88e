#pragma once

#include "framework/Manager.h"
#include "services/IDeeplinkObserver.h"

class InitialData;

// The support desk. There is none that answers inside the game, so players write a letter.
class HelpshiftManager : public Manager, public IDeeplinkObserver {
  COMPONENT(HelpshiftManager, Manager)

 public:
  void Init() override {}

  void SetPayer(InitialData& data);  // at the start of the game

  // Both open a letter that says who plays which version; the first one also on which device, in
  // which language, and whether he has paid.
  void ShowFAQs();
  void SendEmail();
  bool IsMatch(const std::string& url) const override { return url == "solitaire://helpshift"; }
  void OnDeeplink(const std::string&) override { ShowFAQs(); }

  bool isPayer = false;  // the player has bought something
};
