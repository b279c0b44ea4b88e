#pragma once

#include "framework/Manager.h"
#include "levels/deal/StarThresholds.h"

class Lesson;
class MinigameState;

// Turns the way a level is played into up to three stars: the k-th board card in a row earns k
// points, completed streaks and cards left in the talon earn more.
class GradingManager : public Manager {
  COMPONENT(GradingManager, Manager)

 public:
  static constexpr int FIXED_3STARS_PROGRESS = 15;  // below it every win has three stars

  void Init() override {}
  void OnMinigameStart();
  void InitCardCount(int cardCount) { cardsCount = cardCount; }

  // ---- Bound to the level's events
  void OnBoardCardTaken();
  void OnTaloonTake();

  void AddStreakBonus(int streak);      // a streak was completed; the next one has that length
  void AddTaloonCardsBonus(int count);  // the level is won with that many cards left

  int GetHowManyStars() const;
  float currentPoints() const { return score.points; }

  // How the level stands. Each move remembers it, and an undo brings it back.
  struct Score {
    float points = 0;
    int streak = 0;  // board cards since the last talon card
  };
  const Score& CurrentScore() const { return score; }
  void GoBackTo(const Score& before);

  float barFillingSpeed = 5;      // ways to the goal a second
  Ref<Lesson> connectedTutorial;  // introduces the bar: new players have three stars until then

 private:
  void Validate() const override;
  bool IsIntroduced() const;

  void Update() override;
  StarThresholds Stars() const;
  int GuaranteedStars() const;
  void SetPoints(float points);  // the bar follows
  void ShowBar();

  bool isGradingActive = true;
  Score score;
  int cardsCount = 0;
  Ref<MinigameState> minigameState;

  // The bar on its way
  float current = 0, progressStart = 0, progressGoal = 0;
  float lerpProgress = 0;  // 0 to 1
  bool isBarAnimating = false;
};
