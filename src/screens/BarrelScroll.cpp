/*
 * Shows a long list with a few reused objects by moving them and telling them which entry they now
 * show. Init and Refresh measure an entry, make enough slots and set the length of the content;
 * after that Follow, run on updates and scroll events, turns the offset into an entry and lets
 * UpdateSlots hand out the places. The subclass supplies the geometry along its axis, partly from
 * the sizes that MakeSlots has stored. A shared counter stops Follow while a subtle scroll runs.
 */
#include "screens/BarrelScroll.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/Content.h"
#include "engine/Hold.h"
#include "engine/ScrollView.h"
#include "engine/Widget.h"

DESCRIBE(BarrelScroll, elementTemplate, enableScrolling, inverseStartPosition, subtleScrollTime,
    spacing, paddingStart, setBackToBeginingAferRefresh, draggingEpsilon)
DESCRIBE(BarrelScrollVertical)

// While one list shows that it moves, all of them leave their entries alone.
struct SubtleScrolls {
  HoldCounter running;
};

void BarrelScroll::Validate() const {
  if (!elementTemplate) throw std::runtime_error("needs the template of its entries");
  Get<ScrollView>();
}

// ---- The entries

void BarrelScroll::Init(int dataCount) {
  if (dataCount <= 0) return;
  Uninitialize();
  scrollRect = Get<ScrollView>();
  screensContainer = scrollRect->content;
  scrollRect->horizontal = IsHorizontal();
  scrollRect->vertical = !IsHorizontal();
  scrollRect->SetListener(Do([this](Vec2) { Follow(); }));
  scrollRect->SetEnabled(enableScrolling);

  screenCount = dataCount;
  initialized = true;
  MakeSlots();
  SetScrollRectTop();
  UpdateSlots(static_cast<int>(CurrentScreen()));
}

void BarrelScroll::Refresh(int dataCount) {
  if (!initialized || dataCount <= 0) return;
  screenCount = dataCount;
  MakeSlots();
  if (setBackToBeginingAferRefresh) {
    SetScrollRectTop();
  } else {
    SetContainerOffset(GetContainerOffset());  // the list may end earlier now
  }
  UpdateSlots(static_cast<int>(CurrentScreen()));
}

void BarrelScroll::Uninitialize() {
  if (!std::exchange(initialized, false)) return;
  currentScreen = 0;
  for (const Slot& slot : std::exchange(slots, {})) slot.object->Destroy();
}

void BarrelScroll::MakeSlots() {
  const auto addSlot = [this] {
    SceneObject& object = elementTemplate->Instantiate(&screensContainer->Owner());
    slots.push_back({object, object.FindBelow<IBarrelChanged>(true)});
  };
  if (slots.empty()) addSlot();  // it shows how long an entry is
  // The order matters: the entry and the window are measured before the content gets its length,
  // which is computed from screenSize, and containerSize is read back last.
  screenSize = GetScreenSize();
  windowSize = GetScrollViewSize();
  screensContainer->SetSize(GetScreensContainerSizeVector());
  containerSize = GetContainerSize();

  // One slot more than fits covers the entry that is partly scrolled out. A window of 500 with
  // entries of 90 and spacing 10 gives 490 / 100 = 4.9, rounded up to 5, so 6 slots.
  const float seen = (windowSize - spacing + paddingStart) / (screenSize + spacing);
  const int needed = std::max(1, static_cast<int>(std::ceil(seen)) + 1);
  while (std::ssize(slots) < std::min(screenCount, needed)) addSlot();
}

const Widget& BarrelScroll::FirstSlot() const { return slots.at(0).object->Get<Widget>(); }

void BarrelScroll::UpdateSlots(int entry) {
  const int shown = std::min<int>(std::ssize(slots), screenCount);
  // Near the end the slots stay on the last entries: with 20 entries and 6 slots, entry 18 still
  // gives 14 as the first.
  const int first = std::clamp(entry, 0, screenCount - shown);

  // Who stays in the window keeps its entry. Later entries lie over earlier ones.
  const int last = static_cast<int>(slots.size());
  // Going from 3 to 4 with 6 slots gives 1, so the first slot moves to the end and shows entry 9.
  // Going back gives -1, which becomes 5 and brings the last slot to the front.
  const int leaving = ((first - std::exchange(firstShown, first)) % last + last) % last;
  std::ranges::rotate(slots, slots.begin() + leaving);
  for (int i = 0; leaving > 0 && i < last; ++i) slots[i].object->SetAsLastSibling();

  currentScreen = entry;
  for (int i = 0; i < last; ++i) {
    slots[i].object->SetActive(i < shown);
    if (i >= shown) continue;
    slots[i].object->Get<Widget>().SetOffsets(
        GetScreenOffsetMin(first + i), GetScreenOffsetMax(first + i));
    if (slots[i].listener) slots[i].listener->OnPositionChanged(first + i);
  }
}

// ---- It moves

float BarrelScroll::CurrentScreen() const {
  constexpr float nearlyThere = 0.01f;
  if (containerSize < 2) return 0;  // it is not laid out yet
  const float offset = std::clamp(GetContainerOffset(), 1.0f, containerSize - 1.0f);
  // 299.5 of 1000 units with 10 entries is 2.995; the small addition makes it 3.005, so that
  // cutting off the fraction gives entry 3 and not 2.
  return offset / static_cast<float>(containerSize) * static_cast<float>(screenCount) + nearlyThere;
}

void BarrelScroll::Follow() {
  if (!initialized || IsDraggedAtTheEdge() || !App::State<SubtleScrolls>().running.IsFree()) return;
  if (GetScreenSize() != screenSize || GetScrollViewSize() != windowSize) {
    return Refresh(screenCount);
  }
  const int entry = static_cast<int>(CurrentScreen());
  if (entry != currentScreen) UpdateSlots(entry);
}

void BarrelScroll::SetCurrentScreen(float screen) {
  SetContainerOffset((screenSize + spacing) * screen);
  Follow();
}

void BarrelScroll::SetMiddleScreen(float screen) {
  // With 100 units an entry, spacing included, entry 3 has its middle at 350; in a window of 500
  // the offset becomes 100. UpdateSlots is called directly, since Follow does nothing during a
  // subtle scroll.
  SetContainerOffset((screen + 0.5f) * (GetScreenSize() + spacing) - GetScrollViewSize() * 0.5f);
  UpdateSlots(static_cast<int>(CurrentScreen()));
}

void BarrelScroll::SubtleScroll() {
  const float offset = GetContainerOffset();
  const bool isAtEnd = offset < 1 || offset > static_cast<float>(containerSize) - windowSize - 1;
  if (initialized && !enableScrolling && !isAtEnd) SubtleScrollCO();
}

Routine BarrelScroll::SubtleScrollCO() {
  const Hold running = App::State<SubtleScrolls>().running.Take();
  const float middle = GetContainerOffset() + GetScrollViewSize() * 0.5f;
  // This reverses SetMiddleScreen: offset 300 in a window of 500 has its middle at 550, which is
  // screen 5 at 100 units an entry, so the target is 4.
  const float source = middle / (screenSize + spacing) - 0.5f, target = source - 1;
  for (float elapsed = 0; elapsed < subtleScrollTime; elapsed += App::Current().frameTime) {
    SetMiddleScreen(glm::mix(source, target, glm::smoothstep(0.0f, subtleScrollTime, elapsed)));
    co_await NextFrame();
  }
  // The loop ends before its time is full, so the exact target is set here.
  SetMiddleScreen(target);
}

// ---- From top to bottom

bool BarrelScrollVertical::IsDraggedAtTheEdge() const {
  const float position = scrollRect->NormalizedPosition().y;
  return position > 1 + draggingEpsilon || position < -draggingEpsilon;
}

float BarrelScrollVertical::GetContainerOffset() const { return screensContainer->OffsetMax().y; }

void BarrelScrollVertical::SetContainerOffset(float offset) {
  const float hidden = std::max(screensContainer->Size().y - GetScrollViewSize(), 0.0f);
  // The content moves by the difference between the wanted and the present offset. A list shorter
  // than the window has nothing hidden, so its offset is held at 0.
  screensContainer->Owner().position.y += std::clamp(offset, 0.0f, hidden) - GetContainerOffset();
}

float BarrelScrollVertical::GetScreenSize() const { return FirstSlot().Size().y; }
float BarrelScrollVertical::GetScrollViewSize() const { return Get<Widget>().Size().y; }

Vec2 BarrelScrollVertical::GetScreensContainerSizeVector() const {
  const float length = (screenSize + spacing) * static_cast<float>(screenCount) - spacing;
  return {screensContainer->Size().x, paddingStart + length};
}
int BarrelScrollVertical::GetContainerSize() const {
  return static_cast<int>(screensContainer->Size().y);
}

Vec2 BarrelScrollVertical::GetScreenOffsetMin(int entry) const {
  const float end = (screenSize + spacing) * static_cast<float>(entry + 1);
  return {FirstSlot().OffsetMin().x, -end};
}
Vec2 BarrelScrollVertical::GetScreenOffsetMax(int entry) const {
  // Places run downwards, hence the minus signs. Entry 2 with 90 units and spacing 10 lies from
  // -210 to -300.
  const float start =
      screenSize * static_cast<float>(entry) + spacing * static_cast<float>(entry + 1);
  return {FirstSlot().OffsetMax().x, -start};
}

void BarrelScrollVertical::SetScrollRectTop() {
  scrollRect->SetVerticalPosition(inverseStartPosition ? 0 : 1);
}
