#pragma once

#include <map>

#include "engine/Hold.h"
#include "engine/PointerEvents.h"
#include "engine/Routine.h"
#include "mechanics/CardBlocker.h"

class CardElement;
class TweeningConfigsSet;
class WorldText;

// Opens when so many board cards are taken in a row, without one from the talon. Then the cards
// inside fly onto the board, and those below are free. Undo closes it again, with its cards.
//
// Its clips carry it along: "Open" lets the cards out, after them comes "Hide"; "Reappear" waits,
// frozen, for the cards to come back, and "Close" ends it.
class ClamCracker : public CardBlocker, public PointerEvents {
  COMPONENT(ClamCracker, CardBlocker)

 public:
  void Init(const std::vector<Ref<BoardCard>>& held, const std::vector<CardElement*>& inside,
      int streakToOpen);
  int GetStreakLeftToOpen() const { return requiredStreak - currentStreak; }

  void OnCardTaken() override;
  void OnTaloonTaken() override;
  void OnGameLost() override;
  void OnPointerDown(const Pointer& pointer) override;  // it won't
  void RemoveBlocker() override;

  void RegisterSpecialMechanicsItem() override;
  void UnregisterSpecialMechanicsItem() override;
  bool CanPlayFurther() override;

  // ---- By undo
  void ChangeStreak(int by);
  void Reappear();

  // ---- Called by its clips
  void PlayOpenSoundEvent();
  void OnOpenClam();
  void OnHideFinish();
  void OnReappearClam();

  std::vector<CardElement*> cardsInside;   // of the level being played
  std::vector<Ref<BoardCard>> boardCards;  // made of them
  int currentStreak = 0;
  int requiredStreak = 0;
  bool opened = false;

 private:
  void Validate() const override;
  void Open();
  Routine SpawnCardsCO();
  Routine ReturnCardsCO();
  void GiveFaces();  // in one step of the deal, when all that it sets free is there
  Vec3 Mouth() const;
  void ShowStreak();

  Ref<WorldText> streakTextIndicator;  // how many are missing
  Ref<WorldText> badCounter;           // "-2": how many were lost
  Ref<TweeningConfigsSet> clamCardsSet;
  Ref<SceneObject> cardSpawnPosition;
  float cardSpawningInterval = 0.1f;  // seconds

  std::map<const CardElement*, Card> clammedCardToCard;  // faces for those that have none
  bool reappear = false;                                 // it closes again
  Hold undoLock;
  Hold cardsToCome, cardsInTheAir;  // until those inside lie on the board
};
