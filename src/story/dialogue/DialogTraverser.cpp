/*
 * Plays a dialogue by running the action of one node after another, moving on when an action calls
 * back with a choice. Init prepares the actions and the first node, and StartDialog performs it.
 * From then on Perform and GoToNextNode call each other until no edge fits, the player skips, or
 * the nodes run in a circle. What the actions want from people goes through here to the stage.
 */
#include "story/dialogue/DialogTraverser.h"

#include <utility>

#include "engine/Log.h"
#include "story/dialogue/Character.h"
#include "story/dialogue/DialogueKeeper.h"
#include "story/dialogue/DialogueStateConnector.h"

namespace DialogueEngine {

// Nodes that take no time go on inside each other. More of them than this run in a circle.
constexpr int deepest = 500;

void DialogTraverser::Init(DialogueKeeper& keeper, ::Action onDialogFinish, Characters characters) {
  isDialogFinished = false;
  dialog = &keeper;
  dialogGraph = &keeper.graph;
  // InitActions reads dialog and dialogGraph, so both are set before it. The new people are stored
  // after it, so an action must not ask for them in its Init.
  InitActions();
  onFinish = std::move(onDialogFinish);
  preparedCharacters = std::move(characters);
}

void DialogTraverser::InitActions() {
  currentNode = dialog->currentNode();
  for (const ActionNode& node : dialogGraph->nodes) node.action->Init(*this);
}

void DialogTraverser::StartDialog() {
  Log(dialog->dialogName + " : dialog started");
  if (currentNode) return Perform();
  LogError(dialog->dialogName + ": there is no node to start with");
  OnDialogFinish();
}

void DialogTraverser::Perform() {
  // The completion keeps the number of its own performance. Once node number 3 has gone on,
  // performance is 4, and a second or late call that carries 3 is ignored.
  const int number = ++performance;
  const Completion completion(*this, [this, number](int choice) {
    if (number == performance) GoToNextNode(choice);
  });

  // Kept apart because currentNode may already be a later node when Preform throws.
  const Ref<Action> action = currentNode->action.get();
  ++depth;
  try {
    action->Preform(completion);
  } catch (...) {
    ReportException(action.GetObject());
    // Takes the first edge. If the action had called back before it threw, the number has changed
    // and this does nothing.
    completion(0);  // the story goes on without it
  }
  --depth;
  // When nodes have gone on inside Preform, currentNode is the last one reached, so the outer
  // calls too set the button for the node that waits now.
  if (!isDialogFinished) dialog->dialogCanvas->ShowNext(currentNode->action->WaitsForClick());
}

void DialogTraverser::GoToNextNode(int choice) {
  // Needed beside the number, which stays the same after the last node and after a skip.
  if (isDialogFinished) return;
  // Only nodes that call back before their Preform returns add to the depth. One that waits lets
  // it fall again, so a long story is not taken for a circle.
  if (depth > deepest) {
    LogError(dialog->dialogName + ": it runs in a circle, so the dialogue ends");
    return OnDialogFinish();
  }
  if (!dialog->SetNext(choice)) return OnDialogFinish();
  currentNode = dialog->currentNode();
  Perform();
}

void DialogTraverser::FinishDialogue() {
  if (!isDialogFinished) OnDialogFinish();
}

void DialogTraverser::OnDialogFinish() {
  // Set before onFinish, so that whatever this starts finds the dialogue ended.
  isDialogFinished = true;
  Log(dialog->dialogName + " : dialog finish");
  onFinish();
}

// ---- People

Character* DialogTraverser::GetCharacter(const std::string& who) const {
  const auto found = preparedCharacters.find(who);
  if (found != preparedCharacters.end() && found->second) return found->second.Get();
  LogError(dialog->dialogName + ": " + who + " is not there");
  return nullptr;
}

void DialogTraverser::ActivateCharacter(
    const std::string& who, const std::string& pose, float barsHeight, Side side) {
  if (Character* character = GetCharacter(who)) {
    dialog->dialogCanvas->ShowCharacterAtPoint(*character, pose, barsHeight, side);
  }
}

void DialogTraverser::ChangeCharacterPose(const std::string& who, const std::string& pose) {
  if (Character* character = GetCharacter(who)) character->SetPose(pose);
}

void DialogTraverser::DeactivateCharacter(Side side) {
  dialog->dialogCanvas->DeactiveCharacter(side);
}

}  // namespace DialogueEngine
