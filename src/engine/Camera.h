#pragma once

#include <memory>
#include <vector>

#include "engine/Component.h"
#include "engine/Texture.h"

// Looks along its object's z axis. Screen points are pixels from the lower left corner; their depth
// is the distance in front of the camera.
class Camera : public Component {
  COMPONENT(Camera, Component)

 public:
  // The camera tagged "MainCamera"; it shows the board.
  static Camera& Main();

  Vec2 WorldToScreen(Vec3 world) const;
  float DepthOf(Vec3 world) const;
  Vec3 ScreenToWorld(Vec2 screen, float depth) const;
  Rect ViewAt(float depth) const;  // what it sees there, about its middle, in world units
  Vec2 PixelSize() const;          // of what it draws into
  float Aspect() const;            // its width to its height

  // What it sees now, also when it is switched off. Without a window: its background alone.
  Pixels Photograph(int width, int height) const;

  Mat4 ViewMatrix() const;
  Mat4 ProjectionMatrix(float aspect) const;

  bool orthographic = true;
  float orthographicSize = 5;  // half the height that it sees, in world units
  float fieldOfView = 60;      // in degrees, from bottom to top, when it is not orthographic
  float nearest = 0.1f, farthest = 1000;

  std::vector<Layer> layers{Layer::Default};  // it sees objects of these alone
  int order = 0;                              // later ones draw over earlier ones
  bool clears = false;                        // before it draws; the first one always does
  Color background{0, 0, 0, 1};

  std::shared_ptr<Texture> target;  // null: the screen
};
