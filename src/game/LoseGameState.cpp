#include "game/LoseGameState.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "model/TranslationsManager.h"
#include "player/PlayerDataManager.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(LoseGameStateConnector, titleText, descriptionText, againButtonText, gardenButtonText,
    againButton, gardenButton)
DESCRIBE(LoseGameState)

StartParameterPtr LoseGameState::Sample() {
  MinigameState::ShowEndedLevel();
  auto lost = std::make_shared<LoseGameStateParam>(UIStateCanvas::OverlayCanvas);
  lost->levelNum = 1, lost->coins = 60;
  return lost;
}

void LoseGameState::StartState(StartParameterPtr startParameter) {
  SolitaireState::StartState(startParameter);
  startParam = std::dynamic_pointer_cast<LoseGameStateParam>(startParameter);
  buttonClicked = false;

  const LoseGameStateConnector& ui = *connector();
  const std::pair<Ref<Text>, const char*> labels[] = {
      {ui.titleText, "lose.title"},
      {ui.descriptionText, "lose.description"},
      {ui.againButtonText, "lose.again"},
      {ui.gardenButtonText, "lose.garden"},
  };
  for (const auto& [text, key] : labels) text->SetText(Translate(key));
  ButtonExtension::AddClickListener(ui.againButton, Do(&LoseGameState::PlayAgain), true);
  ButtonExtension::AddClickListener(ui.gardenButton, Do(&LoseGameState::GoToGarden), true);
  Manager::Get<AudioManager>()->PlaySound("general_pop_up_max");
  Manager::Get<PlayerDataManager>()->Save();
}

void LoseGameState::Leave(std::string_view sound, Action then) {
  if (std::exchange(buttonClicked, true)) return;
  Manager::Get<AudioManager>()->PlaySound(sound);
  Hide(std::move(then));
}

void LoseGameState::PlayAgain() {
  Leave("general_play_start",
      Do([this] { LoadLevelState::Play(startParam->levelName, startParam->levelNum); }));
}

void LoseGameState::GoToGarden() {
  Leave("general_pop_up_min", Do([] {
    Manager::Get<MinigameManager>()->UnloadScene();
    Manager::Get<StateMachineManager>()->SetState("MainHubState");
  }));
}
