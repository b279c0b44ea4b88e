#pragma once

#include "engine/Component.h"

// A page that is lifted at its lower left corner. Who moves the front, the corner's other side,
// turns the page: the fold and its shade follow, half way between the corner and where it lay.
class CurlEf : public Component {
  COMPONENT(CurlEf, Component)

 private:
  void LateUpdate() override;
  void Validate() const override;
  void Rest();

  Ref<SceneObject> _Front;       // the page's other side; its place is seen from the corner
  Ref<SceneObject> _Mask;        // hides what has been lifted
  Ref<SceneObject> _GradOutter;  // the shade along the fold
  Vec3 _Pos{-2.4f, -4.7f, 0};    // where the corner lies, in the world
};
