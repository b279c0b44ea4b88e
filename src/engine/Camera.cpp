/*
 * Converts between world places and screen pixels, and makes the matrices for drawing.
 * WorldToScreen and ScreenToWorld both use ViewAt, the rectangle seen at a depth, so one undoes
 * the other when given the depth from DepthOf. Sizes come from the target texture, or from the
 * Screen without one.
 */
#include "engine/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/App.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"

DESCRIBE(Camera, orthographic, orthographicSize, fieldOfView, nearest, farthest, layers, order,
    clears, background)

Camera& Camera::Main() {
  if (SceneObject* object = FindTagged("MainCamera")) return object->Get<Camera>();
  throw std::logic_error("No object is tagged MainCamera");
}

Vec2 Camera::PixelSize() const {
  return target ? Vec2(target->Width(), target->Height()) : App::State<Screen>().size;
}

float Camera::Aspect() const { return PixelSize().x / PixelSize().y; }

Mat4 Camera::ViewMatrix() const {
  // A camera sees at its own size, whatever stretches the objects above it.
  const Mat4 turn = glm::mat4_cast(glm::conjugate(Owner().WorldRotation()));
  // The inverse of the camera's own placement: first the move back, then the turn back. The
  // conjugate of a unit quaternion is its inverse.
  return turn * glm::translate(Mat4(1), -Owner().WorldPosition());
}

Mat4 Camera::ProjectionMatrix(float aspect) const {
  if (!orthographic) {
    // Left-handed, so that z grows away from the camera; depth is mapped to -1 to 1.
    return glm::perspectiveLH_NO(glm::radians(fieldOfView), aspect, nearest, farthest);
  }
  const float up = orthographicSize, right = up * aspect;
  return glm::orthoLH_NO(-right, right, -up, up, nearest, farthest);
}

float Camera::DepthOf(Vec3 world) const { return (ViewMatrix() * Vec4(world, 1)).z; }

Rect Camera::ViewAt(float depth) const {
  // Half the height. At 60 degrees and depth 10 it is 10 * tan(30°), about 5.77; an orthographic
  // camera sees the same at each depth.
  const float up =
      orthographic ? orthographicSize : depth * std::tan(glm::radians(fieldOfView) / 2);
  const float right = up * Aspect();
  return {-right, -up, 2 * right, 2 * up};
}

Vec2 Camera::WorldToScreen(Vec3 world) const {
  const Vec3 seen = ViewMatrix() * Vec4(world, 1);
  const Rect view = ViewAt(seen.z);
  // The share of the view, times the pixels: in a view from -10 to 10, x = 5 is 0.75 of the width,
  // or pixel 960 of 1280.
  return (Vec2(seen) - Vec2(view.x, view.y)) / view.Size() * PixelSize();
}

Vec3 Camera::ScreenToWorld(Vec2 screen, float depth) const {
  const Rect view = ViewAt(depth);
  const Vec2 seen = Vec2(view.x, view.y) + screen / PixelSize() * view.Size();
  return Owner().WorldPosition() + Owner().WorldRotation() * Vec3(seen, depth);
}

Pixels Camera::Photograph(int width, int height) const {
  if (Renderer* renderer = App::State<Screen>().renderer) {
    return renderer->Photograph(*this, width, height);
  }
  return Pixels(width, height, background);
}
