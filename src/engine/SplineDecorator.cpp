/*
 * Spreads copies of its items evenly over the curve's parameter, and may turn each one along it.
 */
#include "engine/SplineDecorator.h"

#include <cmath>

#include "engine/BezierSpline.h"
#include "engine/Content.h"
#include "engine/SceneObject.h"

DESCRIBE(SplineDecorator, spline, frequency, lookForward, items)

void SplineDecorator::Validate() const { BezierSpline{spline}; }

void SplineDecorator::OnStart() {
  const BezierSpline curve(spline);
  const int count = frequency * static_cast<int>(items.size());
  // Six copies on an open curve lie at 0, 0.2 and so on to 1; a loop divides by 6, as 1 would be 0
  // again. A single copy must not divide by 0.
  const int steps = count == 1 || curve.IsLoop() ? count : count - 1;
  for (int i = 0; i < count; ++i) {
    const float along = static_cast<float>(i) / static_cast<float>(steps);
    SceneObject& copy = items[i % items.size()]->Instantiate(&Owner());
    copy.position = Vec3(curve.GetPoint(along), 0);
    if (!lookForward) continue;
    const Vec2 ahead = curve.GetDirection(along);
    copy.SetAngles({0, 0, glm::degrees(std::atan2(-ahead.x, ahead.y))});
  }
}
