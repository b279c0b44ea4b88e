/*
 * Instantiates the icon from its template, scales and places it, and from then on moves it only
 * through its anchors, which hold its place as parts of the screen. The pointer events record
 * which finger holds it and when it came and went. Update turns that into a target: the finger
 * while it is held, the last finger place for a second after that, and then home. OnStart takes
 * home from the anchors, so Create has to place the icon before it starts. A short press runs
 * ClickCO, which calls back after a delay.
 */
#include "services/CrosspromoIconDragger.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Screen.h"
#include "engine/Text.h"

DESCRIBE(CrosspromoIconDragger)

namespace {

constexpr const char* templateName = "Crosspromo/Prefab";
// On a screen of 1920 by 1080 this gives a square of 0.17 * 1920 = 326.4 pixels.
constexpr float ICON_PERCENT_SIZE = 0.17f;  // of the screen's longer side

constexpr double MOVE_AFTER_DURATION = 0.25;  // seconds: who holds it longer drags it
constexpr double RETURN_AFTER_DURATION = 1;
constexpr double CLICK_CALLBACK_DELAY = 0.5;
constexpr double MOVE_UPDATE_INTERVALS = 0.01;
// After ten steps 0.85^10, about a fifth, of the first distance is left.
constexpr float SMOOTH_MOVE_FACTOR = 0.15f;  // of the way that is left, each time
constexpr float SMOOTH_RETURN_FACTOR = 0.2f;

constexpr int maxFitTries = 100;
constexpr float alignToFitPercentStep = 0.01f;

Vec2 ScreenSize() { return App::State<Screen>().size; }

// Its lower left and upper right corner, in pixels.
std::pair<Vec2, Vec2> ScreenCorners(const Widget& widget) {
  const Canvas& canvas = *widget.FindAbove<Canvas>();
  const Rect rect = widget.LocalRect();
  const auto toScreen = [&](Vec2 corner) {
    return canvas.ToScreen(widget.Owner().ToWorld(Vec3(corner, 0)));
  };
  return {toScreen({rect.x, rect.y}), toScreen({rect.x + rect.width, rect.y + rect.height})};
}

// Both anchors meet in one point and the offset is zero, so the anchors alone hold the place and
// Anchor() can read it back as their centre.
void AnchorAt(Widget& widget, Vec2 place) {
  widget.SetAnchors({place, place});
  widget.SetAnchoredPosition(Vec2(0));
}

// Each try mends one edge by a hundredth of the screen and then measures again, the left edge
// first. The limit on tries ends the loop for a widget wider than the screen, which would be
// pushed to and fro.
void FitOnScreen(Widget& widget, Vec2 place) {
  for (int i = 0; i < maxFitTries; ++i) {
    AnchorAt(widget, place);
    const auto [low, high] = ScreenCorners(widget);
    if (low.x < 0) {
      place.x += alignToFitPercentStep;
    } else if (low.y < 0) {
      place.y += alignToFitPercentStep;
    } else if (high.x >= ScreenSize().x) {
      place.x -= alignToFitPercentStep;
    } else if (high.y >= ScreenSize().y) {
      place.y -= alignToFitPercentStep;
    } else {
      return;
    }
  }
}

// Those right below come before all that lie deeper.
SceneObject* FindDescendant(const SceneObject& object, std::string_view name) {
  for (const auto& child : object.Children()) {
    if (child->name == name) return child.get();
  }
  for (const auto& child : object.Children()) {
    if (SceneObject* found = FindDescendant(*child, name)) return found;
  }
  return nullptr;
}

}  // namespace

SceneObject* CrosspromoIconDragger::Create(Canvas& canvas, Vec2 percentPosOnScreen,
    const std::string& headerText, Picture& picture, const Action& onClick) {
  Content& content = App::State<Content>();
  if (!content.Has<Template>(templateName)) {
    LogWarning("Couldn't find crosspromo icon prefab!");
    return nullptr;
  }
  SceneObject& icon = content.Get<Template>(templateName).Instantiate(&canvas.Owner());
  icon.Get<CrosspromoIconDragger>().onClick = onClick;
  if (const Ref header = icon.FindBelow<Text>()) header->SetText(headerText);

  Widget& widget = icon.Get<Widget>();
  // From pixels to canvas units: 326.4 pixels at 2 pixels per unit are 163.2 units, so a template
  // 100 units wide is scaled by 1.632. Width and height have their own factors, which makes any
  // template square.
  const float side =
      ICON_PERCENT_SIZE * std::max(ScreenSize().x, ScreenSize().y) / canvas.PixelsPerUnit();
  icon.scale = Vec3(side / widget.Size().x, side / widget.Size().y, 1);
  // Comes after the scale, because the corners that it measures depend on it.
  FitOnScreen(widget, percentPosOnScreen);

  if (SceneObject* place = FindDescendant(icon, "Icon")) {
    place->FindBelow<Image>()->SetPicture(picture);
  } else {
    LogWarning("Couldn't find 'Icon' go inside crosspromo prefab!");
  }
  return &icon;
}

// The centre, in the unit that Create takes: pixel (480, 270) of 1920 by 1080 gives (0.25, 0.25).
Vec2 CrosspromoIconDragger::GetPercentPosOnScreen(const Widget& widget) {
  return widget.FindAbove<Canvas>()->ToScreen(widget.WorldCenter()) / ScreenSize();
}

void CrosspromoIconDragger::Validate() const { Get<Animator>().NeedsTriggers({"hold", "open"}); }
void CrosspromoIconDragger::OnStart() { basePercentPos = destPercentPos = Anchor(); }

Vec2 CrosspromoIconDragger::Anchor() const { return Get<Widget>().GetAnchors().Center(); }

Vec2 CrosspromoIconDragger::FingerPlace() const {
  for (const Touch& touch : App::State<Input>().Touches()) {
    if (touch.finger == fingerId) return touch.position / ScreenSize();
  }
  // Without a touch of that finger the icon stays where it is.
  return Anchor();
}

void CrosspromoIconDragger::OnPointerDown(const Pointer& pointer) {
  const Vec3 place = FindAbove<Canvas>()->ToWorld(pointer.position);
  // The first finger keeps the icon until it is lifted; others are ignored. Only a press on the
  // template's first child counts.
  if (fingerId != -1 || !Owner().Child(0).Get<Widget>().Contains(place)) return;
  fingerId = pointer.finger;
  downTime = lastUpdateTime = App::Current().realNow;
  // If the finger is gone before the next Update, the icon then aims at where it is now, not at
  // where an earlier drag ended.
  destPercentPos = Anchor();
  Get<Animator>().Set("hold", true);
}

void CrosspromoIconDragger::OnPointerUp(const Pointer& pointer) {
  if (fingerId == -1 || pointer.finger != fingerId) return;
  fingerId = -1;
  upTime = App::Current().realNow;
  Get<Animator>().Set("hold", false);
  // Time alone tells a tap from a drag, not distance: let go after 0.2 seconds it is a tap, after
  // 0.3 it is not.
  if (upTime < downTime + MOVE_AFTER_DURATION) ClickCO();
}

Routine CrosspromoIconDragger::ClickCO() {
  Get<Animator>().Trigger("open");
  co_await RealSeconds(CLICK_CALLBACK_DELAY);
  onClick();
}

void CrosspromoIconDragger::Update() {
  Owner().SetAsLastSibling();  // above what has opened since
  const double now = App::Current().realNow;
  if (fingerId != -1) destPercentPos = FingerPlace();
  // One step at most for each call, however long the frame was, so the icon moves more slowly at
  // low frame rates.
  if (now < lastUpdateTime + MOVE_UPDATE_INTERVALS) return;
  lastUpdateTime = now;
  // upTime starts at -100, so an icon that was never held counts as let go long ago and heads for
  // its home.
  if (fingerId != -1 || now < upTime + RETURN_AFTER_DURATION) {
    MoveTowards(destPercentPos, SMOOTH_MOVE_FACTOR);
  } else {
    MoveTowards(basePercentPos, SMOOTH_RETURN_FACTOR);
  }
}

void CrosspromoIconDragger::MoveTowards(Vec2 place, float part) {
  const Vec2 anchor = Anchor();
  // From 0.2 towards 0.6 with a part of 0.15 the anchor goes to 0.26.
  if (anchor != place) AnchorAt(Get<Widget>(), glm::mix(anchor, place, part));
}
