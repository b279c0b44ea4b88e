/*
 * Carries out the nodes about people. Whoever appears, leaves or changes pose does so through
 * dialog, while held things, clouds and the bubble go straight to the stage. Speaking uses both,
 * and is the one node here that receives a completion.
 */
#include "story/dialogue/PeopleActions.h"

#include "story/dialogue/DialogTraverser.h"
#include "story/dialogue/DialogueStateConnector.h"
#include "story/dialogue/SpeechBubble.h"

DESCRIBE(DialogueEngine::SpeakAction, who, say, pose, barsHeight, side)
DESCRIBE(DialogueEngine::MoveAction, move, pose, side, who, barsHeight)
DESCRIBE(DialogueEngine::PoseAction, pose, who)
DESCRIBE(DialogueEngine::CharacterObject, action, who, name, position)
DESCRIBE(DialogueEngine::CloudeNode, movement, cloudName, spriteName, side, scale,
    useCustomPosition, position, isFlipped)
DESCRIBE(DialogueEngine::ControllSpeachBubble, move)

namespace DialogueEngine {

void SpeakAction::Preform(Completion completion) {
  // The base class takes over the completion before anything is shown; it has been moved away, so
  // the lines below can't use it.
  ClickedAction::Preform(std::move(completion));
  // The speaker must stand at his side before SetCharFront brings that side forward.
  dialog->ActivateCharacter(who, pose, barsHeight, side);
  Stage().SetCharFront(side);
  Stage().dialogueBubble->ShowText(who, side, Spoken(say));
}

void MoveAction::Play() {
  // Leaving goes by side alone: who, pose and barsHeight are not read.
  if (move == Movement::Hide) return dialog->DeactivateCharacter(side);
  dialog->ActivateCharacter(who, pose, barsHeight, side);
}

void PoseAction::Play() { dialog->ChangeCharacterPose(who, pose); }

void CharacterObject::Play() { Stage().AttachObjectToChar(who, name, position, action); }

void CloudeNode::Play() {
  Stage().ShowCloud(
      cloudName, spriteName, isFlipped, useCustomPosition, position, side, scale, movement);
}

void ControllSpeachBubble::Play() {
  move == Movement::Show ? Stage().dialogueBubble->Show() : Stage().dialogueBubble->Hide();
}

}  // namespace DialogueEngine
