#pragma once

#include "screens/UIConnectedState.h"

class Image;
class Text;

class SettingsStateConnector : public UIConnector {
  COMPONENT(SettingsStateConnector, UIConnector)

 public:
  Ref<Image> avatar;
  Ref<Text> playerName, playerId, gameVersion, facebookText;
  Ref<SceneObject> facebookButton, socialPlatform;  // there with their networks only
};

// Everything that a player sets once, or looks for when something is wrong.
class SettingsState : public SolitaireState<SettingsStateConnector>, public IClosableUIState {
  COMPONENT(SettingsState, SolitaireState<SettingsStateConnector>)

 public:
  void CloseStateOnSystemButton() override { Close(); }

 private:
  void Fill(SettingsStateConnector& ui) override;

  void EditProfile();
  void OpenStore();
  void OpenHelp();
  void InviteFriends();
  void AskSupport();
  void RateUs();
};
