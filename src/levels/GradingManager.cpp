#include "levels/GradingManager.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/App.h"
#include "framework/DeveloperModeBehaviour.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "mechanics/BoosterManager.h"
#include "model/GradingModule.h"
#include "model/ModelManager.h"
#include "player/Lesson.h"
#include "player/TutorialProgress.h"
#include "screens/StateMachineManager.h"

DESCRIBE(GradingManager, barFillingSpeed, connectedTutorial, OnBoardCardTaken, OnTaloonTake, OnUndo)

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
  minigameState = dynamic_cast<MinigameState*>(Manager::Get<StateMachineManager>()->currentState());
  _currentPoints = 0;
  currentStreak = 0;
  steps.clear();
  windCardsCounter = 0;
  current = progressStart = progressGoal = lerpProgress = 0;
  isBarAnimating = false;

  isGradingActive = IsIntroduced();
  if (isGradingActive) return;
  if (minigameState) minigameState->DisableGradingPanel();
  _currentPoints = Stars().StarPointsRequirement(3);
}

// ---- Points

StarThresholds GradingManager::Stars() const {
  return {cardsCount, {GradingModel().GetStarRequirement(1), GradingModel().GetStarRequirement(2),
                          GradingModel().GetStarRequirement(3)}};
}

int GradingManager::GetHowManyStars() const { return Stars().GetHowManyStars(_currentPoints); }

void GradingManager::OnBoardCardTaken() {
  if (!isGradingActive) return;
  // All cards that a wind blows to the pile are undone in one step.
  const bool isBlown = Manager::Get<BoosterManager>()->IsWindCollectingCards();
  if (!isBlown) windCardsCounter = 0;
  if (windCardsCounter == 0) steps.push_back({currentStreak, _currentPoints});
  if (isBlown) ++windCardsCounter;

  ++currentStreak;
  SetPoints(_currentPoints + static_cast<float>(currentStreak));
}

void GradingManager::OnTaloonTake() {
  if (!isGradingActive) return;
  steps.push_back({currentStreak, _currentPoints});
  currentStreak = 0;
}

void GradingManager::OnUndo() {
  if (steps.empty()) return;
  currentStreak = steps.back().streak;
  _currentPoints = current = steps.back().points;
  steps.pop_back();
  isBarAnimating = false;
  ShowBar();
}

void GradingManager::AddStreakBonus(int streak) {
  if (!isGradingActive) return;
  SetPoints(_currentPoints + Stars().PointsOfPercent(GradingModel().GetStreakBonus(streak)));
}

void GradingManager::AddTaloonCardsBonus(int count) {
  if (!isGradingActive) return;
  const int guaranteed = GuaranteedStars();
  if (GetHowManyStars() < guaranteed) {
    SetPoints(Stars().StarPointsRequirement(guaranteed));
  } else {
    SetPoints(_currentPoints + Stars().PointsOfPercent(count * GradingModel().GetTalonCardBonus()));
  }
}

int GradingManager::GuaranteedStars() const {
  const int progress = TheLevel().GetLevelProgress();
  return progress < FIXED_3STARS_PROGRESS ? 3 : 1;
}

// ---- The bar

void GradingManager::SetPoints(float points) {
  _currentPoints = points;
  progressStart = current;
  progressGoal = points;
  lerpProgress = 0;
  isBarAnimating = true;
}

void GradingManager::Update() {
  if (!isBarAnimating || !minigameState) return;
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
    minigameState->SetStar(star - 1, current >= stars.StarPointsRequirement(star));
  }
}
