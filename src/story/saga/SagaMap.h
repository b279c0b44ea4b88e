#pragma once

#include <optional>

#include "engine/Routine.h"
#include "screens/BarrelScroll.h"
#include "story/SagaManager.h"

// The hills of the map. It opens where the player is.
class SagaScroll : public BarrelScrollVertical {
  COMPONENT(SagaScroll, BarrelScrollVertical)

 public:
  void Init(int dataCount) override;
};

// A panel with the way through all levels. Two places lie on each of its hills; their icons ask it
// what there is to show.
class SagaMap : public Component {
  COMPONENT(SagaMap, Component)

 public:
  void Initialize(bool scrollingEnabled);  // true: the player may look around
  void HideSagaPanel();
  void SetListener(Callback<const SagaNode&> listener);  // hears which level he taps on

  void MoveAvatar(int level);  // the player goes there, before everybody's eyes

  // ---- For its icons. Places count from the top of the map; where there is nothing, they get
  // nothing.
  virtual std::optional<SagaNode> GetNode(int place) const;
  bool IsNewest(const SagaNode& level) const;
  bool IsPlayerAt(const SagaNode& node) const { return node.levelNumber == avatarLevel; }
  void OnLevelTapped(const SagaNode& level) { onLevelTapped(level); }

 protected:
  int howManySlots() const;  // its hills

  Ref<SagaScroll> sagaScroll;

 private:
  Routine ShowCO();

  float showSagaDelay = 1;  // seconds until it comes in
  bool isSagaHiding = false;
  int avatarLevel = 0;
  Callback<const SagaNode&> onLevelTapped;
};
