/*
 * Declares the dialogue nodes for phone calls, e-mails, conversations and the split telephone
 * view. A call ends by its own timer, while the e-mail and messenger nodes wait for clicks when
 * they show something and not when they hide it. The frame nodes are quick ones that just
 * implement Play. Fields with the data of a node stand beside those that change while it runs, and
 * Preform resets the latter.
 */
#pragma once

#include "engine/Ease.h"
#include "engine/Timer.h"
#include "story/dialogue/Action.h"

// Nodes about those who are not here: calls, messages, e-mails.
namespace DialogueEngine {

class Character;

// Chooses the picture that TelephoneFrame::ChangeBackground sets: masked is the one behind the
// bar, normal the main one.
enum class TelephoneBackground { normal, masked };
NAMES(TelephoneBackground, normal, masked)

// The phone rings until the background of the call is ready.
class TelephonePopupShowHide : public Action {
  COMPONENT(TelephonePopupShowHide, Action)

 public:
  void Preform(Completion completion) override;
  std::string GetCharacterNeeded() const override { return who; }

 private:
  void Tick();

  std::string who;
  Timer _update;
  // Grows by one tick at a time, so it is as coarse as the timer.
  float elapsed = 0;  // seconds
  // Set before the popup is hidden, so that a later tick can't end the same call twice.
  bool finished = false;
  Completion onFinish;
};

class EmailPopupShowHide : public ClickedAction {
  COMPONENT(EmailPopupShowHide, ClickedAction)

 public:
  void Preform(Completion completion) override;
  bool WaitsForClick() const override { return movement == Movement::Show; }
  std::string GetCharacterNeeded() const override { return from; }
  std::vector<std::string> ExportData() const override { return {text}; }

 private:
  std::string from, title, text;
  Movement movement = Movement::Show;
};

// A conversation: "P:I'm here!;A:Already?". What begins with P comes from the other one.
class MessengerPopupShowHide : public ClickedAction {
  COMPONENT(MessengerPopupShowHide, ClickedAction)

 public:
  void Preform(Completion completion) override;
  void OnClick() override;
  bool WaitsForClick() const override { return movement == Movement::Show; }
  std::string GetCharacterNeeded() const override { return from; }
  // Gives the text whole, with its semicolons, not the separate messages.
  std::vector<std::string> ExportData() const override { return {text}; }

 private:
  void ShowNextMessage();

  std::string from, text;
  Movement movement = Movement::Show;
  // The next message to show; it equals messages.size() once the last one is out.
  size_t currentMessageIndex = 0;
  std::vector<std::string> messages;
  Ref<Character> character;
};

class TelephoneFrameShowHide : public QuickAction {
  COMPONENT(TelephoneFrameShowHide, QuickAction)

  void Play() override;

  Movement movement = Movement::Show;
  std::string bgName;
};

class TelephoneFrameMove : public QuickAction {
  COMPONENT(TelephoneFrameMove, QuickAction)

  void Play() override;

  float time = 0, procentage = 0;
  TweenEaseType ease = TweenEaseType::notUsed;
};

class TelephoneBackgroundChange : public QuickAction {
  COMPONENT(TelephoneBackgroundChange, QuickAction)

  void Play() override;

  std::string bgName;
  TelephoneBackground background = TelephoneBackground::normal;
  Movement movement = Movement::Show;
};

}  // namespace DialogueEngine
