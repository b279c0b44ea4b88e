#include "game/Table.h"

#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "presentation/CameraManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(Table)

void Table::OnCreate() {
  Manager::Get<CameraManager>()->BeginBoard(*this);
  const float scale = CameraManager::GetAdjustedScale();
  Owner().scale = {scale, scale, 1};
  Owner().position.y = Height();
}

float Table::Height() const {
  const CameraManager& cameras = *Manager::Get<CameraManager>();
  return cameras.FullSize() * Owner().scale.y - cameras.RestingSize();
}

void Table::LateUpdate() {
  const float way = Height() - Owner().position.y;
  MinigameManager& game = TheLevel();
  // Cards land where they were sent. Beneath a window that keeps all taps to itself none is on its
  // way.
  const bool isCovered = !TheScreens().IsCurrentStateA<MinigameState>();
  const bool isStill = isCovered || !game.CheckIfInputIsBlocked(BlockInputType::Talon);
  if (way == 0 || !isStill || !game.cardsMovingToPile.IsFree()) return;

  Owner().position.y += way;
  for (const auto& cards : {game.pile()->pilledCards, game.talon()->talonCards}) {
    for (const Ref<BoardCard>& card : cards) card->Owner().position.y += way;
  }
  game.pile()->SetPosition();
  game.talon()->SetPosition();
}
