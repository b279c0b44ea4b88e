/*
 * Tests the general popup on top of a running garden. A Builder collects the texts, buttons,
 * actions, timer or arrow; Open pushes it, lets a moment pass and hands back the connector,
 * through which the tests press buttons. The actions made by Write and WriteAndClose leave letters
 * in done, so that string tells which of them ran, how often and in what order. After a press or a
 * key, time has to be played before the garden is asked whether it is back.
 */
#include "screens/GenericPopupState.h"

#include "engine/Button.h"
#include "engine/Input.h"
#include "engine/Text.h"
#include "game/Garden.h"
#include "hub/MainHubState.h"
#include "screens/StateMachineManager.h"

namespace {

using Builder = GenericPopupStateParameter::Builder;

struct PopupGarden : Garden {
  PopupGarden() { app.Play(2); }  // until all has come in

  // The connector belongs to the popup that is open now; the next popup has to be asked for its
  // own.
  GenericPopupStateConnector& Open(const Builder& popup) {
    popup.Push();
    app.Play(0.1);
    return *TheScreens().GetStateInstance<GenericPopupState>()->connector();
  }

  // An action that writes a letter into `done`.
  Action Write(char letter) {
    return TheScreens().Do([this, letter] { done += letter; });
  }
  // Closes the popup itself, while an action from Write leaves that to the popup.
  Action WriteAndClose(char letter) {
    return TheScreens().Do([this, letter] {
      done += letter;
      TheScreens().PopState();
    });
  }

  static bool IsInGarden() { return TheScreens().IsCurrentStateA<MainHubState>(); }

  std::string done;
};

}  // namespace

TEST_CASE("every way out of a question runs its own action once, and frees the board") {
  // Accept has two actions: the third argument of SetAcceptButton runs first and writes a, then
  // the second writes A and closes. The back key takes the way of the cancel button. The exit
  // action closes nothing, yet the popup has to go.
  const struct {
    const char* way;
    const char* done;
  } cases[] = {{"accept", "aA"}, {"cancel", "C"}, {"exit", "X"}, {"back key", "C"}};

  for (const auto& [way, done] : cases) {
    CAPTURE(way);
    PopupGarden garden;
    const auto& ui =
        garden.Open(Builder("title", "description")
                        .SetAcceptButton("ok", garden.WriteAndClose('A'), garden.Write('a'))
                        .SetCancelButton("no", garden.WriteAndClose('C'))
                        .SetExitButton(garden.Write('X'))
                        .SetBlockInputType(BlockInputType::All));
    CHECK(App::State<InputLocks>().Taken() == BlockInputType::All);
    // Two presses with no frame between them, as by two fingers; the letters must still come once.
    for (int finger = 0; finger < 2; ++finger) {
      // The literal is made a std::string so that letters are compared and not addresses.
      if (way == std::string("accept")) ui.acceptButton->Press();
      if (way == std::string("cancel")) ui.cancelButton->Press();
      if (way == std::string("exit")) ui.exitButton->Press();
    }
    if (way == std::string("back key")) {
      App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = 27});
    }
    garden.app.Play(1);
    CHECK(garden.done == done);
    CHECK(garden.IsInGarden());
    CHECK(App::State<InputLocks>().Taken() == BlockInputType::None);
  }
}

TEST_CASE(
    "a message shows the buttons that it was given, and closes when nothing else is to happen") {
  PopupGarden garden;
  const auto& mute = garden.Open(Builder("title", "description"));
  CHECK_FALSE(mute.acceptButton->Owner().IsActive());
  CHECK_FALSE(mute.cancelButton->Owner().IsActive());
  CHECK_FALSE(mute.exitButton->Owner().IsActive());
  App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = 27});
  garden.app.Play(1);
  CHECK(garden.IsInGarden());

  garden.Open(Builder("title", "description").SetAcceptButton("ok")).acceptButton->Press();
  garden.app.Play(1);
  CHECK(garden.IsInGarden());
}

TEST_CASE("last words stay until their button is pressed") {
  PopupGarden garden;
  // The empty second argument leaves accept with its early action alone, and there is no cancel
  // button whose way the back key could take.
  const auto& ui = garden.Open(
      Builder("title", "description").SetAcceptButton("ok", {}, garden.WriteAndClose('a')));
  App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = 27});
  garden.app.Play(1);
  CHECK_FALSE(garden.IsInGarden());
  ui.acceptButton->Press();
  garden.app.Play(1);
  CHECK(garden.done == "a");
}

TEST_CASE("a countdown shows hours where there are some, and goes when its time has come") {
  PopupGarden garden;
  const auto now = Misc::UnixTimeStampToDateTime(Misc::GetTimeStamp());
  for (const auto& [minutes, start] : {std::pair(185, "3h 5m "), std::pair(5, "5m ")}) {
    // The 30 spare seconds keep the minutes from dropping while the test runs. 185 minutes show as
    // 3h 5m, and the seconds behind them are not compared.
    const auto& ui =
        garden.Open(Builder("title", "description")
                        .SetTimer(now + std::chrono::minutes(minutes) + std::chrono::seconds(30)));
    const std::string shown = ui.timerText->GetText();  // the clock may have gone on meanwhile
    CHECK(shown.starts_with(start));
    TheScreens().PopState();
  }
  // This moment was taken at the start of the test, so it has passed by now.
  const auto& late = garden.Open(Builder("title", "description").SetTimer(now));
  CHECK_FALSE(late.timer->IsActive());
}

TEST_CASE(
    "a lifted play button starts the game, and is back in its place however the popup closes") {
  for (const bool plays : {true, false}) {
    CAPTURE(plays);
    PopupGarden garden;
    Button& play = *TheScreens().GetStateInstance<MainHubState>()->connector()->playButton;
    const Vec3 place = play.Owner().WorldPosition();
    const auto& ui = garden.Open(Builder("title", "description").SetArrow(place).SetExitButton());
    // For now the button hangs below the popup, at the same point of the world.
    CHECK(play.Owner().IsBelow(ui.Owner()));
    CHECK(glm::distance(play.Owner().WorldPosition(), place) < 0.01f);
    if (plays) {
      play.Press();
      garden.app.Play(0.2);
      CHECK_FALSE(TheScreens().IsCurrentStateA<GenericPopupState>());
      CHECK_FALSE(garden.IsInGarden());
    } else {
      ui.exitButton->Press();
      garden.app.Play(1);
      CHECK(garden.IsInGarden());
      CHECK(glm::distance(play.Owner().WorldPosition(), place) < 0.01f);
      // Pressed once more, to show that the button still does its work after its return.
      play.Press();
      garden.app.Play(0.2);
      CHECK_FALSE(garden.IsInGarden());
    }
  }
}
