#pragma once

#include "engine/Action.h"
#include "engine/Math.h"
#include "game/GameState.h"
#include "game/MinigameController.h"

class BoardCard;
class GameEvent;
class MinigameManager;
class Pile;
class Talon;
class TweeningManager;

// Asks the TweeningManager to move, shake and fade the cards of the running level, and adds what
// the game needs around a flight: drawing order, effects, the refreshed undo button.
class MinigameTweeningController : public MinigameController {
  COMPONENT(MinigameTweeningController, MinigameController)

 public:
  void Initialize(MinigameManager& minigameManager);
  Vec3 GetPileRotation(const BoardCard& card) const;  // at rest, in degrees; each has its own

  // ---- Flights. Each callback runs once, when the card has landed.
  void MoveBoardCardToPile(BoardCard& card, bool isRoped, Action callback);
  void MoveFromTalonToPile(BoardCard& card, Action callback);
  void MoveFromPileToTalon(BoardCard& card, Action callback);
  void MoveRewardCardBack(BoardCard& card, Action callback);
  void MoveRewardCardToPile(BoardCard& card, Vec3 from);
  void CutCard(BoardCard& topCard, BoardCard& targetCard, Action callback);
  void PlayCurrencyAnimation(BoardCard& card, int score);

  // ---- The talon
  void MoveTalonForward(int count, int index);
  void TweenWholeTaloonBackwards(int count);
  void TweenTaloonBackwardsAtIndex(int index, int count);
  void MoveTalonAtStart();
  void TweenNewCardsToBoard();

  // ---- Hints
  bool ShakeIfMissedMatch(Ref<GameEvent> eventToInvoke);  // once for each card that would fit
  void SuggestInteraction();

  // ---- Fades
  void FadeUICardsAlpha(bool isEnabled, float time, Action callback);
  void FadeAllCards(CardState stateToOmmit, float amount, float time);
  void FadeTalonCards(float amount, float time);
  void FadePileCards(float amount, float time);

 private:
  // Back in the drawing order that the card had before its flight.
  Action Landed(BoardCard& card, std::function<void(BoardCard&)> then);

  Vec3 pileRotation{0, 0, -5};
  Ref<TweeningManager> tweeningManager;
  Ref<MinigameManager> minigameManager;
  Ref<Talon> talon;
  Ref<Pile> pile;
  Ref<BoardCard> pileToTaloonCard, pileToVineCard;  // on their way: they fade with the pile
};
