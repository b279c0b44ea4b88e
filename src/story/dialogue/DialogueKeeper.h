#pragma once

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "story/dialogue/Action.h"

namespace DialogueEngine {

struct ActionNode {
  int nodeIndex = 0;       // its name inside the dialogue, and in the key of its text
  std::vector<int> edges;  // the nodes that may follow: the action says at which place
  std::unique_ptr<Action> action;
};

class Graph {
 public:
  void Init();
  ActionNode* GetNode(int i) const;  // null when there is none

  int startNode = 0;
  std::vector<ActionNode> nodes;

 private:
  std::map<int, ActionNode*> indexToAction;  // of two nodes with one index, the later counts
};

// A dialogue as its file tells it, and the node at which it stands. A file is
// content/Dialogues/Files/NAME.json; docs/stories.md tells how one is written.
class DialogueKeeper {
 public:
  // Null when there is none, or nobody can read it; the log says why.
  static std::unique_ptr<DialogueKeeper> LoadDialogFiles(const std::string& dialogName);

  void Init(DialogueStateConnector& connector);

  ActionNode* currentNode();  // the first one to begin with; null when there is no such node
  std::optional<std::vector<int>> GetPossibilites();  // where it leads from here, if anywhere
  bool SetNext(int choice);                           // false when that leads nowhere
  std::set<std::string> GetCharactersNeeded() const;

  std::string dialogName;
  Graph graph;
  std::string startingBackground = "blur";
  Ref<DialogueStateConnector> dialogCanvas;  // the stage on which it is played

 private:
  ActionNode* _currentNode = nullptr;
};

}  // namespace DialogueEngine
