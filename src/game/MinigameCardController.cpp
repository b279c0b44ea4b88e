/*
 * Maintains the lists of board cards and revealed cards, and passes cards on to talon and pile.
 * The lists live in the MinigameManager, so a change made here is seen there at once. Initialize
 * has to run before cards are handled, and again for a new scene, because it stores that scene's
 * talon and pile. The flag canAddTalonExtraCards pairs the showing of the lose panel with its
 * hiding.
 */
#include "game/MinigameCardController.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Preferences.h"
#include "framework/GameEvent.h"
#include "game/BoardCardItemWild.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "player/Purse.h"
#include "player/TutorialProgress.h"

DESCRIBE(MinigameController)
DESCRIBE(MinigameCardController, cardAddedToPileEvent, missedMatchEvent)

void MinigameCardController::Validate() const {
  if (!cardAddedToPileEvent) throw std::runtime_error("Card added to pile event is not assigned");
  if (!missedMatchEvent) throw std::runtime_error("Missed match event is not assigned");
}

void MinigameCardController::Initialize(MinigameManager& manager) {
  minigameManager = manager;
  talon = manager.talon();
  pile = manager.pile();
}

// ---- Lists

static void AddOnce(std::vector<Ref<BoardCard>>& list, BoardCard& card) {
  if (std::ranges::find(list, Ref(card)) == list.end()) list.push_back(card);
}

void MinigameCardController::AddToBoardCards(BoardCard& card) {
  AddOnce(minigameManager->boardCards, card);
}

void MinigameCardController::RemoveFromBoardCards(BoardCard& card) {
  std::erase(minigameManager->boardCards, Ref(card));
}

void MinigameCardController::AddToRevealed(BoardCard& card, bool revealed) {
  if (revealed) {
    AddOnce(minigameManager->revealedBoardCards, card);
  } else {
    std::erase(minigameManager->revealedBoardCards, Ref(card));
  }
}

bool MinigameCardController::IsMatchingCardOnBoard() {
  // Asks the revealed cards alone; with none revealed the answer is false.
  return std::ranges::any_of(minigameManager->revealedBoardCards,
      [this](const Ref<BoardCard>& card) { return pile->CanAddToPile(*card); });
}

bool MinigameCardController::CheckIfIsDoublingWildCards(BoardCardItem* card) {
  // A null card fails the cast, so the pile isn't asked and the answer is false.
  return dynamic_cast<BoardCardItemWild*>(card) && pile->IsWildCardOnPile();
}

std::vector<Ref<BoardCard>> MinigameCardController::GetBottomCards() {
  std::vector<Ref<BoardCard>> bottom;
  std::ranges::copy_if(minigameManager->boardCards, std::back_inserter(bottom),
      [](const Ref<BoardCard>& card) { return card->belowCards.empty(); });
  return bottom;
}

void MinigameCardController::DetectForAllCards() {
  // The lowest first, since the depth of a card builds on those below it.
  std::vector<Ref<BoardCard>>& boardCards = minigameManager->boardCards;
  // Sorts by z from great to small: 1, 3, 2 becomes 3, 2, 1. Cards at the same z keep their order.
  std::ranges::stable_sort(boardCards, std::greater(),
      [](const Ref<BoardCard>& card) { return card->Owner().WorldPosition().z; });

  // Cards that turn over change the list meanwhile, and some leave the game by that.
  for (const Ref<BoardCard>& card : std::vector(boardCards)) {
    if (card) card->InitCard();
  }
  // A second pass over a fresh copy, so cards that left the list during the first aren't visited.
  for (const Ref<BoardCard>& card : std::vector(boardCards)) card->SetDepths();
  Manager::Get<SpecialMechanicsManager>()->StartGame();
}

void MinigameCardController::OnBoardCardTaken(BoardCard& takenBoardCard) {
  for (const Ref<BoardCard>& card : std::vector(minigameManager->boardCards)) {
    if (!card || !card->cardItem) continue;
    // The taken card's own item is told just when the card is under a vine.
    if (card.Get() != &takenBoardCard || card->IsUnderVine())
      card->cardItem->OnBoardCardTaken(*card);
  }
}

void MinigameCardController::OnTalonCardTaken() {
  for (const Ref<BoardCard>& card : std::vector(minigameManager->boardCards)) {
    if (card && card->cardItem) card->cardItem->OnTalonCardTaken(*card);
  }
}

// ---- Talon and pile

void MinigameCardController::AddToPile(BoardCard& boardCard) {
  // A reward goes on the pile without this event.
  if (boardCard.currentState != CardState::Reward) cardAddedToPileEvent->Raise();
  pile->AddToPile(boardCard);
}

void MinigameCardController::AddToTaloonOnTop(BoardCard& boardCard) {
  talon->AddToTaloonOnTop(boardCard);
  // With a size of 1 this card is alone on the talon, which had run out before.
  if (talon->talonCards.size() == 1) HideLosePanel();
}

void MinigameCardController::AddToTalonAtRandom(BoardCard& card, int index) {
  talon->AddToTalonAtRandom(card, index);
  HideLosePanel();
}

void MinigameCardController::OnTalonEnd() {
  if (talon->talonCards.empty() && !minigameManager->botEnabled()) ShowLosePanel();
}

void MinigameCardController::ShowLosePanel() {
  // The old value tells whether the panel was asked for already. Further calls do nothing until
  // HideLosePanel or ResetCanAddExtraCards clears the flag.
  if (std::exchange(canAddTalonExtraCards, true)) return;
  minigameManager->minigameState->ShowLosePanel();
}

void MinigameCardController::HideLosePanel() {
  if (std::exchange(canAddTalonExtraCards, false)) minigameManager->minigameState->HideLosePanel();
}

void MinigameCardController::SetPileTaloonPositions() {
  pile->SetPosition();
  talon->SetPosition();
  // A scene may have no purse, so it is looked up here and skipped when null.
  if (const Ref<Purse> purse = minigameManager->purse()) purse->SetPosition();
}

// ---- Missed matches, cards that go by themselves

void MinigameCardController::SaveToMissedCards(bool reset) {
  // Once the tutorials are finished even a reset leaves the stored number as it is.
  if (App::State<TutorialProgress>().isFinished) return;

  Preferences& preferences = App::Current().preferences();
  if (reset) return preferences.SetInt(NUMBER_OF_MISSED_CARDS, 0);
  preferences.SetInt(NUMBER_OF_MISSED_CARDS, preferences.GetInt(NUMBER_OF_MISSED_CARDS) + 1);
  missedMatchEvent->Raise();
}

void MinigameCardController::MoveAutoCollectableCards() {
  if (disableAutoCollect) return;
  // Play may change the list, so the loop runs over a copy.
  for (const Ref<BoardCard>& card : std::vector(minigameManager->boardCards)) {
    if (!card) continue;
    if (!card->cardItem) return;
    if (card->cardItem->autoCollect && card->currentState == CardState::OnBoardRevealed) {
      card->cardItem->Play(*card, true);
    }
  }
}
