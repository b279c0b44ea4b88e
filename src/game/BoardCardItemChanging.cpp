/*
 * Swaps the face of a card still in play whenever another card is taken, in a way that can be
 * reverted. Reveal opens the gate canChangeValue and OnCardHidden closes it. In between,
 * ChangeCardValue works out the next face from the card's variation, queues a
 * ChangingCardMinigameMove that keeps the old face, and shows the new one. Changing and reverting
 * both end in ShowFace, which keeps the level's deck in step with the faces on show.
 */
#include "game/BoardCardItemChanging.h"

#include "game/CardToPile.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"

DESCRIBE(BoardCardItemChanging)

namespace {

// The deck holds what no card shows.
void ShowFace(BoardCard& card, const Card& face) {
  DeckOfCards& deck = TheLevel().levelScenarioController().deck;
  const Card& shown = card.cardValues;
  // The old card goes back before the new one is taken out: should both be the same, it ends up
  // outside the deck, as a shown card must. The checks keep a card from being added twice or
  // removed when it isn't there.
  if (!deck.IsCardInDeck(shown.color, shown.value)) deck.AddToDeck(shown.color, shown.value);
  if (deck.IsCardInDeck(face.color, face.value)) deck.RemoveCardFromDeck(face.color, face.value);
  card.SetFrontFaceVisualisation(face.color, face.value);
}

class ChangingCardMinigameMove : public MinigameMove {
 public:
  ChangingCardMinigameMove(BoardCard& card, int changesBefore, ChangingCardsChangeType change)
      : MinigameMove(card),
        previous(card.cardValues),
        changesBefore(changesBefore),
        changingCardsAnimationType(change) {}

 private:
  void Run() override {
    if (!card) return;
    CardMechanicsController& mechanics = *card->cardMechanicsController;
    // One move may have changed it twice; then the first change, reverted first, has done it all.
    if (mechanics.currentMorphingValueIndex <= changesBefore) return;
    // With the index at 2 and two moves that hold 0 and 1, the one with 0 runs first and sets the
    // index to 0. The other then finds 0 <= 1 and leaves the card alone.
    mechanics.currentMorphingValueIndex = changesBefore;
    mechanics.MorphingFrameAnimation(changingCardsAnimationType);
    ShowFace(*card, previous);
  }

  Card previous;
  int changesBefore;  // the card's currentMorphingValueIndex
  ChangingCardsChangeType changingCardsAnimationType;
};

}  // namespace

void BoardCardItemChanging::Play(BoardCard& card, bool addMove) {
  if (CardToPile::Fits(card) && !card.IsUnderVine()) {
    // Under a vine a tap only cuts the vine and the card stays, so its frame stays too.
    card.cardMechanicsController->OnChangingCardHideFrame();
    CardToPile::AddToHistory(card);
  }
  BoardCardItemNormal::Play(card, addMove);
}

void BoardCardItemChanging::Reveal(BoardCard& card) {
  BoardCardItemNormal::Reveal(card);
  card.cardMechanicsController->canChangeValue = true;
  card.cardMechanicsController->OnChangingCardVisualise();
}

void BoardCardItemChanging::OnCardHidden(BoardCard& card) {
  card.cardMechanicsController->OnChangingCardHideFrame();
  card.cardMechanicsController->canChangeValue = false;
}

void BoardCardItemChanging::ChangeCardValue(BoardCard& card) {
  CardMechanicsController& mechanics = *card.cardMechanicsController;
  const bool changes = !card.isBlocked && card.currentState != CardState::OnBoardHidden &&
                       card.currentState != CardState::Pile && mechanics.canChangeValue &&
                       card.normalCardVariation != NormalCardVariationType::None &&
                       card.cardValues.CheckIfCardIsSet() &&
                       !Manager::Get<BoosterManager>()->IsWindCollectingCards();
  if (!changes) return;

  // Read before the next value is asked for, so that the move holds the index from before this
  // change.
  const int changesBefore = mechanics.currentMorphingValueIndex;
  std::optional<Card> next = mechanics.GetNextMorphingValue();
  const Card& now = card.cardValues;
  auto change = ChangingCardsChangeType::Morph;
  switch (card.normalCardVariation) {
    case NormalCardVariationType::None: return;
    case NormalCardVariationType::Morphing:
      if (next) break;
      // When no value is prepared, suit and rank are both drawn anew without the present ones, so
      // neither can stay the same. The result is stored as the card's next morphing value.
      next = Card{GetRandomCardColor(now.color), GetRandomCardValue(now.value), now.cardId};
      mechanics.SetNextMorphingValue(*next);
      break;
    case NormalCardVariationType::ChangingCharger:
      change = ChangingCardsChangeType::Charge;
      // Replaces whatever value was prepared: a charger keeps its suit and moves by rank alone.
      next = Card{now.color, GetNextCardValue(now.value), now.cardId};
      break;
    case NormalCardVariationType::ChangingDischarger:
      change = ChangingCardsChangeType::Discharge;
      next = Card{now.color, GetPreviousCardValue(now.value), now.cardId};
      break;
  }
  mechanics.MorphingFrameAnimation(change);
  // The move copies the card's present values when it is built, so it must be made before ShowFace
  // replaces them.
  TheLevel().AddAdditionalMove(
      std::make_unique<ChangingCardMinigameMove>(card, changesBefore, change));
  ShowFace(card, *next);
}
