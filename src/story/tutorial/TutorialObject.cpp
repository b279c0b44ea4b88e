/*
 * Keeps the state of one tutorial from its choice to its end. Init clears the flags and latches,
 * FulfillRequirements asks each requirement, and AreRequirementsFulfilled reads the answers, so
 * they have to run in that order. OnAwakeActions and OnTutorialStarted set off the actions, and
 * FinishTutorial either closes the tutorial or only marks it as shown. What outlasts the run is
 * one number in the preferences, which SetDone writes and isDone reads.
 */
#include "story/tutorial/TutorialObject.h"

#include <algorithm>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/GameEvent.h"
#include "framework/PositionVariables.h"
#include "game/MinigameManager.h"
#include "net/NetworkManager.h"
#include "story/StoryManager.h"

DESCRIBE_RECORD(TutorialStep, stopsTimeDuringStep, maskShape, holeSize, tutorialShadingType,
    tutorialBlendeOffset, shouldShowArrow, arrowAndBlendePositionType, arrowOffset, arrowRotation,
    targetPosition, interactablePlaceActions)
OPTIONAL(TutorialStep, targetPosition)
DESCRIBE(TutorialObject, tutorialId, tutorialTextKey, popupLocation, isOKButtonVisible,
    isOnDialogueCanvas, gameEventToReact, delay, canvas, priority, isImmediatelyClosingTutorial,
    isInfiniteTutorial, tutorialNameToFinish, maskShape, holeSize, tutorialShadingType,
    tutorialBlendeOffset, shouldShowArrow, arrowAndBlendePositionType, arrowOffset, arrowRotation,
    targetPosition, requirementsToStartTutorial, interactablePlaceActions, awakeActions,
    startActions, steps)
OPTIONAL(TutorialObject, gameEventToReact, targetPosition)

static std::string DoneKey(const TutorialObject& tutorial) {
  // The id is part of the key, so a tutorial whose id is changed no longer finds its old record.
  return "Tutorial.DoneTutorial" + tutorial.tutorialId;
}

void TutorialObject::Validate() const {
  const auto require = [](bool holds, const char* otherwise) {
    if (!holds) throw std::runtime_error(otherwise);
  };
  require(!tutorialId.empty(), "A tutorial needs an id");
  // An empty list would count as fulfilled, because all_of is true when there is nothing to test.
  require(!requirementsToStartTutorial.empty(), "There are no requirements to start tutorial");
  require(!interactablePlaceActions.empty() || isOKButtonVisible,
      "There are no interactable actions, and no OK button");
  require(maskShape != Tutorial::Shape::WHOLE_SCREEN_DARK || isOKButtonVisible,
      "Nobody finds out of the dark without an OK button");
}

bool TutorialObject::isDone() const {
  return App::Current().preferences().GetInt(DoneKey(*this)) == 1;
}

void TutorialObject::SetDone() {
  App::Current().preferences().SetInt(DoneKey(*this), 1);
  App::Current().preferences().SaveInBackground();
}

std::string TutorialObject::ConnectedLevel() const {
  // The first requirement that names a level decides. A list of allowed levels names none, so it
  // is passed over.
  for (const auto& requirement : requirementsToStartTutorial) {
    if (const std::string* level = requirement->Level()) return *level;
  }
  return "";
}

// ---- Its way: chosen, open, closed

void TutorialObject::Init() {
  if (isDone()) return;
  wasShownAlready = isTutorialOpened = false;
  // Without the reset, the latch of an earlier showing would swallow these actions. awakeActions
  // don't need it, since OnAwakeActions calls TutorialAction directly.
  for (const auto& action : interactablePlaceActions) action->Initialize();
  for (const auto& action : startActions) action->Initialize();
  for (const auto& requirement : requirementsToStartTutorial) requirement->Init();
}

void TutorialObject::FulfillRequirements() {
  for (const auto& requirement : requirementsToStartTutorial) {
    requirement->TryToFulfillRequirement();
  }
}

bool TutorialObject::AreRequirementsFulfilled(const GameEvent* event) const {
  // Events are compared by identity, and a null event matches only a tutorial without
  // gameEventToReact.
  return event == gameEventToReact.Get() &&
         std::ranges::all_of(requirementsToStartTutorial,
             [](const auto& requirement) { return requirement->isRequirementFulfilled; });
}

void TutorialObject::OnAwakeActions() {
  for (const auto& action : awakeActions) action->TutorialAction();
}

void TutorialObject::OnTutorialStarted() {
  Log("Started tutorial: " + tutorialId);
  isTutorialOpened = true;
  for (const auto& action : startActions) action->InteractableAreaAction();
}

void TutorialObject::FinishTutorial(bool shouldClose) {
  Manager::Get<NetworkManager>()->SendTutorialFinished(tutorialId);
  // If neither flag is set, the tutorial isn't closed here and nothing is stored as done; it only
  // counts as shown in this run.
  if (isImmediatelyClosingTutorial || shouldClose) return Close();
  wasShownAlready = true;
}

void TutorialObject::Close() {
  isTutorialOpened = false;
  // An ordinary tutorial is done the first time it closes. An infinite one closed in any level but
  // tutorialNameToFinish stays undone, so Init can make it ready again.
  if (!isInfiniteTutorial || TheLevel().levelName == tutorialNameToFinish) SetDone();
}

// ---- Locks

void TutorialObject::DisableInput() {
  inputLock = TheLevel().LockInput(BlockInputType::All);
  if (tutorialShadingType == Tutorial::TutorialType::DECORATION) {
    Manager::Get<StoryManager>()->SetDecorationEventEaterActive(true);
  }
}

void TutorialObject::EnableInput() {
  inputLock = nullptr;
  // This tests the same field as DisableInput, so the type must not change between the two calls,
  // or the event eater would stay on.
  if (tutorialShadingType == Tutorial::TutorialType::DECORATION) {
    Manager::Get<StoryManager>()->SetDecorationEventEaterActive(false);
  }
}
