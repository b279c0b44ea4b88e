/*
 * Opens the win screen with made-up results, lets it play for five seconds and reads its texts and
 * stars from the layout.
 */
#include "game/WinGameState.h"

#include "engine/Image.h"
#include "engine/Text.h"
#include "game/Garden.h"
#include "screens/StateMachineManager.h"

TEST_CASE("a won level shows its stars, its doubled coins, and what the purse gets of them") {
  Garden garden;
  garden.app.Play(0.1);
  auto won = std::make_shared<WinGameStateParam>();
  won->initialCoins = 1000;
  won->streakCoins = 12, won->cardsCoins = 30, won->levelCoins = 50, won->purseCoins = 8;
  won->hadDoubleCurrency = true;
  won->starsCount = 2, won->levelNum = 7;
  TheScreens().PushState<WinGameState>(won);
  garden.app.Play(5);

  SceneObject& layout = TheScreens().GetStateInstance<WinGameState>()->connector()->Owner();
  const auto text = [&](const char* path) { return layout.At(path)->Get<Text>().GetText(); };
  CHECK(text("Panel/Title") == "Level 7");
  CHECK(text("Panel/Sum/Amount") == "100 X 2");
  // The sum above is 12 + 30 + 50 + 8 = 100, but the purse grows by 2 * (30 + 50 + 8) = 176: the
  // streak's 12 aren't added here.
  CHECK(text("Purse/Amount") == "1,176");
  std::string stars;
  for (const char* star : {"Panel/Star 1/On", "Panel/Star 2/On", "Panel/Star 3/On"}) {
    stars += layout.At(star)->Get<Image>().color.a > 0.5f ? "*" : "-";
  }
  CHECK(stars == "**-");
}
