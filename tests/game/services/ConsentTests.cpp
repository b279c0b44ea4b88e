/*
 * Checks that the privacy notice stands before the garden until it is accepted, and is skipped
 * afterwards. The visitor's stored consent is deleted and the game start is run again by hand;
 * links are not followed but read from the log.
 */
#include <SDL_keycode.h>

#include "engine/Input.h"
#include "engine/Preferences.h"
#include "game/Visitor.h"
#include "player/GameplayManager.h"

TEST_CASE("nobody comes into the garden who has not read the notice, and nobody reads it twice") {
  Visitor visitor;  // whose server knows him, so the same device may begin once more
  visitor.app.preferences().DeleteKey("wasRodoShown");
  TheScreens().Reset();
  Manager::Get<GameplayManager>()->HandleGameStart();
  visitor.Wait();
  CHECK(visitor.Place() == "RODOState");

  // The escape key must not be a way around the notice.
  App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = SDLK_ESCAPE});
  visitor.Wait();
  CHECK(visitor.Place() == "RODOState");

  std::string opened;
  const auto listening = visitor.app.logger->Listen([&](const LogEntry& entry) {
    // The prefix has 14 characters, so what remains is the bare link.
    if (entry.message.starts_with("opening link: ")) opened = entry.message.substr(14);
  });
  const std::string fields = "?gamename=papergarden&gametitle=Paper%20Garden&platform=android";
  visitor.Tap("Panel/PrivacyPolicy");
  CHECK(opened == "https://www.paper-garden.example/policy/bcindex" + fields);
  // A stored address replaces the built-in one at the next tap, and the same fields are added to
  // it.
  visitor.app.preferences().SetString("privacy.policy.url", "https://garden.example/told");
  visitor.Tap("Panel/PrivacyPolicy");
  CHECK(opened == "https://garden.example/told" + fields);

  visitor.Press("Panel/Buttons/Accept");
  CHECK(visitor.Place() == "MainHubState");

  // The same start as above, now with the consent stored by Accept.
  TheScreens().Reset();
  Manager::Get<GameplayManager>()->HandleGameStart();
  visitor.Wait();
  CHECK(visitor.Place() == "MainHubState");
}
