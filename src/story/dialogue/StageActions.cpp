/*
 * Runs the nodes that change the stage: questions, pauses, transitions, titles, backgrounds and
 * things. Those with a Preform must see to it that their completion is called, either directly or
 * through a callback passed to the stage, a timer or the effects manager. Its number tells which
 * edge the dialogue takes; a choice gives the place of the answer, and the other calls made here
 * give 0. Nodes with Play just hand their fields on and have no completion to call.
 */
#include "story/dialogue/StageActions.h"

#include <fmt/format.h>

#include "engine/Timer.h"
#include "library/StringExtensions.h"
#include "presentation/ScreenEffectsManager.h"
#include "screens/StateMachineManager.h"
#include "story/NotebookManager.h"
#include "story/dialogue/DialogueStateConnector.h"
#include "story/dialogue/DialogueTransitions.h"
#include "story/dialogue/SimpleChoiceDialogue.h"

DESCRIBE(DialogueEngine::ChoiceAction, choices)
DESCRIBE(DialogueEngine::DelayAction, delay)
DESCRIBE(DialogueEngine::Transition, action, transition, duration)
DESCRIBE(DialogueEngine::CustomTransition, movement, duration, textureName, colorHexa, distort,
    tween, startAlpha, endAlpha, useCustomMovementCutOff, startCutoff, endCutoff)
DESCRIBE(DialogueEngine::TitleText, action, text, duration, waitUntilEnds)
DESCRIBE(DialogueEngine::ChangeBackground, background)
DESCRIBE(DialogueEngine::SetImageBackground, background, spriteName)
DESCRIBE(DialogueEngine::ElementPresentation, movement, objectName, spriteName, text, position,
    textYpos, scale, textScale, isFront)
DESCRIBE(DialogueEngine::Object, action, spawnPosition, scale, elementName, offsetFromElement, name,
    isUI)
DESCRIBE(
    DialogueEngine::MoveObject, objectName, pos, posTween, rot, rotTween, scale, scaleTween, time)
DESCRIBE(DialogueEngine::FullScreenSprite, spriteId, movement)
DESCRIBE(DialogueEngine::TVEffectAction, fadeEffectTime, movement)
DESCRIBE(DialogueEngine::SkipEnable, enable)
DESCRIBE(DialogueEngine::StartNewGamePlus)
DESCRIBE(DialogueEngine::FurnitureChoice, furnitureName)
DESCRIBE(DialogueEngine::PhoneNumberChoice, numbers)

namespace DialogueEngine {

// ---- Questions and pauses

void ChoiceAction::Preform(Completion completion) {
  // Without answers nobody could click, so the dialogue goes on along edge 0.
  if (choices.empty()) return completion(0);
  // Reset for a node that is performed again, since its clicks would be ignored otherwise.
  clicked = false;
  onFinish = std::move(completion);
  // The comma always separates, so an answer can't contain one.
  Stage().simpleChoice->SpawnChoices(StringExtensions::SplitToList(choices, ','),
      Callback<int>(*this, &ChoiceAction::OnChoiceClicked));
}

void ChoiceAction::OnChoiceClicked(int choice) {
  // The first click counts; a second one, on the same or another answer, is dropped.
  if (std::exchange(clicked, true)) return;
  // SimpleChoiceDialogue clears its answers right after this callback returns. If onFinish ran at
  // once and the next node were a choice too, its new answers would be cleared with the old. The
  // timer of 0 s lets Clear go first.
  After(0, ::Action(*this, [this, choice] { onFinish(choice); }));
}

std::vector<std::string> ChoiceAction::ExportData() const {
  std::vector<std::string> texts = StringExtensions::SplitToList(choices, ',');
  // "Yes,No" becomes "0.Yes" and "1.No". The split is the one Preform uses, so the numbers are
  // those that OnChoiceClicked passes on.
  for (size_t i = 0; i < texts.size(); ++i) texts[i] = fmt::format("{}.{}", i, texts[i]);
  return texts;
}

void DelayAction::Preform(Completion completion) {
  // The completion is captured by the callback, so this node needs no field for it.
  After(delay, ::Action(*this, [completion] { completion(0); }));
}

// ---- What covers the scene

void Transition::Preform(Completion completion) {
  Stage().UseTransition(
      transition, action, ::Action(*this, [completion] { completion(0); }), duration);
}

void CustomTransition::Preform(Completion completion) {
  // Unless the node brings its own cutoffs, the direction sets them: Show runs from 0 to 1, Hide
  // from 1 to 0. The fields themselves are overwritten, so their old values are gone afterwards.
  if (!useCustomMovementCutOff) {
    startCutoff = movement == Movement::Show ? 0 : 1;
    endCutoff = 1 - startCutoff;
  }
  // The completion goes to the effects manager, which has to call it for the dialogue to go on.
  Manager::Get<ScreenEffectsManager>()->CustomTransitionEffect(duration, textureName, colorHexa,
      startCutoff, endCutoff, startAlpha, endAlpha, distort, tween, std::move(completion));
}

void TitleText::Preform(Completion completion) {
  // When the completion comes is up to the stage, which gets both duration and waitUntilEnds for
  // it.
  Stage().ShowTitleText(Translated(text), action, ::Action(*this, [completion] { completion(0); }),
      duration, waitUntilEnds);
}

std::vector<std::string> TitleText::ExportData() const {
  // Hiding brings no new words, so there is no text to export.
  return action == Movement::Show ? std::vector{text} : std::vector<std::string>();
}

void ChangeBackground::Play() { Stage().BackgroundAction(background, {}); }

void SetImageBackground::Play() {
  // Differs from ChangeBackground in the options alone: the background named here also gets a
  // picture.
  Stage().BackgroundAction(background, {.spriteName = spriteName});
}

void FullScreenSprite::Play() { Stage().ShowFullScreenSprite(spriteId, movement); }

void TVEffectAction::Play() {
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  movement == Movement::Show ? effects.FadeInTVEffects(fadeEffectTime)
                             : effects.FadeOutTVEffects(fadeEffectTime);
}

// ---- Things

void ElementPresentation::Play() {
  // The title is translated here, so the stage receives words that are ready to show.
  Stage().ShowObjectPresentation(objectName, spriteName, Translated(text), position, textYpos,
      scale, textScale, movement, isFront);
}

void Object::Play() {
  Stage().SpawnObject(name, elementName, spawnPosition, offsetFromElement, scale, action, isUI);
}

void MoveObject::Play() {
  Stage().MoveObject(objectName, pos, rot, scale, time, posTween, rotTween, scaleTween);
}

// ---- The game around it

void SkipEnable::Play() { Stage().ShowSkip(enable == Movement::Show); }

// EraseAccountState is pushed by the callback that goes along with MainHubState, not by this
// method directly.
void StartNewGamePlus::Preform(Completion completion) {
  TheScreens().EnqueueState(
      "MainHubState", TheScreens().Do([] { TheScreens().PushState("EraseAccountState"); }), 0);
  // Whatever the completion runs before it returns still sees the closed tasks. Clearing them
  // first would change what those nodes find.
  completion(0);
  Manager::Get<NotebookManager>()->closedTasks.clear();  // when the rest of the dialogue has run
}

}  // namespace DialogueEngine
