#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "framework/Manager.h"
#include "protocol/MessageTypes.h"

class InitialData;
class StarsObtainedEvent;

enum class SagaNodeType { Wheel, LevelLocked, LevelUnlocked, Masters };
NAMES(SagaNodeType, Wheel, LevelLocked, LevelUnlocked, Masters)
enum class SagaWheelType { Done, Locked, Active };

// A place on the way through all levels.
struct SagaNode {
  SagaNodeType sagaNodeType = SagaNodeType::LevelLocked;
  // Counts from 0. A wheel stands before that level, the masters' gate behind the last one.
  int levelNumber = 0;
  int stars = 0;  // the most that the player has won there
  SagaWheelType wheelLockedType = SagaWheelType::Locked;
};

// The map of all levels: the way that the player has come, with his stars, and what lies before
// him. As a rule he plays the newest level, but he can choose any that he has won before.
class SagaManager : public Manager {
  COMPONENT(SagaManager, Manager)

 public:
  void Init() override;

  // ---- At the start of the game
  void AssignWheelLevels(InitialData& data);
  void AskForSaga();  // the stars of all levels

  bool IsSagaAvailable() const { return !sagaNodes.empty(); }

  // ---- The level that the player plays next, or is playing
  int selectedLevel() const;
  const SagaNode* currentSagaNode() const;  // null without a map
  int previousIndexOfScroll() const;        // where that is in sagaNodes
  int GetNumberOfStars() const;             // that he had won there before
  bool HasAllStars() const { return GetNumberOfStars() == 3; }
  bool IsOnTopOfSaga() const;                  // it is the newest one
  bool IsSelectedLevelFinishingLevel() const;  // there is none: he stands at the masters' gate
  void SetCurrentSagaNode(const SagaNode& sagaNode);  // a level that he has won, or the newest
  void SetSagaWithDevSettings(int currentLevelNode);

  // ---- A level is won: what lies behind it opens, but the player stays there until the server
  // knows of it.
  void UpdateSagaNode(int starsAmount);
  void UpdateSagaAfterTrueWin();
  void OnWheelSpinFinished();

  std::vector<SagaNode> sagaNodes;  // from the top of the map to the first level
  int topSagaNodeIndex = 0;  // among them, how far the player can go: the newest level, or the gate
  int previouslyCollectedStars = 0;  // those of the level last won, before he won it again
  int currentStarsDifference = 0;    // and how many more they are now

  std::vector<int> wheelLevels;  // before which the map has a wheel of fortune, each once

 private:
  void GetSaga(const messages::GetLevelsGradingResponse& answer);
  void FillSagaNodes(const std::vector<int32_t>& grading);  // see rules/LevelStars.h
  void OnStarsObtained(StarsObtainedEvent& won);
  void UnlockNextLevelNode(int from);
  int FindLevelNode(int level) const;  // its place in sagaNodes, also that of the gate
  void SelectLevel(int level);
  void UpdateStanding() const;

  struct Win {
    int level, stars;
  };
  std::optional<Win> untoldWin;  // the server doesn't know of it yet
};
