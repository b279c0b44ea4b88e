/*
 * Starts the movements of cards and wraps the caller's callback in what has to happen on landing.
 * Initialize comes first, since flights and hints use the manager, talon and pile that it stores.
 * Flights to the pile share one wrapper, which restores the drawing order, plays the effects and
 * then passes the card on. Cards that leave the pile are remembered, so that fading the pile
 * reaches them as well. The hints test the revealed board cards against the pile.
 */
#include "game/MinigameTweeningController.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Tween.h"
#include "framework/GameEvent.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "presentation/TweeningManager.h"
#include "sound/AudioManager.h"

DESCRIBE(MinigameTweeningController, pileRotation)

void MinigameTweeningController::Initialize(MinigameManager& manager) {
  minigameManager = manager;
  tweeningManager = Manager::Get<TweeningManager>();
  talon = manager.talon();
  pile = manager.pile();
}

// ---- Flights

Vec3 MinigameTweeningController::GetPileRotation(const BoardCard& card) const {
  // The turn of the card is added to the base angle: with -5 as the base and a turn of 12, the
  // card rests at 7 degrees.
  return pileRotation + Vec3(0, 0, pile->TurnOf(card));
}

Action MinigameTweeningController::Landed(BoardCard& card, std::function<void(BoardCard&)> then) {
  // The order is read now, before the flight can change it, and put back on landing. This method
  // also triggers the "Fly" animation at once, so it is to be called only when the flight really
  // starts.
  const int order = card.GetSpriteSortingOrder();
  card.SetSpriteRenderersLayerAndOrder(order, SortingLayer::Default);
  if (!App::Current().instant) card.animator->Trigger("Fly");
  return Action(card, [card = Ref(card), order, pile = pile, then] {
    card->SetSpriteRenderersLayerAndOrder(order, SortingLayer::Default);
    // Instant mode leaves out effects and sound, but the order is still restored and the follow-up
    // still runs, as the game depends on it.
    if (!App::Current().instant) {
      pile->OnLanded(*card);
      card->PlayEffect(card->onPileEffect, false);
      Manager::Get<AudioManager>()->PlaySound("game_cards_land");
    }
    then(*card);
  });
}

void MinigameTweeningController::MoveBoardCardToPile(
    BoardCard& card, bool isRoped, Action callback) {
  DropTweens(card.Owner());  // it may still be on its way home from an undo
  tweeningManager->MoveBoardcardToPile(
      card, isRoped, Landed(card, [callback, rotation = GetPileRotation(card)](BoardCard& landed) {
        callback();
        landed.Owner().SetAngles(rotation);
      }));
}

void MinigameTweeningController::MoveFromTalonToPile(BoardCard& card, Action callback) {
  tweeningManager->MoveFromTaloonToPile(
      card, Landed(card, [callback, game = minigameManager](BoardCard& landed) {
        // Games of the bot need neither the fade nor the undo button; the callback runs for them
        // too.
        if (!game->botEnabled()) {
          landed.FadeCard(1, 0.01f);
          game->HandleUndoButtonHiding();
        }
        callback();
      }));
}

void MinigameTweeningController::MoveFromPileToTalon(BoardCard& card, Action callback) {
  card.Hide(false);
  // Remembered for FadePileCards, because a card on its way to the talon may no longer be in the
  // pile's list. One card is kept, so the next flight takes its place.
  pileToTaloonCard = card;
  tweeningManager->MoveFromPileToTaloon(card, Action(card, [card = Ref(card), callback] {
    card->SetSpriteRenderersLayerAndOrder(1, SortingLayer::Default);
    callback();
  }));
}

void MinigameTweeningController::MoveRewardCardBack(BoardCard& card, Action callback) {
  tweeningManager->MoveRewardCardBack(card, Do([this, card = Ref(card), callback] {
    // Removed before the callback, which thus finds the talon without this card.
    talon->Remove(card);
    callback();
  }));
}

void MinigameTweeningController::MoveRewardCardToPile(BoardCard& card, Vec3 from) {
  tweeningManager->MoveRewardCardTooPile(card, from, Landed(card, [](BoardCard&) {}));
}

void MinigameTweeningController::CutCard(
    BoardCard& topCard, BoardCard& targetCard, Action callback) {
  pileToVineCard = topCard;
  // The talon lock is made here and handed over with the strike, so its end is up to the
  // TweeningManager and not to this class.
  tweeningManager->StrikeCard(
      topCard, targetCard, std::move(callback), minigameManager->LockInput(BlockInputType::Talon));
}

void MinigameTweeningController::PlayCurrencyAnimation(BoardCard& card, int score) {
  tweeningManager->PlayCurrencyAnimationOnCollect(card, score);
}

// ---- The talon

void MinigameTweeningController::MoveTalonForward(int count, int index) {
  tweeningManager->MoveTaloonForward(talon->talonCards, count, index);
}
void MinigameTweeningController::TweenWholeTaloonBackwards(int count) {
  tweeningManager->MoveTaloonBackwords(talon->talonCards, count, 0);
}
void MinigameTweeningController::TweenTaloonBackwardsAtIndex(int index, int count) {
  if (talon->talonCards.empty()) return;
  // Mind the order: this method takes the index first, the TweeningManager the count.
  tweeningManager->MoveTaloonBackwords(talon->talonCards, count, index);
}
void MinigameTweeningController::MoveTalonAtStart() {
  tweeningManager->MoveTaloonAtStart(talon->talonCards);
}
void MinigameTweeningController::TweenNewCardsToBoard() {
  tweeningManager->MoveNewCardToBoard(minigameManager->boardCards);
}

// ---- Hints

bool MinigameTweeningController::ShakeIfMissedMatch(Ref<GameEvent> eventToInvoke) {
  if (pile->pilledCards.empty()) return false;
  bool missed = false;
  // A copy, because listeners of the event run inside the loop and may change the revealed cards.
  // If 3 cards fit, all 3 shake and the event is raised 3 times.
  for (const Ref<BoardCard>& card : std::vector(minigameManager->revealedBoardCards)) {
    if (!pile->CanAddToPile(*card)) continue;
    missed = true;
    tweeningManager->ShakeCard(*card, true);
    eventToInvoke->Raise();
  }
  return missed;
}

void MinigameTweeningController::SuggestInteraction() {
  if (pile->pilledCards.empty()) return;
  const std::vector<Ref<BoardCard>> revealed = minigameManager->revealedBoardCards;
  // A card that fits the pile and isn't marked for suggestion. One such card is enough to keep the
  // hint away: the marked cards blink and shake only when no ordinary move is left.
  const auto isOrdinaryMove = [this](const Ref<BoardCard>& card) {
    return !card->cardItem->suggestInteraction && pile->CanAddToPile(*card);
  };
  if (std::ranges::any_of(revealed, isOrdinaryMove)) return;
  for (const Ref<BoardCard>& card : revealed) {
    if (!card->cardItem->suggestInteraction) continue;
    card->Blink(true);
    tweeningManager->ShakeCard(*card, true);
  }
}

// ---- Fades

void MinigameTweeningController::FadeUICardsAlpha(bool isEnabled, float time, Action callback) {
  const float amount = isEnabled ? 1 : 0;
  // Talon and pile may each be null here, and the other one is still faded.
  for (const auto* cards :
      {talon ? &talon->talonCards : nullptr, pile ? &pile->pilledCards : nullptr}) {
    if (!cards) continue;
    for (const Ref<BoardCard>& card : *cards) {
      // The callback is passed to each card, not kept for the end of the whole fade: 20 talon
      // cards and 5 in the pile get it 25 times.
      card->FadeCardAlpha(amount, amount, time, callback);
      // Cards that are faded out must not take taps, so the collider goes with the visibility.
      card->SetCollider(isEnabled);
    }
  }
}

void MinigameTweeningController::FadeAllCards(CardState stateToOmmit, float amount, float time) {
  for (const auto* cards : {&talon->talonCards, &pile->pilledCards, &minigameManager->boardCards}) {
    for (const Ref<BoardCard>& card : *cards) {
      // Cards in the given state keep their look, whichever of the three lists they are in.
      if (card->currentState != stateToOmmit) card->FadeCard(amount, time);
    }
  }
}

void MinigameTweeningController::FadeTalonCards(float amount, float time) {
  for (const Ref<BoardCard>& card : talon->talonCards) card->FadeCard(amount, time);
}

void MinigameTweeningController::FadePileCards(float amount, float time) {
  for (const Ref<BoardCard>& card : pile->pilledCards) card->FadeCard(amount, time);
  for (Ref<BoardCard>* flying : {&pileToTaloonCard, &pileToVineCard}) {
    // The exchange forgets the card while fading it, so a second call doesn't fade it again; an
    // empty slot is skipped.
    if (const Ref<BoardCard> card = std::exchange(*flying, nullptr)) card->FadeCard(amount, time);
  }
}
