/*
 * Opens an SDL window with an OpenGL context and carries what happens to it into the game.
 * PassEvents first brings text input in line with the focused field, then empties SDL's queue into
 * Input and App, and last writes size and dpi to Screen, so that a resize among the events already
 * counts. SDL counts points from the upper left, while positions handed on are pixels from the
 * lower left; ToPixels and TellWritingPlace convert between the two. A hidden window runs the same
 * way, but with a fixed size and without swapping.
 */
#include "engine/Window.h"

#include <SDL.h>

#include <stdexcept>
#include <utility>

#include "engine/App.h"
#include "engine/Input.h"
#include "engine/InputField.h"
#include "engine/Pixels.h"
#include "engine/Screen.h"

namespace {

[[noreturn]] void Refuse() {
  throw std::runtime_error(std::string("The game can't draw on this device: ") + SDL_GetError());
}

// Phones and most desktops have the first one.
constexpr struct {
  int profile, major, minor;
} versions[] = {{SDL_GL_CONTEXT_PROFILE_ES, 3, 0}, {SDL_GL_CONTEXT_PROFILE_CORE, 3, 3}};

// Repeats are left out, or holding the key down would switch back and forth.
bool IsForFullScreen(const SDL_KeyboardEvent& key) {
  const bool isAltEnter = key.keysym.sym == SDLK_RETURN && (key.keysym.mod & KMOD_ALT);
  return !key.repeat && (isAltEnter || key.keysym.sym == SDLK_F11);
}

// Pointer 0 is the mouse, so fingers are moved up by one: finger 0 becomes pointer 1.
int PointerOf(const SDL_TouchFingerEvent& finger) { return 1 + static_cast<int>(finger.fingerId); }

}  // namespace

Window::Window(const Options& options)
    : hidden_(options.hidden), hiddenSize_(options.width, options.height) {
  if (hidden_) {
    // The driver is chosen when video is initialised, so this hint has to come before
    // SDL_InitSubSystem.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // an event would ask to close what isn't seen
  }
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger would count twice
  SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // whole sentences at once
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Refuse();
  // Where there is no screen, it is drawn for nobody; only who asked for that expects it.
  if (!SDL_GetHint(SDL_HINT_VIDEODRIVER) &&
      SDL_GetCurrentVideoDriver() == std::string("offscreen")) {
    throw std::runtime_error(
        "There is no screen to play on. Start the game on a desktop, or save a picture of it with "
        "--picture garden.png");
  }

  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);  // what is drawn into has its own
  const uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  // The attributes count for windows and contexts created after them, so each attempt sets them
  // first and makes a new window. The first version that yields a context wins.
  for (const auto& version : versions) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, version.profile);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, version.major);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, version.minor);
    window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED,
        SDL_WINDOWPOS_CENTERED, options.width, options.height, flags);
    context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
    if (context_) break;
    if (window_) SDL_DestroyWindow(window_);
  }
  if (!context_) Refuse();
  SDL_StopTextInput();  // desktops begin with it
  // A hidden window has no screen to wait for, so its swaps are not tied to one.
  SDL_GL_SetSwapInterval(hidden_ ? 0 : 1);
}

Window::~Window() {
  // In reverse order of creation: the context goes before its window, and both before the video
  // subsystem.
  SDL_GL_DeleteContext(context_);
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::SetIcon(Pixels icon) {
  // The surface borrows the bytes of `icon`, which live until this method returns, and a row is 4
  // bytes per pixel. SDL makes its own copy for the window, so the surface can go right after.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
      icon.bytes.data(), icon.width, icon.height, 32, 4 * icon.width, SDL_PIXELFORMAT_RGBA32);
  if (!surface) return;  // then the system shows its own
  SDL_SetWindowIcon(window_, surface);
  SDL_FreeSurface(surface);
}

void Window::TellFailure(const std::string& sentence) {
  // Without a parent window, so it also works when none could be opened.
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, nullptr, sentence.c_str(), nullptr);
}

Vec2 Window::PixelSize() const {
  if (hidden_) return hiddenSize_;
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  // At least 1 each way, because TellWritingPlace divides by it.
  return {std::max(width, 1), std::max(height, 1)};
}

Vec2 Window::ToPixels(Vec2 point) const {
  int width = 1, height = 1;
  SDL_GetWindowSize(window_, &width, &height);
  // In a window of 1280 by 720 points with 2560 by 1440 pixels, the point (320, 180) is a quarter
  // across and a quarter down, and becomes the pixel (640, 1080).
  return Vec2(point.x / width, 1 - point.y / height) * PixelSize();
}

// Where the keyboard of a phone must not lie, and the choices of an input method begin.
void Window::TellWritingPlace() const {
  int width = 1, height = 1;
  SDL_GetWindowSize(window_, &width, &height);
  // Points per pixel. With 0.5 of them and a window 720 points high, a field whose top is at pixel
  // 400 begins 720 - 200 = 520 points from above.
  const Vec2 points = Vec2(width, height) / PixelSize();
  const SDL_Rect place{static_cast<int>(writingPlace_.x * points.x),
      static_cast<int>(height - writingPlace_.Top() * points.y),
      static_cast<int>(writingPlace_.width * points.x),
      static_cast<int>(writingPlace_.height * points.y)};
  SDL_SetTextInputRect(&place);
}

// The screen keyboard and input methods come and go with the field that is written in.
void Window::ServeWriting() {
  const bool wanted = App::State<Input>().IsWriting();
  const Ref<InputField> field = InputField::Focused();
  // Text input was started here and has ended without this method stopping it. writes_ is cleared
  // before EndEdit, so the same ending is not handled twice.
  if (writes_ && field && !SDL_IsTextInputActive()) {
    writes_ = false;
    return field->EndEdit();  // the player has put the screen keyboard away
  }
  // What was composed for one field does not go on in the next.
  const bool isAnother = std::exchange(writtenIn_, field) != field;
  // From one field straight to another, input stops, the new place is told, and input starts
  // again, in that order. Without a field the last place is kept.
  if (writes_ && (isAnother || !wanted)) SDL_StopTextInput();
  const Rect place = field ? field->ScreenPlace() : writingPlace_;
  if (std::exchange(writingPlace_, place) != place) TellWritingPlace();
  if (wanted && (isAnother || !writes_)) SDL_StartTextInput();
  writes_ = wanted;
}

void Window::Show() {
  if (!hidden_) SDL_GL_SwapWindow(window_);
}

void Window::ToggleFullScreen() {
  const bool isFull = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP;
  // The desktop kind of full screen keeps the display's resolution and makes the window cover it.
  SDL_SetWindowFullscreen(window_, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::PassEvents(App& app) {
  ServeWriting();
  using Kind = InputEvent::Kind;
  Input& input = App::State<Input>();
  const auto pointer = [&input](Kind kind, int which, Vec2 position) {
    input.Push({.kind = kind, .pointer = which, .position = position});
  };
  const auto finger = [&](Kind kind, const SDL_TouchFingerEvent& event) {
    // SDL gives fingers as fractions of the window, from 0 to 1, so they need no ToPixels, only
    // the flip of y.
    pointer(kind, PointerOf(event), Vec2(event.x, 1 - event.y) * PixelSize());
  };

  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    switch (event.type) {
      case SDL_QUIT: app.Quit(); break;
      case SDL_APP_WILLENTERBACKGROUND: app.Pause(true); break;
      case SDL_APP_DIDENTERFOREGROUND: app.Pause(false); break;
      case SDL_WINDOWEVENT:
        // On desktops, minimizing pauses the game as going to the background does on phones.
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) app.Pause(true);
        if (event.window.event == SDL_WINDOWEVENT_RESTORED) app.Pause(false);
        break;

      case SDL_MOUSEMOTION:
        pointer(Kind::Move, 0, ToPixels({event.motion.x, event.motion.y}));
        break;
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT) break;
        pointer(event.type == SDL_MOUSEBUTTONDOWN ? Kind::Press : Kind::Release, 0,
            ToPixels({event.button.x, event.button.y}));
        break;
      case SDL_MOUSEWHEEL:
        input.Push({.kind = Kind::Scroll, .scroll = {event.wheel.preciseX, event.wheel.preciseY}});
        break;
      case SDL_FINGERDOWN: finger(Kind::Press, event.tfinger); break;
      case SDL_FINGERMOTION: finger(Kind::Move, event.tfinger); break;
      case SDL_FINGERUP: finger(Kind::Release, event.tfinger); break;

      case SDL_KEYDOWN:
        if (IsForFullScreen(event.key)) {
          ToggleFullScreen();
        } else {
          input.Push({.kind = Kind::KeyDown, .key = event.key.keysym.sym});
        }
        break;
      case SDL_KEYUP: input.Push({.kind = Kind::KeyUp, .key = event.key.keysym.sym}); break;
      case SDL_TEXTINPUT: input.Push({.kind = Kind::Text, .text = event.text.text}); break;
      case SDL_TEXTEDITING: input.Push({.kind = Kind::Composition, .text = event.edit.text}); break;
      case SDL_TEXTEDITING_EXT:
        input.Push({.kind = Kind::Composition, .text = event.editExt.text});
        // SDL leaves this longer text to whoever receives the event. It is freed only after Push
        // has had it.
        SDL_free(event.editExt.text);
        break;
    }
  }

  Screen& screen = App::State<Screen>();
  screen.size = PixelSize();
  const int display = SDL_GetWindowDisplayIndex(window_);
  // 0 stands for a density that the system doesn't know.
  if (SDL_GetDisplayDPI(display, &screen.dpi, nullptr, nullptr) != 0) screen.dpi = 0;
}
