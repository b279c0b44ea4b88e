#pragma once

#include <string>

#include "engine/Math.h"

class App;
struct SDL_Window;

// Where the game is seen, or the same without anybody looking: then it has a picture and no window.
class Window {
 public:
  struct Options {
    std::string title;
    int width = 1280, height = 720;  // points on a desktop; phones take the whole screen
    bool hidden = false;
  };
  explicit Window(const Options& options);  // throws a sentence when the device can't draw
  ~Window();
  Window(const Window&) = delete;

  // Hands what has happened to the App: input, size, leaving and coming back, closing.
  void PassEvents(App& app);
  void Show();  // what has been drawn; waits for the screen where there is one

  Vec2 PixelSize() const;
  bool IsHidden() const { return hidden_; }

 private:
  Vec2 ToPixels(float x, float y) const;  // from the window's points, which count y downwards

  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
  bool hidden_ = false;
  int width_, height_;  // of a hidden one
};
