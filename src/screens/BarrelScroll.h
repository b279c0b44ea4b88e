#pragma once

#include <vector>

#include "engine/Routine.h"

class ScrollView;
class Template;
class Widget;

// One of the objects on which a BarrelScroll shows its entries, or a component below it.
class IBarrelChanged {
 public:
  virtual ~IBarrelChanged() = default;
  virtual void OnPositionChanged(int index) = 0;  // it shows that entry from now on, or still
};

// A list of any length on a handful of objects: whatever leaves the window on one side comes in
// again on the other, as another entry. It stands beside a ScrollView, whose content it fills.
// Entries count from 0. Which way the list runs is up to its subclass.
class BarrelScroll : public Component {
  COMPONENT(BarrelScroll, Component)

 public:
  // ---- Lengths are in units, along the list.
  virtual bool IsHorizontal() const = 0;
  virtual bool IsDraggedAtTheEdge() const = 0;   // far beyond one of its ends
  virtual float GetContainerOffset() const = 0;  // how much of the list has left the window
  virtual void SetContainerOffset(float offset) = 0;
  virtual float GetScreenSize() const = 0;  // the length of an entry
  virtual Vec2 GetScreensContainerSizeVector() const = 0;
  virtual int GetContainerSize() const = 0;
  virtual Vec2 GetScreenOffsetMin(int entry) const = 0;  // the corners of an entry's place
  virtual Vec2 GetScreenOffsetMax(int entry) const = 0;
  virtual void SetScrollRectTop() = 0;  // back to where it starts
  virtual float GetScrollViewSize() const = 0;

  virtual void Init(int dataCount);  // so many entries; nothing happens for 0
  void Refresh(int dataCount);       // the entries have changed
  void Uninitialize();

  void SetCurrentScreen(float screen);  // moves that entry to the beginning of the window
  void SetMiddleScreen(float screen);   // or to its middle

  // The list moves back by one entry, to show that there is more of it, unless it stands at an end.
  // Only for lists that the player can't move himself.
  void SubtleScroll();

  bool enableScrolling = true;
  Ref<Template> elementTemplate;  // of each entry

 protected:
  const Widget& FirstSlot() const;  // all are equally long

  Ref<ScrollView> scrollRect;
  Ref<Widget> screensContainer;
  bool inverseStartPosition = false;  // it starts at its end
  float subtleScrollTime = 2;         // seconds
  float spacing = 0;                  // between two entries, and before the first one
  float paddingStart = 0;             // added to the length of the list
  bool setBackToBeginingAferRefresh = true;
  float draggingEpsilon = 0.1f;  // this part of the list beyond an end is far
  float screenSize = 0;
  int screenCount = 0;

 private:
  struct Slot {
    Ref<SceneObject> object;
    Ref<IBarrelChanged> listener;
  };

  void Validate() const override;
  void Update() override { Follow(); }
  void MakeSlots();  // as many as the window has room for
  void Follow();     // shows the entries that the window has reached
  float CurrentScreen() const;
  void UpdateSlots(int entry);
  Routine SubtleScrollCO();

  std::vector<Slot> slots;  // in the order of their entries
  int containerSize = 0;
  int currentScreen = 0;  // the entry at the beginning of the window
  int firstShown = 0;     // near the end of the list it comes earlier
  float windowSize = 0;
  bool initialized = false;
};

class BarrelScrollVertical : public BarrelScroll {
  COMPONENT(BarrelScrollVertical, BarrelScroll)

 public:
  bool IsHorizontal() const override { return false; }
  bool IsDraggedAtTheEdge() const override;
  float GetContainerOffset() const override;
  void SetContainerOffset(float offset) override;
  float GetScreenSize() const override;
  Vec2 GetScreensContainerSizeVector() const override;
  int GetContainerSize() const override;
  Vec2 GetScreenOffsetMin(int entry) const override;
  Vec2 GetScreenOffsetMax(int entry) const override;
  void SetScrollRectTop() override;
  float GetScrollViewSize() const override;
};
