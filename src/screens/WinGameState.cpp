/*
 * Fills the screen of a won level from its start parameter, plays its sound and music, saves the
 * result and waits for a tap on the continue button. That tap hides the screen and hands over a
 * callback that unloads the game scene and goes to the main hub.
 */
#include "screens/WinGameState.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "framework/AudioManager.h"
#include "framework/ButtonExtension.h"
#include "framework/PlayerDataManager.h"
#include "framework/StateMachineManager.h"
#include "game/MinigameManager.h"
#include "net/TranslationsManager.h"
#include "screens/MainHubState.h"

DESCRIBE(WinGameStateConnector, titleText, cardsCoinsText, streakCoinsText, levelCoinsText, sumText,
    continueButtonText, continueButton, stars)
DESCRIBE(WinGameState)

void WinGameState::StartState(StartParameterPtr startParameter) {
  SolitaireState::StartState(startParameter);
  const auto result = std::dynamic_pointer_cast<WinGameStateParam>(startParameter);
  // Cleared on each start, as Continue leaves it set.
  buttonClicked = false;

  const WinGameStateConnector& ui = *connector();
  // The purse has no line of its own and goes into the cards' line, so that the three lines add
  // up: cards 30, purse 5, streak 10 and level 20 show 35, 10, 20 and the sum 65.
  const int sum =
      result->cardsCoins + result->streakCoins + result->levelCoins + result->purseCoins;
  const std::pair<Ref<Text>, std::string> texts[] = {
      {ui.titleText, Translate("win.title")},
      {ui.cardsCoinsText, std::to_string(result->cardsCoins + result->purseCoins)},
      {ui.streakCoinsText, std::to_string(result->streakCoins)},
      {ui.levelCoinsText, std::to_string(result->levelCoins)},
      {ui.sumText, std::to_string(sum)},
      {ui.continueButtonText, Translate("continue")},
  };
  for (const auto& [text, words] : texts) text->SetText(words);
  for (int i = 0; i < static_cast<int>(ui.stars.size()); ++i) {
    // With a starsCount of 2, the stars 0 and 1 are on and the rest off.
    ui.stars[i]->SetActive(i < result->starsCount);
  }

  AudioManager& audio = *Manager::Get<AudioManager>();
  audio.PlaySound("general_pop_up_max");
  audio.PlayProperMusic(MusicType::Win);
  Manager::Get<PlayerDataManager>()->SaveLevelWonResult(result->levelNum, result->levelCoins);
  ButtonExtension::AddClickListener(ui.continueButton, Do(&WinGameState::Continue), true);
}

void WinGameState::Continue() {
  // The exchange sets the flag and yields its old value, so a second tap ends here.
  if (std::exchange(buttonClicked, true)) return;
  Hide(Do([] {
    Manager::Get<MinigameManager>()->UnloadScene();
    Manager::Get<StateMachineManager>()->SetState<MainHubState>();
  }));
}
