/*
 * Folds a page anew in each late update from one input, the front's place relative to the corner.
 */
#include "presentation/CurlEf.h"

#include <cmath>
#include <stdexcept>

DESCRIBE(CurlEf, _Front, _Mask, _GradOutter, _Pos)

void CurlEf::Validate() const {
  if (!_Front || !_Mask || !_GradOutter) throw std::runtime_error("A part of the page is missing");
}

void CurlEf::Rest() {
  Owner().SetWorldPosition(_Pos);
  Owner().SetWorldAngles(Vec3(0));
}

void CurlEf::LateUpdate() {
  Rest();
  const float lifted = glm::degrees(std::atan2(_Front->position.y, _Front->position.x));
  if (lifted <= 0 || lifted >= 90) return;

  // With the front at (1, 1) lifted is 45 and fold -45: the front turns to -90 degrees, the mask
  // to -45, the shade to 45.
  const float fold = lifted - 90;
  _Front->SetWorldAngles({0, 0, 2 * fold});
  _Mask->SetWorldPosition((Owner().WorldPosition() + _Front->WorldPosition()) / 2.0f);
  _Mask->SetWorldAngles({0, 0, fold});
  _GradOutter->SetWorldPosition(_Mask->WorldPosition());
  _GradOutter->SetWorldAngles({0, 0, fold + 90});
}
