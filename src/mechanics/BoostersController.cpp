/*
 * Redistributes the shufflable board cards over the places they occupy and then renews what
 * depends on who covers whom. ShuffleCards gathers cards and places and hides the cards; ShuffleCO
 * draws a place for each, animates the moves and refreshes overlays, open cards and depths. The
 * flag isShuffling spans both, so a call during a shuffle returns at once.
 */
#include "mechanics/BoostersController.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "levels/AdhocMinigameController.h"

DESCRIBE(BoostersController, ShuffleCards)

void BoostersController::ShuffleCards() {
  if (std::exchange(isShuffling, true)) return;
  std::vector<Ref<BoardCard>> cards = TheLevel().boardCards;
  std::erase_if(cards, [](const Ref<BoardCard>& card) { return !card->isShuffable(); });
  std::vector<BoardPlace> places;
  for (const Ref<BoardCard>& card : cards) {
    places.push_back(card->PlaceOnBoard());
    card->Hide(false);
  }
  ShuffleCO(std::move(cards), std::move(places));
}

Routine BoostersController::ShuffleCO(
    std::vector<Ref<BoardCard>> cards, std::vector<BoardPlace> places) {
  constexpr float moveSeconds = 0.5f;
  const Hold noInput = TheLevel().LockInput(BlockInputType::All);
  for (const Ref<BoardCard>& card : cards) {
    const int chosen = App::State<Random>().Below(static_cast<int>(places.size()));
    const auto [position, angles] = places[chosen];
    // A drawn place is removed, so no two cards share one. A card may still draw its own.
    places.erase(places.begin() + chosen);

    const Vec3 from = card->Owner().WorldPosition();
    // Depth jumps to the target at once; the tween then changes x and y alone.
    card->Owner().SetWorldPosition({from.x, from.y, position.z});
    card->ResetSortingLayer();
    MoveTo(card->Owner(), position, {.seconds = moveSeconds});
    TurnTo(card->Owner(), angles, Space::World, {.seconds = moveSeconds});
  }
  co_await Seconds(moveSeconds);

  // Cards may have vanished or left the board during the wait.
  std::erase_if(cards, [](const Ref<BoardCard>& card) { return !card || !card->IsOnBoard(); });
  for (const Ref<BoardCard>& card : cards) card->DetectOverlay();
  for (const Ref<BoardCard>& card : cards) {
    if (card->IsTop()) card->StartRevealing();
  }
  for (const Ref<BoardCard>& card : cards) card->SetDepths();
  TheLevel().adhocMinigameController().SetNewRevealedBoardCards();
  isShuffling = false;
}
