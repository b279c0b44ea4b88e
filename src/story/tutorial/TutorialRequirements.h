#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"

// What must hold before a tutorial may start. Some kinds can't tell everywhere: there they leave
// the answer as it was.
class TutorialRequirementObject : public Asset {
  COMPONENT(TutorialRequirementObject, Asset)

 public:
  virtual void Init() { isRequirementFulfilled = false; }
  virtual void TryToFulfillRequirement() = 0;
  virtual const std::string* Level() const { return nullptr; }  // the only one in which it holds

  bool isRequirementFulfilled = false;
};

// ---- Where the player is

class TutorialLevelRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialLevelRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
  const std::string* Level() const override { return &levelName; }
  std::string levelName;
};

class TutorialNotThisLevelRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialNotThisLevelRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
  std::string levelName;
};

class TutorialOnAnyOfThoseLevelsRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialOnAnyOfThoseLevelsRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
  std::vector<std::string> levelNames;
};

// The first part of the level's name has this in it: "tut" of "tut0_noCheater".
class TutorialSpecialMechanicsRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialSpecialMechanicsRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
  std::string mechanicId;
};

class TutorialIsMinigameRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialIsMinigameRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
};

// He is in the garden, and nothing lies above it.
class TutorialWateringRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialWateringRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
};

// ---- What lies on the table

class TutorialCardNumberRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialCardNumberRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
  int numberOfCards = 0;  // on the board
};

class TutorialIsTalonEmptyRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialIsTalonEmptyRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
};

class TutorialIsWindCardOnPileRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialIsWindCardOnPileRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;  // it is drawn next
};

class TutorialNoMatchingCardRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialNoMatchingCardRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
};

class TutorialNotWonRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialNotWonRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
};

// One cut would take all cards, or the trowel would find a single stack.
class TutorialIsWinningWithBoosterRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialIsWinningWithBoosterRequirement, TutorialRequirementObject)
 public:
  enum class BoosterType { Scissors, Shovel };

  void TryToFulfillRequirement() override;
  BoosterType boosterType = BoosterType::Scissors;
};
NAMES(TutorialIsWinningWithBoosterRequirement::BoosterType, Scissors, Shovel)

// ---- How the player is doing

class TutorialStreakRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialStreakRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;  // one card is missing
  int streakValue = 0;                      // not asked
};

class TutorialNumberOfErrorsRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialNumberOfErrorsRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
  int maxNumberOfErrors = 0;  // cards that he has overlooked in this level
};

class TutorialNoMoneyRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialNoMoneyRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;  // for the next level
};

class TutorialQuestNumberRequirement : public TutorialRequirementObject {
  COMPONENT(TutorialQuestNumberRequirement, TutorialRequirementObject)
 public:
  void TryToFulfillRequirement() override;
  std::string currentEpisodeName;  // of a task that the notebook offers
};
