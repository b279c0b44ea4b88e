#pragma once

#include "engine/Component.h"
#include "engine/Ease.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "story/dialogue/PhoneActions.h"

class Image;
class Picture;
class RawImage;
class Widget;

// Two places at once while people talk by phone. A slanted bar parts them, and can be moved from
// the right edge (0 %) to the left one (100 %).
class TelephoneFrame : public Component {
  COMPONENT(TelephoneFrame, Component)

 public:
  void Init(const Ref<Picture>& sprite);  // the place behind the bar, if it has a picture
  void Show();
  void Hide();
  void MoveFrame(float prc, float time, TweenEaseType ease);
  void ChangeBackground(DialogueEngine::Movement action,
      DialogueEngine::TelephoneBackground background, const Ref<Picture>& sprite);

 private:
  void LateUpdate() override;  // the screen may change its shape meanwhile

  Ref<RawImage> mask;  // what lies below it is seen through its texture
  Ref<Image> maskedBgImage, mainBgImage;
  Ref<Widget> barRT;
  float rightMaxUV = 0, leftMaxUV = 0;  // where the mask's part begins, at 0 and at 100 %
  float slope = 0;                      // how far its edge leans, in widths of the screen
  float place = 0;                      // of the bar, in %
  Tween move;
  Timer away;
};
