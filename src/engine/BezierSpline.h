#pragma once

#include <vector>

#include "engine/Math.h"

// A line of cubic Bezier curves, one after the other, from 0 at its start to 1 at its end.
class BezierSpline {
 public:
  // The start, and for each curve two control points and its end. Throws when there are others.
  explicit BezierSpline(std::vector<Vec2> points);

  int CurveCount() const { return static_cast<int>(points.size() - 1) / 3; }
  bool IsLoop() const { return points.front() == points.back(); }
  Vec2 GetPoint(float t) const;
  Vec2 GetDirection(float t) const;  // in which it goes on there

 private:
  struct Place {
    const Vec2* curve;  // its four points
    float at;           // 0 to 1 on it
  };
  Place Find(float t) const;

  std::vector<Vec2> points;
};
