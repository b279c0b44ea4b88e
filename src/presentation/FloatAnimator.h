#pragma once

#include "engine/Component.h"
#include "engine/Easing.h"

// Leads one number from a start to an end and hands it to a setter each frame: the amount of a
// blur, an alpha, the letters of a text that are shown. It ends with exactly the end; onFinish
// comes in the frame after that, and the animator's object goes.
class FloatAnimator : public Component {
  COMPONENT(FloatAnimator, Component)

 public:
  static SceneObject& CreateNewAnimation(Callback<float> setter, float start, float end,
      float speed, Action onFinish = {}, bool useUnscaledTime = false,
      EaseType easeType = EaseType::InOutQuad);
  void Init(Callback<float> setter, float start, float end, float speed, Action onFinish = {},
      bool useUnscaledTime = false, EaseType easeType = EaseType::InOutQuad);

 private:
  void Update() override;
  float GetDeltaTime() const;

  bool ended = true;  // nothing to do before Init
  float progress = 0;
  Callback<float> setter;
  Action onFinish;
  float start = 0, end = 1;
  float speed = 1;  // seconds from start to end
  bool useUnscaledTime = false;
  EaseType easeType = EaseType::InOutQuad;
};
