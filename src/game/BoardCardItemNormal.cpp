/*
 * Decides whether a ranked card may leave the board, and takes it to the pile. Play shakes a card
 * that doesn't fit, spends the tap on a vine if one holds the card, and otherwise records the
 * move, tells the level and moves the card. The static helpers pick other ranks and suits for
 * kinds that change their face.
 */
#include "game/BoardCardItemNormal.h"

#include "game/BoardCardItemWild.h"
#include "game/CardToPile.h"
#include "game/MinigameManager.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "presentation/TweeningManager.h"

DESCRIBE(BoardCardItemNormal)

bool BoardCardItemNormal::CheckMatch(BoardCard& topCard, BoardCard& card) {
  if (card.IsBlocked()) return false;
  if (card.cardItem->autoCollect || dynamic_cast<BoardCardItemWild*>(card.cardItem.Get())) {
    return true;
  }
  // The leading :: selects the free function that compares two ranks; without it the name would
  // find this method.
  return !TheLevel().checkCardOnPile ||
         ::CheckMatch(topCard.cardValues.value, card.cardValues.value);
}

// One vine after the other; a tool at work needn't wait.
static bool CanCutVine() {
  return TheLevel().inputBlock() == BlockInputType::None ||
         Manager::Get<BoosterManager>()->isBoosterRunning();
}

void BoardCardItemNormal::Play(BoardCard& card, bool addMove) {
  if (card.currentState == CardState::OnBoardRevealed) {
    if (!CardToPile::Fits(card)) {
      Manager::Get<TweeningManager>()->ShakeCard(card, false);
      // The fit is tested before the vine, so a card that doesn't match the pile is shaken and its
      // vine stays uncut.
      card.cardMechanicsController->CardTouched();
    } else if (card.IsUnderVine()) {
      if (!CanCutVine()) {
        return App::State<Pointers>().Explain(
            card.ToString() + "'s vine can't be cut: locked by " +
            App::State<InputLocks>().TakenBy(BlockInputType::All));
      }
      card.cardMechanicsController->CutVineWithPileCard();
      CardToPile::AddToHistory(card);
    } else {
      // Must come before MoveToPile, since the record takes the card's place on the board.
      if (addMove) CardToPile::RecordMove(card);
      TheLevel().OnBoardCardTaken(card);
      CardToPile::MoveToPile(card);
      CardToPile::AddToHistory(card);
    }
  }
  BoardCardItem::Play(card, false);
}

void BoardCardItemNormal::Reveal(BoardCard& card) {
  BoardCardItem::Reveal(card);
  if (card.IsUnderVine()) card.cardMechanicsController->ShowVine();
}

CardValue BoardCardItemNormal::GetNextCardValue(CardValue value) { return PreviousCard(value); }
CardValue BoardCardItemNormal::GetPreviousCardValue(CardValue value) { return NextCard(value); }

// One of the first `count` values, without the omitted one.
template <class T>
static T DrawOther(T omitted, int count) {
  // Listing the candidates first needs just one seeded draw, where drawing again until the value
  // differs would take a varying number. With a count of 4 and 1 omitted, the choice is among 0, 2
  // and 3. An omitted value outside the range removes nothing.
  std::vector<T> others;
  for (int i = 0; i < count; ++i) {
    if (static_cast<T>(i) != omitted) others.push_back(static_cast<T>(i));
  }
  return others[TheLevel().SeededRandomRange(0, static_cast<int>(others.size()))];
}

CardValue BoardCardItemNormal::GetRandomCardValue(CardValue valueToOmit) {
  // None serves as the count: the values before it can be drawn, None itself can't.
  return DrawOther(valueToOmit, static_cast<int>(CardValue::None));
}
CardColor BoardCardItemNormal::GetRandomCardColor(CardColor colorToOmit) {
  return DrawOther(colorToOmit, static_cast<int>(CardColor::None));
}
