/*
 * Passes the settings of garden and notebook nodes on, either to the GardenManager or to the
 * stage. Nodes with Preform give their completion away, and whoever receives it decides when the
 * story goes on; nodes with Play only start their effect and have no completion to give.
 */
#include "story/dialogue/GardenActions.h"

#include "story/GardenManager.h"
#include "story/dialogue/DialogueStateConnector.h"

DESCRIBE(DialogueEngine::ElementFocus, movement, element, time, amount, tween)
DESCRIBE(DialogueEngine::CameraShakeNode, duration, maxXOffset, maxYOffset, frequency, smoothing,
    fadeOut, vibrations, fadeEaseType)
DESCRIBE(DialogueEngine::ChangeGardenSetup, setupName, appearance, time)
DESCRIBE(DialogueEngine::ChangeGarden, gardenId)
DESCRIBE(DialogueEngine::Decotarion, id, group, action, appearance, time, onTop)
DESCRIBE(DialogueEngine::ClickebleObject, element, title, offset, angle)
DESCRIBE(DialogueEngine::BlinkingObject, element)
DESCRIBE(DialogueEngine::NewTask, move, taskId)

namespace DialogueEngine {

// Dereferenced at once, so a GardenManager has to exist before one of these nodes plays.
static GardenManager& Garden() { return *Manager::Get<GardenManager>(); }

void ElementFocus::Preform(Completion completion) {
  // Going back needs no target: element and amount count only when the view goes nearer.
  if (movement == Movement::Hide) return Garden().Unfocus(tween, time, std::move(completion));
  Garden().FocusOnElement(element, tween, time, amount, std::move(completion));
}

void CameraShakeNode::Preform(Completion completion) {
  Garden().Shake(duration, maxXOffset, maxYOffset, frequency, smoothing, fadeOut, fadeEaseType,
      vibrations, std::move(completion));
}

// The manager gets the time but no completion, so this node can't tell when the change is over.
void ChangeGardenSetup::Play() { Garden().ChangeBackground(setupName, appearance, time); }

void ChangeGarden::Preform(Completion completion) {
  Garden().ChangeGarden(gardenId, std::move(completion));
}

void Decotarion::Preform(Completion completion) {
  Stage().ShowDecotarion(id, group, action, appearance, time, onTop, std::move(completion));
}

void ClickebleObject::Preform(Completion completion) {
  // The title is translated here, so the stage receives text ready to show, while ExportData gives
  // it untranslated.
  Stage().ActivateClickableObject(element, Translated(title), offset, angle, std::move(completion));
}

void BlinkingObject::Preform(Completion completion) {
  Stage().ActivateBlinkingObject(element, std::move(completion));
}

void NewTask::Play() {
  // Hiding takes no taskId, so the one set in the node matters only for Movement::Show.
  move == Movement::Show ? Stage().ShowNewTask(taskId) : Stage().HideNewTask();
}

}  // namespace DialogueEngine
