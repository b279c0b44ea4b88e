#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Hold.h"
#include "player/Lesson.h"
#include "screens/State.h"
#include "story/tutorial/TutorialActions.h"
#include "story/tutorial/TutorialRequirements.h"

class GameEvent;
class Vector3Variable;

namespace Tutorial {

// Of the hole in the dark.
enum class Shape { CIRCLE, BUTTON, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT, RECTANGLE };
NAMES(Shape, CIRCLE, BUTTON, WHOLE_SCREEN_DARK, WHOLE_SCREEN_BRIGHT, RECTANGLE)

// WIN shows the stars, CARD closes when the level is won, DECORATION keeps the choice of a look.
enum class TutorialType { QUEST, CARD, TALON, PILE, DECORATION, WIN, OTHER };
NAMES(TutorialType, QUEST, CARD, TALON, PILE, DECORATION, WIN, OTHER)

// What the hole and the arrow are at: a card that fits, one under a vine, the place that
// `targetPosition` holds, or a card that fits and lies on a special one.
enum class PositionType { MATCHING_CARD, VINE_CARD, SCRIPTABLE_OBJECT, MATCHING_CARD_ON_SPECIAL };
NAMES(PositionType, MATCHING_CARD, VINE_CARD, SCRIPTABLE_OBJECT, MATCHING_CARD_ON_SPECIAL)

}  // namespace Tutorial

// What a tutorial points at, and what a tap there does. Places are in world units.
struct TutorialView {
  Tutorial::Shape maskShape = Tutorial::Shape::CIRCLE;
  float holeSize = 0;  // pixels of a screen of 1920 x 1080
  Tutorial::TutorialType tutorialShadingType = Tutorial::TutorialType::OTHER;
  Vec2 tutorialBlendeOffset{0};  // of the hole
  bool shouldShowArrow = false;
  Tutorial::PositionType arrowAndBlendePositionType = Tutorial::PositionType::SCRIPTABLE_OBJECT;
  Vec2 arrowOffset{0};
  float arrowRotation = 0;  // degrees
  Ref<Vector3Variable> targetPosition;
  std::vector<std::unique_ptr<TutorialActionObject>> interactablePlaceActions;
};

// What follows when the player has tapped: the same without words.
struct TutorialStep : TutorialView {
  RECORD(TutorialStep)

  bool stopsTimeDuringStep = false;  // no time is stopped yet
};

// One tutorial, as a designer writes it; docs/tutorials.md shows how. The TutorialManager chooses
// it, the TutorialState shows it.
class TutorialObject : public Lesson, public TutorialView {
  COMPONENT(TutorialObject, Lesson)

 public:
  void Validate() const override;

  bool isDone() const override;  // the player has had it; the device remembers that
  void SetDone();
  std::string ConnectedLevel() const override;

  void Init();  // it may be shown, and its requirements begin anew
  void FulfillRequirements();
  bool AreRequirementsFulfilled(const GameEvent* event) const;
  void OnAwakeActions();
  void OnTutorialStarted();
  void FinishTutorial(bool shouldClose);  // the server hears of it
  void Close();

  // While it is open, the card game takes no taps but the one that it asks for.
  void DisableInput();
  void EnableInput();

  std::string tutorialId;  // the server knows it by this name
  std::string tutorialTextKey;
  Vec2 popupLocation{0};           // of the words, from the middle of the screen, in art units
  bool isOKButtonVisible = false;  // the player reads, and taps on OK instead of the hole
  bool isOnDialogueCanvas = false;
  Ref<GameEvent> gameEventToReact;  // none: the garden has opened
  float delay = 0;                  // seconds
  UIStateCanvas canvas = UIStateCanvas::OverlayCanvas;
  int priority = 0;                           // the highest comes first
  bool isImmediatelyClosingTutorial = false;  // once is enough
  bool isInfiniteTutorial = false;            // again and again, until the level of this name
  std::string tutorialNameToFinish;
  std::vector<std::unique_ptr<TutorialRequirementObject>> requirementsToStartTutorial;
  std::vector<std::unique_ptr<TutorialActionObject>> awakeActions;  // as soon as it is chosen
  std::vector<std::unique_ptr<TutorialActionObject>> startActions;  // when it opens
  std::vector<TutorialStep> steps;

  bool wasShownAlready = false;  // in this run, and it is not done
  bool isTutorialOpened = false;

 private:
  Hold inputLock;
};
