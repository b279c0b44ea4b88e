/*
 * Runs the map panel: Initialize notes the player's level, fills the scroll and brings the panel
 * in after a delay. Icons then ask it for the node at their place, and MoveAvatar tells them when
 * the player goes elsewhere.
 */
#include "story/saga/SagaMap.h"

#include "engine/Animator.h"
#include "story/saga/SagaMapElementIcon.h"

DESCRIBE(SagaScroll)
DESCRIBE(SagaMap, sagaScroll, showSagaDelay)

static const SagaManager& Saga() { return *Manager::Get<SagaManager>(); }

void SagaScroll::Init(int dataCount) {
  BarrelScrollVertical::Init(dataCount);
  // Places 2n and 2n + 1 share hill n, so places 6 and 7 both open at hill 3.
  SetMiddleScreen(static_cast<float>(Saga().previousIndexOfScroll() / 2));
}

// ---- It comes and goes

void SagaMap::Initialize(bool scrollingEnabled) {
  avatarLevel = Saga().selectedLevel();
  sagaScroll->enableScrolling = scrollingEnabled;
  sagaScroll->Init(howManySlots());
  ShowCO();
}

Routine SagaMap::ShowCO() {
  isSagaHiding = false;
  co_await Seconds(showSagaDelay);
  // A hide during the delay cancels the entrance.
  if (!isSagaHiding) Get<Animator>().Trigger("Show");
}

void SagaMap::HideSagaPanel() {
  if (!std::exchange(isSagaHiding, true)) Get<Animator>().Trigger("Hide");
}

// Rounds up: 7 nodes need 4 hills, the last with one place empty.
int SagaMap::howManySlots() const { return static_cast<int>(Saga().sagaNodes.size() + 1) / 2; }

// ---- The player

void SagaMap::SetListener(Callback<const SagaNode&> listener) {
  onLevelTapped = std::move(listener);
}

void SagaMap::MoveAvatar(int level) {
  if (std::exchange(avatarLevel, level) == level) return;
  for (const auto& icon : Owner().FindAllBelow<SagaMapElementIcon>()) icon->ShowAvatar(level);
}

// ---- The places

std::optional<SagaNode> SagaMap::GetNode(int place) const {
  const auto& nodes = Saga().sagaNodes;
  const bool isBehindGate =
      place == 0 && nodes.size() > 1 && nodes[1].sagaNodeType == SagaNodeType::Masters;
  // When the masters' gate is at place 1, place 0 behind it stays empty.
  if (place < 0 || place >= std::ssize(nodes) || isBehindGate) return {};
  return nodes[place];
}

bool SagaMap::IsNewest(const SagaNode& level) const {
  return level.levelNumber == Saga().sagaNodes[Saga().topSagaNodeIndex].levelNumber;
}
