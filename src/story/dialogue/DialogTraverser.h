#pragma once

#include <map>
#include <string>

#include "story/dialogue/Action.h"

namespace DialogueEngine {

struct ActionNode;
class Character;
class DialogueKeeper;
class Graph;

// Leads through one dialogue, from node to node, until one has no edge for what was chosen or the
// player skips the rest. Each node goes on once; what calls back later is not heard any more.
class DialogTraverser : public ::Object {
 public:
  using Characters = std::map<std::string, Ref<Character>>;

  void Init(DialogueKeeper& dialog, ::Action onDialogFinish, Characters preparedCharacters);
  void StartDialog();
  void FinishDialogue();  // the player skips the rest

  // ---- For the nodes. Who is not there is logged, and the story goes on without him.
  void ActivateCharacter(
      const std::string& who, const std::string& pose, float barsHeight, Side side);
  void ChangeCharacterPose(const std::string& who, const std::string& pose);
  void DeactivateCharacter(Side side);
  Character* GetCharacter(const std::string& who) const;

  DialogueKeeper* dialog = nullptr;
  Graph* dialogGraph = nullptr;
  ActionNode* currentNode = nullptr;
  bool isDialogFinished = false;

 private:
  void InitActions();
  void Perform();
  void GoToNextNode(int choice);
  void OnDialogFinish();

  ::Action onFinish;
  Characters preparedCharacters;
  int performance = 0;  // goes up with each node that is played
  int depth = 0;        // nodes that have gone on within the call of the one before
};

}  // namespace DialogueEngine
