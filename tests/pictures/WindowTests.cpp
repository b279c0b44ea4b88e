/*
 * Pushes SDL events into a hidden window and checks that they arrive at a scroll view and an input
 * field of the sample screen. Each event takes the same path: into SDL's queue, from there through
 * the window to the app, and then one step of the app so that the widgets react.
 */
#include <SDL.h>

#include "TestApp.h"
#include "engine/Camera.h"
#include "engine/Input.h"
#include "engine/InputField.h"
#include "engine/Scenes.h"
#include "engine/ScrollView.h"
#include "engine/Window.h"

namespace {

SDL_Event EventOf(uint32_t type) {
  SDL_Event event{};
  event.type = type;
  return event;
}

}  // namespace

TEST_CASE("what the player does at the window reaches the widgets") {
  Window window({.width = 1280, .height = 720, .hidden = true});
  TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
  const auto happens = [&](SDL_Event event) {
    SDL_PushEvent(&event);
    window.PassEvents(app);
    app.Step(0.02);
  };
  const auto click = [&](const SceneObject& object) {
    const Vec2 pixel = Camera::Main().WorldToScreen(object.WorldPosition());
    SDL_Event event = EventOf(SDL_MOUSEBUTTONDOWN);
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = pixel.x;
    // SDL counts y from the top and the camera from the bottom, so a point at height 700 in the
    // 720 high window becomes 20.
    event.button.y = 720 - pixel.y;
    happens(event);
    event.type = SDL_MOUSEBUTTONUP;
    happens(event);
  };
  App::State<Scenes>().Load("samples/Widgets");
  app.Step(0.02);

  ScrollView& list = *FindInWorld<ScrollView>();
  CHECK(list.NormalizedPosition().y == 1);
  // The wheel event below sets no position, so this click first brings the pointer over the list.
  click(list.Owner());
  SDL_Event wheel = EventOf(SDL_MOUSEWHEEL);
  wheel.wheel.preciseY = -3;
  happens(wheel);
  CHECK(list.NormalizedPosition().y < 1);

  InputField& field = *FindInWorld<InputField>();
  CHECK(!SDL_IsTextInputActive());
  click(field.Owner());
  // The click passes events before it steps the app, so the window needs another pass to notice
  // the new focus.
  window.PassEvents(app);
  CHECK(SDL_IsTextInputActive());
  SDL_Event typed = EventOf(SDL_TEXTINPUT);
  SDL_strlcpy(typed.text.text, "Rosé", sizeof typed.text.text);
  happens(typed);
  CHECK(field.GetText() == "Rosé");

  SDL_StopTextInput();  // the player puts the keyboard of a phone away
  window.PassEvents(app);
  CHECK(!field.HasFocus());
}
