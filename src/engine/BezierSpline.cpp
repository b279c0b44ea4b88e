/*
 * Evaluates a chain of cubic curves in which the end of one is the start of the next. Find turns a
 * place on the whole line into a curve and a place on that, from which point and direction are
 * computed.
 */
#include "engine/BezierSpline.h"

#include <algorithm>
#include <stdexcept>

BezierSpline::BezierSpline(std::vector<Vec2> line) : points(std::move(line)) {
  if (points.size() < 4 || points.size() % 3 != 1) {
    throw std::runtime_error(
        "a curve needs three places for each bend: two to bend it, and its end");
  }
}

BezierSpline::Place BezierSpline::Find(float t) const {
  const float along = std::clamp(t, 0.0f, 1.0f) * static_cast<float>(CurveCount());
  // With two curves, t = 1 gives 2.0; the limit makes that the end of curve 1.
  const int curve = std::min(static_cast<int>(along), CurveCount() - 1);
  return {&points[3 * curve], along - static_cast<float>(curve)};
}

Vec2 BezierSpline::GetPoint(float t) const {
  const auto [p, u] = Find(t);
  const float v = 1 - u;
  return v * v * v * p[0] + 3 * v * v * u * p[1] + 3 * v * u * u * p[2] + u * u * u * p[3];
}

Vec2 BezierSpline::GetDirection(float t) const {
  const auto [p, u] = Find(t);
  const float v = 1 - u;
  const Vec2 speed = v * v * (p[1] - p[0]) + 2 * v * u * (p[2] - p[1]) + u * u * (p[3] - p[2]);
  // The speed is zero where a control point lies on its end, and a zero vector can't be
  // normalized.
  return speed == Vec2(0) ? p[3] - p[0] : glm::normalize(speed);
}
