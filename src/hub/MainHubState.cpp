#include "hub/MainHubState.h"

#include <fmt/format.h>

#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Picture.h"
#include "engine/Text.h"
#include "framework/PositionVariables.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "library/AmountText.h"
#include "model/TranslationsManager.h"
#include "player/CurrencyManager.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "story/GardenManager.h"

DESCRIBE(
    MainHubStateConnector, playButton, playButtonTranformVariable, playText, coinsText, starsText)
DESCRIBE(MainHubState, SetStartGameState, OpenSettings, FetchPictures)

// Seconds until the garden has faded in and hides what is drawn behind it.
constexpr double fadeSeconds = 0.5;

void MainHubState::Fill(MainHubStateConnector& ui) {
  Manager::Get<GardenManager>()->ShowGarden();
  const int level = Manager::Get<MinigameManager>()->GetLevelProgress() + 1;
  TranslationsManager::LocalizeTextHolder(ui.playText, "hub.level", "", {std::to_string(level)});
  ui.playButtonTranformVariable->value = ui.playButton->Owner();
  ShowBalance();
  coverTimer = After(fadeSeconds, Do([] { DrawLevelBackground(false); }));

  AudioManager& audio = *Manager::Get<AudioManager>();
  audio.PlayProperMusic(MusicType::MainHub);
  audio.PlayAmbience(AmbientType::MainHub);
  Manager::Get<StateMachineManager>()->TryToDequeueState(type);
}

void MainHubState::UnfreezeState() {
  SolitaireState::UnfreezeState();
  ShowBalance();
  Manager::Get<StateMachineManager>()->TryToDequeueState(type);
}

void MainHubState::FinishState() {
  coverTimer.Cancel();
  shown = Picture::ShownTextures();
  DrawLevelBackground(true);
  Manager::Get<GardenManager>()->LeaveGarden();
  SolitaireState::FinishState();
}

void MainHubState::FetchPictures() {
  for (const auto& texture : shown) texture->FetchSoon();
}

void MainHubState::DrawLevelBackground(bool isDrawn) {
  Manager::Get<CanvasManager>()->backgroundCanvas().Owner().SetActive(isDrawn);
}

void MainHubState::ShowBalance() {
  const CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  connector()->coinsText->SetText(AmountText(currency.coinsAmount));
  connector()->starsText->SetText(AmountText(currency.starsAmount));
}

void MainHubState::SetStartGameState() {
  if (Manager::Get<MinigameManager>()->CheckIfPlayerFinishedLevels()) return ShowNoMoreLevels();
  Manager::Get<AudioManager>()->PlaySound("general_play_start");
  LoadLevelState::PlayNext();
}

void MainHubState::OpenSettings() {
  Manager::Get<StateMachineManager>()->PushState("SettingsState");
}

void MainHubState::ShowNoMoreLevels() {
  GenericPopupStateParameter::Builder("no.more.levels", "no.levels.info")
      .SetAcceptButton("ok")
      .SetCharacter(CharacterPosition::Left, 0)
      .Push();
}
