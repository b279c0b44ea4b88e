#pragma once

#include <string>

#include "engine/Math.h"
#include "engine/Ref.h"

class App;
class InputField;
struct Pixels;
struct SDL_Window;

// Where the game is seen, or the same without anybody looking: hidden, it has a picture and no
// screen.
class Window {
 public:
  struct Options {
    std::string title;
    int width = 1280, height = 720;  // phones take the whole screen
    bool hidden = false;
  };
  explicit Window(const Options& options);  // throws a sentence when the device can't draw
  ~Window();
  Window(const Window&) = delete;

  static void TellFailure(const std::string& sentence);  // to a player, when there is no game

  // Hands on what has happened: input, a new size, leaving and coming back, closing. F11 and
  // Alt+Enter fill the screen with it, and back.
  void PassEvents(App& app);
  void SetIcon(Pixels icon);
  void Show();  // what has been drawn; waits for the screen where there is one

  Vec2 PixelSize() const;
  bool IsHidden() const { return hidden_; }

 private:
  Vec2 ToPixels(Vec2 point) const;  // from the window's points, which count from the upper left
  void ToggleFullScreen();
  void ServeWriting();
  void TellWritingPlace() const;

  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
  bool writes_ = false;  // screen keyboard and input methods are at work
  Ref<InputField> writtenIn_;
  Rect writingPlace_;  // of the field, in pixels
  const bool hidden_;
  const Vec2 hiddenSize_;
};
