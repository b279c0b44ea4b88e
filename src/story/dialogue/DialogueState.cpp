/*
 * Ties the dialogue screen to the StoryManager: Fill hands over the stage first and then starts
 * the dialogue named in the start parameter, and taps and skips are passed straight on.
 */
#include "story/dialogue/DialogueState.h"

#include "engine/Camera.h"
#include "story/StoryManager.h"

DESCRIBE(DialogueState, OnClick, SkipAction)

void DialogueState::Fill(DialogueStateConnector& ui) {
  StoryManager& story = *Manager::Get<StoryManager>();
  story.InitializeCanvas(ui);
  story.StartDialog(startParam->dialogue, startParam->toBlur);
}

void DialogueState::OnClick() { Manager::Get<StoryManager>()->OnClick(); }
void DialogueState::SkipAction() { Manager::Get<StoryManager>()->SkipAction(); }

StartParameterPtr DialogueState::Sample() {
  return std::make_shared<DialogueStateParameter>("play", Camera::Main());
}
