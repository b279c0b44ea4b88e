/*
 * Draws the split view of a phone call, with a slanted bar between two pictures. MoveFrame just
 * animates place, and LateUpdate derives the mask and the bar from it, so both stay together even
 * when the screen changes. Show and Hide drive the animator and share the away timer, which
 * switches the frame off after hiding.
 */
#include "story/dialogue/TelephoneFrame.h"

#include <cmath>

#include "engine/Animator.h"
#include "engine/CanvasGroup.h"
#include "engine/Image.h"
#include "engine/RawImage.h"
#include "engine/Widget.h"
#include "framework/Manager.h"
#include "sound/AudioManager.h"

DESCRIBE(TelephoneFrame, mask, maskedBgImage, mainBgImage, barRT, rightMaxUV, leftMaxUV, slope)

static void ShowPicture(Image& image, const Ref<Picture>& sprite) {
  if (sprite) image.SetPicture(sprite);
  // Without a picture the image is switched off, though it keeps the old picture inside.
  image.Owner().SetActive(bool(sprite));
}

void TelephoneFrame::Init(const Ref<Picture>& sprite) { ShowPicture(*maskedBgImage, sprite); }

void TelephoneFrame::Show() {
  // The timer of an earlier Hide would otherwise switch off the frame that has just come back.
  away.Cancel();
  Owner().SetActive(true);
  Get<Animator>().Trigger("Show");
}

void TelephoneFrame::Hide() {
  constexpr double secondsToHide = 1.25;
  if (!Owner().IsActive()) return;
  Get<Animator>().Trigger("Hide");
  // The delay leaves the hiding animation time to play before the object goes off.
  away = After(secondsToHide, Do([this] { Owner().SetActive(false); }));
}

void TelephoneFrame::MoveFrame(float prc, float time, TweenEaseType ease) {
  move.Cancel();
  // Starts from the present place, so a move that interrupts another goes on without a jump.
  move = ChangeValue(
      *this, place, prc, Do([this](float now) { place = now; }), {.seconds = time, .ease = ease});
  Manager::Get<AudioManager>()->PlaySound("general_story_transition");
}

// The bar lies on the edge in the middle of the mask, which is stretched over the screen.
void TelephoneFrame::LateUpdate() {
  // With rightMaxUV 0.2, leftMaxUV 0.6 and place 25, the part begins at 0.2 + 0.4 * 0.25 = 0.3.
  mask->part.x = rightMaxUV + (leftMaxUV - rightMaxUV) * place / 100;
  const Vec2 screen = Get<Widget>().Size();
  // Turns the middle of the texture, 0.5, into a distance from the middle of the screen. If the
  // part begins at 0.3 and is 0.5 wide, its centre is 0.55; on a screen 1000 wide that gives 1000
  // * -0.05 / 0.5 = -100. The width of the part must not be 0.
  barRT->Owner().position.x = screen.x * (0.5f - mask->part.Center().x) / mask->part.width;
  // The lean is a share of the width, so the angle depends on the screen's shape: slope 0.1 on a
  // square screen gives about -5.7 degrees.
  barRT->Owner().SetAngles({0, 0, -glm::degrees(std::atan2(slope * screen.x, screen.y))});
}

void TelephoneFrame::ChangeBackground(DialogueEngine::Movement action,
    DialogueEngine::TelephoneBackground background, const Ref<Picture>& sprite) {
  const bool isMasked = background == DialogueEngine::TelephoneBackground::masked;
  const bool isShown = action == DialogueEngine::Movement::Show;
  // Hide passes no picture, which makes ShowPicture switch the image off.
  ShowPicture(isMasked ? *maskedBgImage : *mainBgImage, isShown ? sprite : nullptr);
}
