/*
 * Shows a garden thing in one of its looks, or what stood there before it was placed.
 * currentElement is the shared state: -1 means not placed, otherwise it is an index into elements.
 * Init sets it from the saved garden, ChangeVisualization and Hide move it later, and the three
 * end with FitButton, which fits the pressable area to the result. Show does the fading, and
 * Uncover reveals a look through a growing window instead.
 */
#include "story/garden/RuntimeGardenElement.h"

#include <stdexcept>

#include "engine/CanvasGroup.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Widget.h"
#include "screens/ButtonExtension.h"
#include "story/garden/GardenItemPresser.h"

DESCRIBE_RECORD(DecorationElement, look, buttonIcon, group)
OPTIONAL(DecorationElement, buttonIcon)
DESCRIBE(RuntimeGardenElement, id, elements, before, after, button, glow, joy, cover)
OPTIONAL(RuntimeGardenElement, button)

void RuntimeGardenElement::Validate() const {
  for (const DecorationElement& element : elements) {
    // The group includes the look itself, so a size of 1 means there is nothing to choose and no
    // icon is needed.
    const bool isChosen = LooksOf(element.group).size() > 1;
    if (isChosen && !element.buttonIcon) {
      throw std::runtime_error("The player can't choose a look without a buttonIcon");
    }
  }
}

void RuntimeGardenElement::Init(int element) {
  const int count = static_cast<int>(elements.size());
  // With three looks, a saved 5 is logged and becomes 0. A thing without looks gets -1 and counts
  // as not placed.
  if (element >= count) {
    LogError(id + " has no look " + std::to_string(element));
    element = count > 0 ? 0 : -1;  // it stands there all the same
  }
  // Without this, a second Init with the same look would find it in currentElement, and
  // ChangeVisualization would return before showing what has just been switched off.
  currentElement = -1;
  for (const DecorationElement& other : elements) other.look->SetActive(false);
  const bool isPlaced = element >= 0;
  for (const auto& object : before) object->SetActive(!isPlaced);
  for (const auto& object : after) object->SetActive(isPlaced);
  if (isPlaced) ChangeVisualization(element, AppearanceType::instant, 0);
  // Needed for a thing that isn't placed: ChangeVisualization was not called, and the button has
  // to go.
  FitButton();
}

std::vector<int> RuntimeGardenElement::LooksOf(const std::string& group) const {
  std::vector<int> looks;
  for (int i = 0; i < static_cast<int>(elements.size()); ++i) {
    if (elements[i].group == group) looks.push_back(i);
  }
  return looks;
}

// ---- Looks

// What is on its way turns back where it is.
void RuntimeGardenElement::Show(const Ref<SceneObject>& object, bool on, float time) {
  // A fade still running would pull at the same alpha as the new one.
  DropTweens(*object);
  CanvasGroup* group = object->Find<CanvasGroup>();
  // An inactive object counts as 0 and an active one without a group as 1. If a fade-in is turned
  // round at 0.4, the fade-out starts from 0.4.
  const float shown = object->IsActiveSelf() ? (group ? group->alpha : 1) : 0;
  const float wanted = on ? 1 : 0;
  if (time == 0 || shown == wanted) {
    // Alpha goes back to 1 even when the object is hidden. The active flag alone carries the
    // hidden state, so a later plain SetActive(true) shows it in full.
    if (group) group->alpha = 1;
    return object->SetActive(on);
  }
  if (!group) group = &object->Add<CanvasGroup>();
  group->alpha = shown;
  object->SetActive(true);
  ChangeValue(*object, shown, wanted,
      Callback<float>(*group, [group](float alpha) { group->alpha = alpha; }), {.seconds = time},
      Action(*group, [object, group, on] {
        object->SetActive(on);
        group->alpha = 1;
      }));
}

void RuntimeGardenElement::ChangeVisualization(int element, AppearanceType appearance, float time) {
  if (appearance == AppearanceType::instant) time = 0;
  // The index is changed before the fades begin, so FitButton, Middle and Size already go by the
  // new look. It has to be a valid place in elements; the way back to -1 is Hide.
  const int former = std::exchange(currentElement, element);
  if (former == element) return;
  for (const auto& object : before) Show(object, false, time);
  for (const auto& object : after) Show(object, true, time);

  const Ref<SceneObject> look = elements[element].look;
  const bool isUncovered = appearance == AppearanceType::maskReplace;
  // With maskReplace the look is there at full strength at once and the window reveals it, while
  // the former look fades out over the given time.
  Show(look, true, isUncovered ? 0 : time);
  if (isUncovered) Uncover(*look, time);
  for (const DecorationElement& other : elements) {
    // Objects are compared, not indices, so two entries that share one object don't hide what was
    // just shown.
    if (other.look != look) Show(other.look, false, time);
  }
  FitButton();
}

// The new look appears from the ground upwards, in a window that grows and keeps its place.
void RuntimeGardenElement::Uncover(SceneObject& look, float time) {
  constexpr float room = 1.3f;            // for what stands out of its picture
  if (look.Parent() != &Owner()) return;  // it is in its window still, or has no place of its own
  const Rect rect = look.Get<Widget>().LocalRect();
  Widget& window = cover->Instantiate(&Owner()).Get<Widget>();
  SceneObject& inside = window.Owner().Child(0);
  // Read before the look moves into the window, while its index still tells its place among the
  // children of this thing. That keeps the drawing order.
  window.Owner().SetSiblingIndex(look.SiblingIndex());
  // Half of the extra room lies below the picture. For y = 0 and a height of 100 the ground is at
  // -15, and the window grows to 130, which reaches up to 115.
  const float ground = rect.y - rect.height * (room - 1) / 2;
  window.SetAnchoredPosition({0, ground});
  // The opposite shift cancels that of the window, so the look doesn't jump when it changes its
  // parent.
  inside.Get<Widget>().SetAnchoredPosition({0, -ground});
  look.SetParent(&inside);

  const Ref<SceneObject> uncovered = look, opened = window.Owner();
  const float width = rect.width * 2;
  ChangeValue(window, 0, rect.height * room,
      Callback<float>(window,
          [&window, width](float height) {
            window.SetSize({width, height});
          }),
      {.seconds = time, .ease = TweenEaseType::easeInOutQuad}, Do([this, uncovered, opened] {
        // The look must leave the window before that is destroyed, or it would go with it. It
        // takes the window's place among the siblings.
        uncovered->SetParent(&Owner());
        uncovered->SetSiblingIndex(opened->SiblingIndex());
        opened->Destroy();
      }));
}

void RuntimeGardenElement::Hide(AppearanceType appearance, float time) {
  if (appearance == AppearanceType::instant) time = 0;
  currentElement = -1;
  for (const DecorationElement& element : elements) Show(element.look, false, time);
  for (const auto& object : before) Show(object, true, time);
  for (const auto& object : after) Show(object, false, time);
  FitButton();
}

// ---- Fingers

void RuntimeGardenElement::EnableButton(bool enabled) {
  isButtonOn = enabled;
  if (!enabled) GlowDecoration(false, false);
  FitButton();
}

void RuntimeGardenElement::SetOnClickAction(Action callback) {
  // Noted before FitButton, which reads it, and before the callback is moved away below.
  isAwaited = bool(callback);
  FitButton();
  if (!button) return;
  // A new callback replaces the former one instead of being added to it.
  button->ClearListeners();
  if (callback) ButtonExtension::AddClickListener(button, std::move(callback));
}

void RuntimeGardenElement::FitButton() {
  if (!button) return;
  const bool isPlaced = currentElement >= 0;
  const bool isDecoration = isPlaced && elements[currentElement].group == "decoration";
  // There are two separate reasons to be pressable. A placed thing with one look, or with its
  // button off, still takes presses while a dialogue waits for it.
  const bool canChange = isButtonOn && isDecoration && LooksOf("decoration").size() > 1;
  button->Owner().SetActive(isPlaced && (canChange || isAwaited));
  if (!isPlaced) return;
  const Widget& look = elements[currentElement].look->Get<Widget>();
  Widget& hit = button->Get<Widget>();
  // The pressable area takes over pivot and size of the present look, since looks may differ in
  // both.
  hit.SetPivot(look.Pivot());
  hit.SetSize(look.Size());
  hit.SetAnchoredPosition({0, 0});
}

// ---- To be noticed

Vec2 RuntimeGardenElement::Size() const {
  // A thing not yet placed is measured by its first look, so that a glow has a size and a place
  // even then.
  const int element = std::max(currentElement, 0);
  return elements.empty() ? Vec2(0) : elements[element].look->Get<Widget>().Size();
}

Vec3 RuntimeGardenElement::Middle() const {
  const int element = std::max(currentElement, 0);
  return elements.empty() ? Owner().WorldPosition()
                          : elements[element].look->Get<Widget>().WorldCenter();
}

void RuntimeGardenElement::GlowDecoration(bool on, bool isDecoration) {
  constexpr float secondsOfTwoPulses = 2.2f;
  // The former glow goes first, so repeated calls don't pile up.
  if (shine) shine->Destroy();
  if (!on) return;
  shine = glow->Instantiate(&Owner());
  shine->SetWorldPosition(Middle());
  shine->Child(0).Get<Widget>().SetSize(Size() * 1.3f);
  // A decoration's glow ends by itself after 2.2 seconds. Others stay until the next call, or
  // until EnableButton(false).
  if (isDecoration) shine->DestroyAfter(secondsOfTwoPulses);
}

void RuntimeGardenElement::Celebrate() const {
  constexpr float seconds = 3;
  SceneObject& petals = joy->Instantiate(&Owner());
  petals.SetWorldPosition(Middle());
  petals.DestroyAfter(seconds);
}
