#pragma once

#include <vector>

#include "engine/Content.h"

class Animator;

// Places and objects that components publish for others who don't know them: the pile writes where
// it lies, and cards fly there. Both refer to the same asset.
class Vector3Variable : public Asset {
  COMPONENT(Vector3Variable, Asset)

 public:
  Vec3 value{0};
};

class Vector3ArrayVariable : public Asset {
  COMPONENT(Vector3ArrayVariable, Asset)

 public:
  std::vector<Vec3> value;
};

class TransformVariable : public Asset {
  COMPONENT(TransformVariable, Asset)

 public:
  Ref<SceneObject> value;
};

class AnimatorVariable : public Asset {
  COMPONENT(AnimatorVariable, Asset)

 public:
  Ref<Animator> value;
};
