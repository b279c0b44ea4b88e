#pragma once

#include <string>

#include "engine/Content.h"

class AnimatorVariable;
class BoardCard;
class BoosterItem;
class Vector3Variable;

// Something that a tutorial does: when it is chosen, when it opens, or when the player taps where
// it points.
class TutorialActionObject : public Asset {
  COMPONENT(TutorialActionObject, Asset)

 public:
  virtual void TutorialAction() = 0;

  void Initialize() { wasButtonClicked = false; }
  void InteractableAreaAction();  // once, until it is initialised again
  void ClickButton();             // the button that the tap stands for gives way

  bool IsButtonType = false;
  Ref<AnimatorVariable> buttonAnimator;  // of that button

 private:
  bool wasButtonClicked = false;
};

// The card that the tutorial on the screen points at.
class BoardCardAsset : public Asset {
  COMPONENT(BoardCardAsset, Asset)

 public:
  Ref<BoardCard> boardCard;
};

// ---- On the table

class TutorialCollectCardAction : public TutorialActionObject {
  COMPONENT(TutorialCollectCardAction, TutorialActionObject)
 public:
  void TutorialAction() override;
  Ref<BoardCardAsset> boardCardAsset;
};

class TutorialPressTalonAction : public TutorialActionObject {
  COMPONENT(TutorialPressTalonAction, TutorialActionObject)
 public:
  void TutorialAction() override;
};

// ---- Boosters

// Shows the button of a booster that has been hidden so far.
class TutorialBoosterEnableAction : public TutorialActionObject {
  COMPONENT(TutorialBoosterEnableAction, TutorialActionObject)
 public:
  void TutorialAction() override;
  Ref<BoosterItem> booster;
};

// Uses a booster that the player owns. A lesson never spends coins: without one it only explains.
class TutorialBoosterAction : public TutorialActionObject {
  COMPONENT(TutorialBoosterAction, TutorialActionObject)
 public:
  void TutorialAction() override;

 private:
  virtual const char* BoosterId() const = 0;
};

class TutorialNewTalonAction : public TutorialBoosterAction {
  COMPONENT(TutorialNewTalonAction, TutorialBoosterAction)
  const char* BoosterId() const override { return "ADDITIONAL_CARDS"; }
};
class TutorialScissorsAction : public TutorialBoosterAction {
  COMPONENT(TutorialScissorsAction, TutorialBoosterAction)
  const char* BoosterId() const override { return "SCISSORS"; }
};
class TutorialShovelAction : public TutorialBoosterAction {
  COMPONENT(TutorialShovelAction, TutorialBoosterAction)
  const char* BoosterId() const override { return "SHOVEL"; }
};
class TutorialUndoAction : public TutorialBoosterAction {
  COMPONENT(TutorialUndoAction, TutorialBoosterAction)
  const char* BoosterId() const override { return "UNDO"; }
};
class TutorialWildCardAction : public TutorialBoosterAction {
  COMPONENT(TutorialWildCardAction, TutorialBoosterAction)
  const char* BoosterId() const override { return "WILD_CARD"; }
};

// ---- In the garden. What opens another screen does so when the tutorial's has closed.

class TutorialShowWateringButtonAction : public TutorialActionObject {
  COMPONENT(TutorialShowWateringButtonAction, TutorialActionObject)
 public:
  void TutorialAction() override;
};

class TutorialWateringAction : public TutorialActionObject {
  COMPONENT(TutorialWateringAction, TutorialActionObject)
 public:
  void TutorialAction() override;
};

class TutorialOpenNotebookAction : public TutorialActionObject {
  COMPONENT(TutorialOpenNotebookAction, TutorialActionObject)
 public:
  void TutorialAction() override;
  Ref<AnimatorVariable> questButtonVariable;
};

class TutorialStartQuestAction : public TutorialActionObject {
  COMPONENT(TutorialStartQuestAction, TutorialActionObject)
 public:
  void TutorialAction() override;
  std::string episodeId;  // of the task
};

class TutorialBlockTaskAction : public TutorialActionObject {
  COMPONENT(TutorialBlockTaskAction, TutorialActionObject)
 public:
  void TutorialAction() override;
  bool shouldLock = false;
  std::string id;  // of the task
};

// The star of the first win flies to its counter, and the second story begins.
class TutorialStartDialogueAction : public TutorialActionObject {
  COMPONENT(TutorialStartDialogueAction, TutorialActionObject)
 public:
  void TutorialAction() override;
  std::string dialogueName;  // not asked: the player's way knows which one comes
  Ref<Vector3Variable> starPosition;
};
