#include "game/WinGameState.h"

#include <cmath>

#include "engine/Animator.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "library/AmountText.h"
#include "player/PlayerDataManager.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(WinGameStateConnector, cardsCoinsText, streakCoinsText, levelCoinsText, sumText, stars,
    LandNextStar, CountCoins, CountSum)
DESCRIBE(WinGameState, Continue)

namespace {

void CountUp(Text& text, int coins) {
  const auto show = [&text](float shown) { text.SetText(AmountText(std::lround(shown))); };
  ChangeValue(text.Owner(), 0, static_cast<float>(coins), text.Do(show), {.seconds = 0.5f});
}

}  // namespace

void WinGameStateConnector::Validate() const {
  Get<Animator>().NeedsCalls({"LandNextStar", "CountCoins", "CountSum"});
}

void WinGameStateConnector::LandNextStar() {
  if (landedStars >= result.starsCount) return;
  stars.at(landedStars++)->Trigger("Land");
  Manager::Get<AudioManager>()->PlaySound("game_grade_stars_" + std::to_string(landedStars));
}

void WinGameStateConnector::CountCoins() {
  CountUp(*cardsCoinsText, result.cardsCoins + result.purseCoins);
  CountUp(*streakCoinsText, result.streakCoins);
  CountUp(*levelCoinsText, result.levelCoins);
}

void WinGameStateConnector::CountSum() {
  CountUp(*sumText, result.cardsCoins + result.purseCoins + result.streakCoins + result.levelCoins);
}

StartParameterPtr WinGameState::Sample() {
  MinigameState::ShowEndedLevel();
  auto won = std::make_shared<WinGameStateParam>();
  won->cardsCoins = 185, won->streakCoins = 60, won->levelCoins = 50;
  won->levelNum = 1, won->starsCount = 3;
  return won;
}

void WinGameState::Fill(WinGameStateConnector& ui) {
  ui.result = *startParam;
  Manager::Get<AudioManager>()->PlayProperMusic(MusicType::Win);
  Manager::Get<PlayerDataManager>()->SaveLevelWonResult(
      startParam->levelNum, startParam->levelCoins);
}

void WinGameState::Continue() {
  Leave(Do([] {
    Manager::Get<MinigameManager>()->UnloadScene();
    Manager::Get<StateMachineManager>()->SetState("MainHubState");
  }));
}
