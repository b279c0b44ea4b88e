/*
 * Scales the table for the screen and keeps it at the height that the camera asks for. When that
 * height changes, LateUpdate waits until no card is in flight, then shifts the table and the cards
 * of pile and talon by the same distance.
 */
#include "game/Table.h"

#include <algorithm>
#include <cmath>

#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "presentation/CameraManager.h"
#include "presentation/TweeningManager.h"

DESCRIBE(Table)

void Table::OnCreate() {
  Manager::Get<CameraManager>()->BeginBoard(*this);
  const float scale = CameraManager::GetAdjustedScale();
  Owner().scale = {scale, scale, 1};
  // Height reads the scale, so the scale has to be set before.
  Owner().position.y = Height();
}

float Table::Height() const {
  const CameraManager& cameras = *Manager::Get<CameraManager>();
  // A full size of 10 at scale 0.9 with a resting size of 8 gives 1.
  return cameras.FullSize() * Owner().scale.y - cameras.RestingSize();
}

// No card is on its way to it.
static bool IsLaid(const Talon& talon) {
  const float height = talon.Owner().WorldPosition().y;
  return std::ranges::all_of(talon.talonCards, [height](const Ref<BoardCard>& card) {
    // Compared with a small tolerance, as positions are floats. An empty talon counts as laid.
    return std::abs(card->Owner().WorldPosition().y - height) < 0.01f;
  });
}

void Table::LateUpdate() {
  const float way = Height() - Owner().position.y;
  MinigameManager& game = TheLevel();
  // Cards land where they were sent.
  if (way == 0 || !game.cardsMovingToPile.IsFree() || !IsLaid(*game.talon())) return;

  Owner().position.y += way;
  for (const auto& cards : {game.pile()->pilledCards, game.talon()->talonCards}) {
    for (const Ref<BoardCard>& card : cards) card->Owner().position.y += way;
  }
  // Told after the shift, so that cards sent from now on fly to the new places.
  game.pile()->SetPosition();
  game.talon()->SetPosition();
  Manager::Get<TweeningManager>()->SettleTalonCO();  // some may just have moved up
}
