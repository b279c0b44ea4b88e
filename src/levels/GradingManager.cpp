/*
 * Keeps the points of the running level, turns them into stars and moves the bar that shows them.
 * OnMinigameStart resets everything and decides whether grading counts at all; after that the
 * level's events raise the score through SetPoints, and Update lets the bar follow frame by frame.
 * The score is right at once while current lags behind, so results come from score and the screen
 * from current. InitCardCount has to come first, because the thresholds are built from cardsCount.
 */
#include "levels/GradingManager.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/App.h"
#include "framework/DeveloperModeBehaviour.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "model/GradingModule.h"
#include "model/ModelManager.h"
#include "player/Lesson.h"
#include "player/TutorialProgress.h"
#include "screens/StateMachineManager.h"

DESCRIBE(GradingManager, barFillingSpeed, connectedTutorial, OnBoardCardTaken, OnTaloonTake)

static const GradingModule& GradingModel() { return *ModelManager::GetModule<GradingModule>(); }

void GradingManager::Validate() const {
  if (!connectedTutorial) throw std::runtime_error("Its tutorial is not assigned");
}

bool GradingManager::IsIntroduced() const {
  const std::string level = connectedTutorial->ConnectedLevel();
  return level.empty() || level == TheLevel().levelName || connectedTutorial->isDone() ||
         !App::State<TutorialProgress>().isTeaching || TheLevel().AreBasicTutorialsFinished() ||
         DeveloperModeBehaviour::get()->isDeveloper;
}

void GradingManager::OnMinigameStart() {
  minigameState = dynamic_cast<MinigameState*>(TheScreens().currentState());
  score = {};
  current = progressStart = progressGoal = lerpProgress = 0;
  isBarAnimating = false;

  isGradingActive = IsIntroduced();
  if (isGradingActive) return;
  if (minigameState) minigameState->DisableGradingPanel();
  // With grading off the later events add nothing, so the points for the third star are given
  // right here.
  score.points = Stars().StarPointsRequirement(3);
}

// ---- Points

StarThresholds GradingManager::Stars() const {
  return {cardsCount, {GradingModel().GetStarRequirement(1), GradingModel().GetStarRequirement(2),
                          GradingModel().GetStarRequirement(3)}};
}

int GradingManager::GetHowManyStars() const { return Stars().GetHowManyStars(score.points); }

void GradingManager::OnBoardCardTaken() {
  if (!isGradingActive) return;
  ++score.streak;
  SetPoints(score.points + static_cast<float>(score.streak));
}

void GradingManager::OnTaloonTake() { score.streak = 0; }

// The bar jumps to the old score instead of running backwards.
void GradingManager::GoBackTo(const Score& before) {
  if (!isGradingActive) return;
  score = before;
  current = score.points;
  isBarAnimating = false;
  ShowBar();
}

void GradingManager::AddStreakBonus(int streak) {
  if (!isGradingActive) return;
  SetPoints(score.points + Stars().PointsOfPercent(GradingModel().GetStreakBonus(streak)));
}

void GradingManager::AddTaloonCardsBonus(int count) {
  if (!isGradingActive) return;
  const int guaranteed = GuaranteedStars();
  // The guarantee replaces the bonus: a win with too few stars is lifted exactly to the threshold,
  // and the cards left add nothing to it.
  if (GetHowManyStars() < guaranteed) {
    SetPoints(Stars().StarPointsRequirement(guaranteed));
  } else {
    SetPoints(score.points + Stars().PointsOfPercent(count * GradingModel().GetTalonCardBonus()));
  }
}

int GradingManager::GuaranteedStars() const {
  const int progress = TheLevel().GetLevelProgress();
  return progress < FIXED_3STARS_PROGRESS ? 3 : 1;
}

// ---- The bar

void GradingManager::SetPoints(float points) {
  score.points = points;
  // Starts where the bar stands now, even halfway to an older goal, so a quick second card causes
  // no jump.
  progressStart = current;
  progressGoal = points;
  lerpProgress = 0;
  isBarAnimating = true;
}

void GradingManager::Update() {
  if (!isBarAnimating || !minigameState) return;
  // At a speed of 5 the way takes 0.2 seconds, however long it is; the minimum keeps a slow frame
  // from overshooting the goal.
  lerpProgress = std::min(1.0f, lerpProgress + barFillingSpeed * App::Current().frameTime);
  current = std::lerp(progressStart, progressGoal, lerpProgress);
  isBarAnimating = lerpProgress < 1;
  ShowBar();
}

void GradingManager::ShowBar() {
  if (!minigameState) return;
  const StarThresholds stars = Stars();
  const auto [from, to] = stars.GetCurrentProgressStarRange(current);
  minigameState->UpdateStarProgress(
      current, from, to, stars.StarPointsRequirement(from), stars.StarPointsRequirement(to));
  for (int star = 1; star <= 3; ++star) {
    // Compared with current, so a star lights up when the bar reaches it, not when the points are
    // earned.
    minigameState->SetStar(star - 1, current >= stars.StarPointsRequirement(star));
  }
}
