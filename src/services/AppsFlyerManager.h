#pragma once

#include <map>
#include <string>

#include "framework/Manager.h"
#include "services/IDeeplinkObserver.h"

// Tells a service how players find the game, and makes links with which they bring others. There is
// no such service yet: the log has what it would hear.
class AppsFlyerManager : public Manager, public IDeeplinkObserver {
  COMPONENT(AppsFlyerManager, Manager)

 public:
  void Init() override {}
  void OnInit();  // at the start of the game
  void OnIAP(const std::string& price, const std::string& isoCurrencyCode);  // somebody has paid

  // Nothing is called when there can't be a link.
  void GenerateInviteLink(
      const std::string& playerId, Callback<const std::string&> onLinkGenerated);

  // The page behind such a link leads into the game with "solitaire://invite?playerId=42". The
  // server hears once who has brought a new player.
  bool IsMatch(const std::string& url) const override;
  void OnDeeplink(const std::string& url) override;

 private:
  static void Track(
      const std::string& event, const std::map<std::string, std::string>& values = {});

  std::string inviteLink;  // {} is the player who invites; "": there are no links
};
