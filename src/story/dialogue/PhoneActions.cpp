/*
 * Runs the phone nodes of a dialogue by passing their fields to Stage(). The call, e-mail and
 * messenger nodes keep the completion they are given and call it with 0 once their part is over.
 * For a call that moment comes from a timer, for a conversation from the clicks, and for popups
 * being hidden from the stage's callback. The three telephone frame nodes pass their fields on in
 * Play and hold no completion of their own.
 */
#include "story/dialogue/PhoneActions.h"

#include <algorithm>

#include "library/StringExtensions.h"
#include "story/dialogue/Character.h"
#include "story/dialogue/DialogTraverser.h"
#include "story/dialogue/DialogueStateConnector.h"
#include "story/dialogue/DialogueTransitions.h"

DESCRIBE(DialogueEngine::TelephonePopupShowHide, who)
DESCRIBE(DialogueEngine::EmailPopupShowHide, from, title, text, movement)
DESCRIBE(DialogueEngine::MessengerPopupShowHide, from, text, movement)
DESCRIBE(DialogueEngine::TelephoneFrameShowHide, movement, bgName)
DESCRIBE(DialogueEngine::TelephoneFrameMove, time, procentage, ease)
DESCRIBE(DialogueEngine::TelephoneBackgroundChange, bgName, background, movement)

namespace DialogueEngine {

// ---- A call

void TelephonePopupShowHide::Preform(Completion completion) {
  // The state is reset and an old timer cancelled first, so a node that is performed again starts
  // a full new call.
  constexpr float tick = 0.5f;
  finished = false;
  elapsed = 0;
  onFinish = std::move(completion);
  Stage().ShowTelephonePopup(dialog->GetCharacter(who), who);
  _update.Cancel();
  _update = Every(tick, ::Action(*this, [this] {
    elapsed += tick;
    Tick();
  }));
}

void TelephonePopupShowHide::Tick() {
  // With ticks of 0.5 s, the seventh is the first to reach 3.5 s and can end the call. A
  // background that takes longer keeps it ringing until the first tick after it is ready.
  constexpr float shortestCall = 3.5f;  // seconds
  // When the dialogue is already over, the timer stops without calling onFinish, so nothing more
  // of it is run.
  if (dialog->isDialogFinished) return _update.Cancel();

  const Ref<DBackground> background = Stage().backgroundObject;
  // Having no background object counts as ready, otherwise such a call would ring forever.
  const bool isReady = !background || background->IsBackgroundReady();
  if (finished || !isReady || elapsed < shortestCall) return;
  finished = true;
  _update.Cancel();
  Stage().HideTelephonePopup(::Action(*this, [this] {
    // The background is applied once the popup is gone and before onFinish, so the next node
    // starts on the new scene. It is fetched again because the stage may hold another one by now.
    if (const Ref<DBackground> shown = Stage().backgroundObject) shown->ApplyBackground();
    onFinish(0);
  }));
}

// ---- An e-mail

void EmailPopupShowHide::Preform(Completion completion) {
  ClickedAction::Preform(std::move(completion));
  if (movement == Movement::Hide) {
    // Hiding takes no click, so the stage's callback finishes the node here. When showing, this
    // method leaves onFinish alone.
    return Stage().HideEmailPopup(::Action(*this, [this] { onFinish(0); }));
  }
  Stage().ShowEmailPopup(dialog->GetCharacter(from), from, title, Spoken(text));
}

// ---- A conversation

// Each message once, at its first place.
static std::vector<std::string> SplitMessages(const std::string& text) {
  std::vector<std::string> messages;
  for (const std::string& message : StringExtensions::SplitToList(text, ';')) {
    const bool isBlank = message.find_first_not_of(" \t\r\n") == message.npos;
    // Texts are compared exactly and kept untrimmed: "a;b;a; " gives "a" and "b", but " a" would
    // count as a third message.
    if (!isBlank && std::ranges::find(messages, message) == messages.end()) {
      messages.push_back(message);
    }
  }
  return messages;
}

void MessengerPopupShowHide::Preform(Completion completion) {
  ClickedAction::Preform(std::move(completion));
  // Both are reset before the branch, so nothing of an earlier run is left when the node is
  // performed again.
  currentMessageIndex = 0;
  messages.clear();
  if (movement == Movement::Hide) {
    return Stage().HideMessengerPopup(::Action(*this, [this] { onFinish(0); }));
  }
  character = dialog->GetCharacter(from);
  messages = SplitMessages(Spoken(text));
  // Blank text ends the node before a popup opens. It also keeps ShowNextMessage from reading an
  // empty list.
  if (messages.empty()) return onFinish(0);
  Stage().ShowMessengerPopup(character.Get(), from);
  ShowNextMessage();
}

void MessengerPopupShowHide::OnClick() {
  // While hiding, messages is empty, so a click would otherwise call onFinish before the popup is
  // gone.
  if (movement == Movement::Hide) return;
  // Preform has already shown the first message. With two messages, the first click shows the
  // second and the next click finishes.
  currentMessageIndex < messages.size() ? ShowNextMessage() : onFinish(0);
}

void MessengerPopupShowHide::ShowNextMessage() {
  // Callers must make sure that a message is left, since the index is not checked here.
  Stage().ShowMessengerMessage(messages[currentMessageIndex++], character.Get());
}

// ---- Two places at once

void TelephoneFrameShowHide::Play() { Stage().ShowTelephone(bgName, movement); }
void TelephoneFrameMove::Play() { Stage().MoveTelephoneFrame(time, procentage, ease); }
void TelephoneBackgroundChange::Play() {
  Stage().ChangeTelephoneBackground(movement, background, bgName);
}

}  // namespace DialogueEngine
