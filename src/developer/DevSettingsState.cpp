/*
 * Lets a developer read and overwrite the running game's state from one window. Fill copies level
 * progress, seeds and language into the fields, and the methods behind the buttons read a field
 * back and hand its value to the manager concerned. Seeds have no button: CloseWindow stores them
 * on the way to the hub. Loading has two halves, since LoadGame only sends the request and
 * OnLoadLevel works on the answer.
 */
#include "developer/DevSettingsState.h"

#include "developer/DynamicSystemOptions.h"
#include "developer/MissionsSystemSettings.h"
#include "engine/App.h"
#include "engine/Dropdown.h"
#include "engine/InputField.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "game/MinigameManager.h"
#include "levels/MinigameBotController.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "player/PlayerDataManager.h"
#include "protocol/Messages.h"
#include "rules/Languages.h"
#include "screens/StateMachineManager.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/SagaManager.h"

DESCRIBE(DevSettingsStateConnector, progressInput, saveInput, seedInput, languageDropdown,
    dynamicOptions, missionsOptions)
DESCRIBE(DevSettingsState, CloseWindow, SetProgress, SaveGame, LoadGame, SetLanguage,
    OpenDynamicOptions, OpenMissionsOptions)

void DevSettingsState::Fill(DevSettingsStateConnector& ui) {
  ui.progressInput->SetText(std::to_string(TheLevel().levelProgress));
  ui.seedInput->SetText(TheLevel().minigameBotController().selectedSeeds);

  std::vector<std::string> languages;
  // The loop runs up to and including Unknown. Names are added in the order of the enum's numbers,
  // so an entry's index equals its LanguageId, which SetLanguage relies on when it casts the
  // dropdown's value back.
  for (int i = 0; i <= static_cast<int>(rules::LanguageId::Unknown); ++i) {
    languages.emplace_back(rules::NameOf(static_cast<rules::LanguageId>(i)));
  }
  ui.languageDropdown->SetOptions(languages);
  ui.languageDropdown->SetValue(
      static_cast<int>(Manager::Get<TranslationsManager>()->currentLanguage));
}

void DevSettingsState::CloseWindow() {
  MinigameBotController& seeds = TheLevel().minigameBotController();
  seeds.selectedSeeds = connector()->seedInput->GetText();
  seeds.InitSelectedSeeds();
  TheScreens().SetState("MainHubState");
}

// The level that is entered is the one to play next, so one less has been won.
void DevSettingsState::SetProgress() {
  // Entering 5 stores 4. Text without a leading number becomes 0 in atoi, so it ends at -1 and is
  // refused below before anything has changed.
  const int progress = std::atoi(connector()->progressInput->GetText().c_str()) - 1;
  if (progress < 0) return LogWarning("Levels count from 1");
  TheLevel().levelProgress = progress;
  Manager::Get<SagaManager>()->SetSagaWithDevSettings(progress);
  Manager::Get<PlayerDataManager>()->SaveMinigameProgress(progress);
}

void DevSettingsState::SaveGame() {
  const NotebookManager& notebook = *Manager::Get<NotebookManager>();
  const GardenManager& garden = *Manager::Get<GardenManager>();
  messages::SaveStateNotification state;
  state.set_id(connector()->saveInput->GetText());
  state.set_currentepisode(notebook.currentEpisode);
  state.mutable_availabletasks()->Assign(
      notebook.avaliableTasks.begin(), notebook.avaliableTasks.end());
  state.set_currentgarden(garden.currentGarden);
  state.set_currentgardenbgindex(garden.currnetBackgroundIndex);
  state.set_gardensdata(garden.GetGardensJson());
  Manager::Get<NetworkManager>()->SendSaveStateNotification(state);
}

void DevSettingsState::LoadGame() {
  Manager::Get<NetworkManager>()->LoadStateRequest(
      connector()->saveInput->GetText(), Do(&DevSettingsState::OnLoadLevel));
}

void DevSettingsState::OnLoadLevel(const messages::LoadStateResponse& answer) {
  if (!answer.success()) return LogWarning("There is no saved state of that name");
  // The closed tasks are emptied in two places, in the manager and as an empty JSON list in the
  // preferences, so that neither brings back old ones.
  Manager::Get<NotebookManager>()->closedTasks.clear();
  App::Current().preferences().SetString("Closed Tasks", "[]");
}

void DevSettingsState::SetLanguage() {
  Manager::Get<TranslationsManager>()->SetLanguage(
      static_cast<rules::LanguageId>(connector()->languageDropdown->Value()));
}

void DevSettingsState::OpenDynamicOptions() {
  // The panel's object is switched on before its fields are filled; ApplySettings switches it off
  // again.
  connector()->dynamicOptions->Owner().SetActive(true);
  connector()->dynamicOptions->InitDynamicOptions();
}

void DevSettingsState::OpenMissionsOptions() {
  connector()->missionsOptions->Owner().SetActive(true);
  connector()->missionsOptions->Init();
}
