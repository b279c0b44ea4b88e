/*
 * Reads a dialogue from its JSON file and keeps the place where it stands. LoadDialogFiles parses
 * the text and has ReadNode build the nodes, while ReadAction makes an action by its type name and
 * fills its described fields. Init has to come before the first step, as it builds the index that
 * GetNode searches. SetNext then turns a choice into an edge, and the edge into the next node.
 */
#include "story/dialogue/DialogueKeeper.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "story/dialogue/DialogueStateConnector.h"

namespace DialogueEngine {

// ---- Files

namespace {

using nlohmann::json;

// A missing member comes back as a null value that can be passed on to Items and looped over like
// an empty list. That null is static because a reference to it leaves the function.
const json& Member(const json& object, const char* name) {
  static const json none;
  const auto found = object.find(name);
  return found == object.end() ? none : *found;
}

// A list may stand in an object beside its own type.
const json& Items(const json& list) { return list.is_object() ? Member(list, "$values") : list; }

// Vectors are objects here: { "x": 0, "y": 90 }. Flat ones may have a "z" that nobody asks for.
json AsContent(const json& value, const Entry& field) {
  if (value.is_null()) return "";
  if (!value.is_object()) return value;
  // The kind of the field decides about the third number: { "x": 3, "y": 4, "z": 0 } becomes [3,4]
  // for a Vec2 and [3,4,0] for other fields.
  const bool isFlat = field.kind == &describe::kindOf<Vec2>;
  json numbers = json::array();
  for (const std::string axis : {"x", "y", "z"}) {
    if (value.contains(axis) && !(isFlat && axis == "z")) numbers.push_back(value[axis]);
  }
  return numbers;
}

// "DialogueEngine.SpeakAction, Game" is DialogueEngine::SpeakAction.
std::unique_ptr<Action> MakeAction(const json& file) {
  const std::string text = file.value("$type", "DialogueEngine.Action");
  std::string name = text.substr(0, text.find(','));
  if (const size_t dot = name.find('.'); dot != name.npos) name.replace(dot, 1, "::");
  const Type* type = Type::ByName(name);
  // The static_cast below is valid only for an Action, so a known type of another sort is refused
  // like an unknown one.
  if (!type || !type->Is(Action::type)) {
    throw std::runtime_error("there is no kind of node " + text);
  }
  return std::unique_ptr<Action>(static_cast<Action*>(type->make()));
}

// Members that the kind of node doesn't have are no mistake: tools keep their own there.
std::unique_ptr<Action> ReadAction(const json& file) {
  std::unique_ptr<Action> action = MakeAction(file);
  for (const auto& [name, value] : file.items()) {
    const Entry* field = action->GetType().Find(name);
    if (!field || !field->kind) continue;
    ReadJson(AsContent(value, *field).dump(), name, field->at(static_cast<::Object*>(action.get())),
        field->kind->read);
  }
  return action;
}

ActionNode ReadNode(const json& file) {
  // Read before the try, so that an error in the edges or the action can be reported with the
  // number of its node.
  ActionNode node{.nodeIndex = file.value("nodeIndex", 0)};
  try {
    const json& edges = Items(Member(file, "edges"));
    // Without edges the list stays empty, and the dialogue ends after this node.
    if (!edges.is_null()) edges.get_to(node.edges);
    node.action = ReadAction(file.value("action", json::object()));
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("node {}: {}", node.nodeIndex, error.what()));
  }
  return node;
}

}  // namespace

std::unique_ptr<DialogueKeeper> DialogueKeeper::LoadDialogFiles(const std::string& dialogName) {
  const std::string file = "Dialogues/Files/" + dialogName + ".json";
  const auto text = App::Current().files.Read(file);
  if (!text) {
    LogError(dialogName + " no dialog file found");
    return nullptr;
  }
  try {
    // The files may hold comments, which plain JSON forbids. A syntax error throws and ends in the
    // catch below.
    constexpr bool throws = true, ignoresComments = true;
    const json document = json::parse(*text, nullptr, throws, ignoresComments);
    auto keeper = std::make_unique<DialogueKeeper>();
    keeper->dialogName = dialogName;
    keeper->startingBackground = document.value("startingBackground", keeper->startingBackground);
    const json& graph = Member(document, "graph");
    // value throws on anything but an object, so a file without a graph is logged and gives null.
    keeper->graph.startNode = graph.value("startNode", 0);
    // One node that can't be read throws too, and the whole dialogue is given up rather than
    // played with a gap.
    for (const json& node : Items(Member(graph, "nodes"))) {
      keeper->graph.nodes.push_back(ReadNode(node));
    }
    return keeper;
  } catch (const std::exception& error) {
    LogError(file + ": " + error.what());
    return nullptr;
  }
}

// ---- The way through it

void Graph::Init() {
  // The index keeps pointers into nodes, so the vector must not grow, shrink or be reordered after
  // this.
  for (ActionNode& node : nodes) indexToAction[node.nodeIndex] = &node;
}

ActionNode* Graph::GetNode(int i) const {
  const auto found = indexToAction.find(i);
  return found == indexToAction.end() ? nullptr : found->second;
}

void DialogueKeeper::Init(DialogueStateConnector& connector) {
  graph.Init();
  dialogCanvas = connector;
}

ActionNode* DialogueKeeper::currentNode() {
  // As long as no node is found the start is looked up again, so a call before Init gives null but
  // settles nothing.
  if (!_currentNode) _currentNode = graph.GetNode(graph.startNode);
  return _currentNode;
}

std::optional<std::vector<int>> DialogueKeeper::GetPossibilites() {
  const ActionNode* node = currentNode();
  if (!node) return std::vector{graph.startNode};
  if (node->edges.empty()) return std::nullopt;
  return node->edges;
}

bool DialogueKeeper::SetNext(int choice) {
  const auto possibilities = GetPossibilites();
  const int count = possibilities ? static_cast<int>(possibilities->size()) : 0;
  // A choice is a place in the list of edges, not the index of a node. With edges {4, 7}, choice 1
  // leads to node 7, and choice 2 is past the end and gives false.
  if (choice < 0 || choice >= count) return false;

  const int index = (*possibilities)[choice];
  ActionNode* next = graph.GetNode(index);
  // The place changes only when the node exists; otherwise the dialogue still stands where it
  // stood.
  if (next) {
    _currentNode = next;
  } else {
    LogError(fmt::format("{}: there is no node {}, so the dialogue ends", dialogName, index));
  }
  return next;
}

std::set<std::string> DialogueKeeper::GetCharactersNeeded() const {
  // A set, so that somebody whom several nodes need is named once.
  std::set<std::string> names;
  for (const ActionNode& node : graph.nodes) names.insert(node.action->GetCharacterNeeded());
  names.erase("");
  return names;
}

}  // namespace DialogueEngine
