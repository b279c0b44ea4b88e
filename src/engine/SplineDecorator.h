#pragma once

#include <vector>

#include "engine/Component.h"

class Template;

// Lays copies of its items along a curve when it starts: one after the other, and all of them as
// often as `frequency` says. The first lies at its beginning and the last at its end, unless that
// is the same place. These are six flowers of two kinds:
//
//   { "SplineDecorator": { "items": ["garden/plants/Daisy", "garden/plants/Violet"],
//       "frequency": 3, "spline": [[-300, 0], [-100, 90], [100, 90], [300, 0]] } }
class SplineDecorator : public Component {
  COMPONENT(SplineDecorator, Component)

 private:
  void OnStart() override;
  void Validate() const override;

  std::vector<Vec2> spline;  // the points of a BezierSpline, seen from here
  int frequency = 0;
  bool lookForward = false;  // their tops point along it
  std::vector<Ref<Template>> items;
};
