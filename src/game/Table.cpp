#include "game/Table.h"

#include <algorithm>
#include <cmath>

#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "presentation/CameraManager.h"
#include "presentation/TweeningManager.h"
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

// While it is dealt, or gets new cards, some are on their way.
static bool IsTalonLaid(const Talon& talon) {
  const float height = talon.Owner().WorldPosition().y;
  return std::ranges::all_of(talon.talonCards, [height](const Ref<BoardCard>& card) {
    return std::abs(card->Owner().WorldPosition().y - height) < 0.01f;
  });
}

// Cards land where they were sent, so it waits for them. A tutorial or another window may lie over
// it for long, and begins when hardly any flies.
void Table::LateUpdate() {
  const float way = Height() - Owner().position.y;
  if (way == 0) return;
  MinigameManager& game = TheLevel();
  const bool isCovered = !TheScreens().IsCurrentStateA<MinigameState>();
  const bool isStill =
      isCovered ? IsTalonLaid(*game.talon()) : !game.CheckIfInputIsBlocked(BlockInputType::Talon);
  if (!isStill || !game.cardsMovingToPile.IsFree()) return;

  Owner().position.y += way;
  for (const auto& cards : {game.pile()->pilledCards, game.talon()->talonCards}) {
    for (const Ref<BoardCard>& card : cards) card->Owner().position.y += way;
  }
  game.pile()->SetPosition();
  game.talon()->SetPosition();
  Manager::Get<TweeningManager>()->SettleTalonCO();  // some may just have moved up
}
