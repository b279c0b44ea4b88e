/*
 * Writes small dialogue files for tests and plays them in the dialogue screen. DialogueFile turns
 * a list of nodes into the JSON of a graph, Storyteller installs it under the name "test", Tell
 * opens it, and the log tells when it has ended.
 */
#pragma once

#include <string>
#include <vector>

#include "game/Visitor.h"
#include "story/StoryManager.h"
#include "story/dialogue/DialogueState.h"

// A player who is told stories. Each node is its kind and its fields; one follows the other, and
// where a node has several edges they stand behind it: {"ChoiceAction", R"("choices":"a,b")", {1,
// 2}}.
struct StoryNode {
  // The fields are bare JSON members, without braces or a leading comma, and are copied as they
  // are.
  std::string kind, fields;
  std::vector<int> edges = {};
};

inline std::string DialogueFile(const std::vector<StoryNode>& nodes) {
  std::string text =
      R"({"$type":"DialogueEngine.DialogueKeeper, Game","graph":{"startNode":0,"nodes":[)";
  for (int i = 0; i < static_cast<int>(nodes.size()); ++i) {
    std::string edges;
    for (const int edge : nodes[i].edges)
      edges += (edges.empty() ? "" : ",") + std::to_string(edge);
    // Without edges of its own a node leads to the next, and only the last one ends the story:
    // three plain nodes get [1], [2] and [].
    if (nodes[i].edges.empty() && i + 1 < static_cast<int>(nodes.size()))
      edges = std::to_string(i + 1);
    text += (i ? "," : "") + std::string(R"({"nodeIndex":)") + std::to_string(i) + R"(,"edges":[)" +
            edges + R"(],"action":{"$type":"DialogueEngine.)" + nodes[i].kind + ", Game\"" +
            (nodes[i].fields.empty() ? "" : ",") + nodes[i].fields + "}}";
  }
  return text + "]}}";
}

class Storyteller : public Visitor {
 public:
  explicit Storyteller(const std::vector<StoryNode>& nodes) : Storyteller(DialogueFile(nodes)) {}
  explicit Storyteller(const std::string& file) : Visitor({{"Dialogues/Files/test.json", file}}) {
    // The message contains the dialogue's name, so stories other than "test" don't raise the
    // count. The listener holds this object's address; a copy wouldn't be counted for.
    ends = app.logger->Listen([this](const LogEntry& entry) {
      if (entry.message == "test : dialog finish") ++finished;
    });
  }

  Storyteller& Tell(const std::string& dialogue = "test") {
    TheScreens().PushState<DialogueState>(std::make_shared<DialogueStateParameter>(dialogue));
    app.Play(0.1);
    return *this;
  }

  bool IsPlaying() const { return Manager::Get<StoryManager>()->isStoryPlaying; }
  int finished = 0;

 private:
  Logger::Subscription ends;
};
