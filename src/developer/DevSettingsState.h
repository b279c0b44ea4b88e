#pragma once

#include "protocol/MessageTypes.h"
#include "screens/UIConnectedState.h"

class Dropdown;
class DynamicSystemOptions;
class InputField;
class MissionsSystemSettings;

class DevSettingsStateConnector : public UIConnector {
  COMPONENT(DevSettingsStateConnector, UIConnector)

 public:
  Ref<InputField> progressInput, saveInput, seedInput;
  Ref<Dropdown> languageDropdown;  // of all languages that a device can speak
  Ref<DynamicSystemOptions> dynamicOptions;
  Ref<MissionsSystemSettings> missionsOptions;
};

// What a developer changes while the game runs: how far the player is, the language, how cards are
// dealt, the mission. In developer mode the garden's settings button opens it.
class DevSettingsState : public SolitaireState<DevSettingsStateConnector> {
  COMPONENT(DevSettingsState, SolitaireState<DevSettingsStateConnector>)

  void Fill(DevSettingsStateConnector& ui) override;
  void CloseWindow();
  void SetProgress();
  void SaveGame();  // story and garden, under a name
  void LoadGame();  // they are there from the next start on
  void OnLoadLevel(const messages::LoadStateResponse& answer);
  void SetLanguage();
  void OpenDynamicOptions();
  void OpenMissionsOptions();
};
