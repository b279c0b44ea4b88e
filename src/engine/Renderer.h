#pragma once

#include <memory>
#include <string>

#include "engine/Pixels.h"

class App;
class Camera;
class Material;
class Texture;
class Window;

// Draws an App with all its cameras. It is attached from outside and outlives restarts:
//
//   Window window({.title = "Garden"});
//   Renderer renderer(window);
//   renderer.Attach(app);  // from now on each frame of the App is drawn
class Renderer {
 public:
  explicit Renderer(Window& window);
  ~Renderer();

  void Attach(App& app);
  Pixels Picture();  // the last frame; ask before the window shows it

  std::string GpuName() const;  // as its maker calls the graphics card
  int GpuVersion() const;       // 32: it understands OpenGL ES 3.2

  // For Camera::Photograph and for passes.
  Pixels Photograph(const Camera& camera, int width, int height);
  void DrawThrough(const Material& material, const std::shared_ptr<Texture>& from,
      const std::shared_ptr<Texture>& to);

  struct Figures {
    int drawCalls = 0, triangles = 0;
    // The processor's time: to find what there is to be seen, to draw it, and for passes.
    double searchSeconds = 0, drawSeconds = 0, passSeconds = 0;
  };
  Figures figures;  // of the last frame

 private:
  struct Drawing;  // what a frame is made of

  void Draw(App& app);

  Window& window_;
  std::unique_ptr<Drawing> drawing_;
};

// A line in the world, over everything that the main camera sees: for the eyes of developers.
void DrawDebugLine(Vec3 from, Vec3 to, Color color = {}, float seconds = 0);
