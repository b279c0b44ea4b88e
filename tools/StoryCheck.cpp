/*
 * Checks the story's data without playing it: CheckStory lists what is wrong, and MissingLines the
 * dialogue lines that the translations lack. Road goes through the episodes and their tasks in
 * order and carries along where the player is and what already stands in the gardens. For each
 * dialogue it builds a Dialogue, which turns the JSON into numbered nodes, checks them one by one
 * and then walks the ways through them. Both write into the same list of problems, so one find
 * doesn't stop the search. The order counts, because a dialogue begins in the garden where the one
 * before it ended.
 */
#include "StoryCheck.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <stdexcept>
#include <utility>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Picture.h"
#include "engine/SceneObject.h"
#include "library/StringExtensions.h"
#include "net/ResourcesManager.h"
#include "rules/Json.h"
#include "story/EpisodeConfig.h"
#include "story/GardenManager.h"
#include "story/NotebookManager.h"
#include "story/dialogue/DialogueKeeper.h"
#include "story/dialogue/StageActions.h"
#include "story/garden/GardenConfig.h"
#include "story/garden/GardenScene.h"
#include "story/garden/RuntimeGardenElement.h"

namespace {

using rules::Json;

Json ReadJson(const std::string& file) {
  try {
    const auto text = App::Current().files.Read(file);
    // Caught just below, where the file's name is put in front: "server.json: is missing".
    if (!text) throw std::runtime_error("is missing");
    return rules::ParseJson(*text, rules::DoubleKeys::Refuse);
  } catch (const std::exception& error) {
    throw std::runtime_error(file + ": " + error.what());
  }
}

// Gives an empty Json for a key that isn't there, so calls can be nested and a missing branch
// reads as empty text without members. Otherwise the result points into the object, which has to
// outlive it.
const Json& Member(const Json& object, std::string_view key) {
  static const Json none;
  const auto found = std::ranges::find(object.members, key, &Json::key);
  return found == object.members.end() ? none : *found;
}

size_t Letters(std::string_view text) {
  // In UTF-8 the bytes that continue a character begin with the bits 10 and are left out here: "é"
  // has the two bytes C3 A9 and counts as 1.
  return std::ranges::count_if(text, [](char byte) { return (byte & 0xC0) != 0x80; });
}

bool HasTemplate(const std::string& name) {
  return App::State<Content>().Has(name, Template::type);
}

// The texts of each language, by key.
using Languages = std::map<std::string, std::map<std::string, std::string>>;

Languages ReadLanguages() {
  Languages languages;
  for (const std::string& file : App::Current().files.List("texts", ".json")) {
    // Cuts off "texts/" (6) and ".json" (5): "texts/en.json" has 13 characters, so 2 are left from
    // the sixth on, "en".
    auto& texts = languages[file.substr(6, file.size() - 11)];
    for (const Json& text : ReadJson(file).members) texts[text.key] = text.text;
  }
  return languages;
}

// Where a node keeps its English text, and how many letters have room.
struct ShownText {
  std::string_view kind, member;
  size_t longest;
};
// The limits count letters, not bytes, and hold for each language. A kind that isn't listed here
// gets no check of its text.
constexpr ShownText shownTexts[] = {{"SpeakAction", "say", 84}, {"TitleText", "text", 32},
    {"ElementPresentation", "text", 24}, {"ClickebleObject", "title", 20},
    {"EmailPopupShowHide", "text", 260}, {"MessengerPopupShowHide", "text", 200}};

template <class T>
const T& TheManager() {
  // Looks in the template of the scene, not in a running one. The result is dereferenced at once,
  // so the manager has to be in that tree.
  return *App::State<Content>().Get<SceneTemplate>("Initial").tree->FindBelow<T>();
}

// Null when there is no such garden.
const SceneObject* FindLayout(const std::string& garden) {
  const GardenConfig* config = TheManager<GardenManager>().FindConfig(garden);
  if (!config) return nullptr;
  // A garden either has its template set directly in the config, or it is looked up by name, as
  // "garden/templateName".
  if (config->gardenTemplate) return config->gardenTemplate->tree.get();
  return App::State<Content>().Get<Template>(garden + "/" + config->templateName).tree.get();
}

// Whether a dialogue can place it, in a look of that group, or point at it.
bool IsInGarden(const SceneObject& garden, const std::string& id, const std::string& group) {
  constexpr bool inactiveToo = true;
  // The id alone is not enough: the element also needs at least one look in the group that is
  // asked for.
  return std::ranges::any_of(garden.FindAllBelow<RuntimeGardenElement>(inactiveToo),
      [&](const auto& thing) { return thing->id == id && !thing->LooksOf(group).empty(); });
}

class Dialogue {
 public:
  // It begins in that garden, and may lead into another one.
  Dialogue(const std::string& name, std::string& garden, const Languages& languages,
      std::vector<std::string>& problems)
      : name(name), languages(languages), problems(problems) {
    const Json file = ReadJson("Dialogues/Files/" + name + ".json");
    const Json& graph = Member(file, "graph");
    // std::stoi throws when the text is missing or no number; ReadDialogue turns that into a
    // problem. The numbers are all read before the garden is changed below, so a file that fails
    // here leaves the player where he was.
    start = std::stoi(Member(graph, "startNode").text);
    background = Member(file, "startingBackground").text;
    for (const Json& json : Member(graph, "nodes").members) {
      Node node{.action = Member(json, "action")};
      const std::string type = Member(node.action, "$type").text;  // "DialogueEngine.KIND, Game"
      // In "DialogueEngine.SpeakAction, Game" the dot is at 14 and the comma at 26, which gives 26
      // - 14 - 1 = 11 letters from 15 on: "SpeakAction".
      node.kind = type.substr(type.find('.') + 1, type.find(',') - type.find('.') - 1);
      for (const Json& edge : Member(json, "edges").members)
        node.edges.push_back(std::stoi(edge.text));
      nodes[std::stoi(Member(json, "nodeIndex").text)] = std::move(node);
    }
    // The map goes by rising numbers, which is also the order of play, as CheckNode demands that
    // edges lead upwards. A ChangeGarden node already counts as playing in the new garden. The
    // garden is the caller's own variable, so the last change stays in force for the next
    // dialogue.
    for (auto& [index, node] : nodes) {
      if (node.kind == "ChangeGarden") garden = node["gardenId"];
      node.garden = garden;
    }
  }

  void Check() {
    for (const auto& [index, node] : nodes) CheckNode(index, node);
    if (!background.empty()) CheckScenery(start, background);
    // An empty optional equals no index, so no node is left out here.
    const std::set<int> reached = Reach({});
    for (const auto& [index, node] : nodes) {
      if (!reached.contains(index)) Wrong(index, "can't be reached");
      if (!Matters(node)) continue;
      // Whatever the player answers, it has to happen.
      const std::set<int> without = Reach(index);
      // Takes the node away and looks whether an end, a node without edges, can still be reached.
      // With 1 leading to 2 and 3, and both to 4, the end 4 is reached without 2: so nothing that
      // matters may happen in 2 alone.
      const bool canEnd =
          std::ranges::any_of(without, [this](int other) { return nodes.at(other).edges.empty(); });
      if (canEnd) Wrong(index, "is missing on some ways");
    }
    Follow(start, {});
  }

  // Keeps the order of the nodes and keeps duplicates, so Play also notices a task that is
  // announced twice.
  std::vector<std::string> NewTasks() const {
    std::vector<std::string> tasks;
    for (const auto& [index, node] : nodes) {
      if (node.kind == "NewTask" && Shows(node)) tasks.push_back(node["taskId"]);
    }
    return tasks;
  }

  // Includes the garden in which the dialogue begins, even if it changes to another one later.
  std::set<std::string> Gardens() const {
    std::set<std::string> gardens;
    for (const auto& [index, node] : nodes) gardens.insert(node.garden);
    return gardens;
  }

  bool ChangesGarden() const {
    // Moving to another garden doesn't count, nor does a new task: one of these two kinds has to
    // be there.
    return std::ranges::any_of(nodes, [](const auto& node) {
      return node.second.kind == "Decotarion" || node.second.kind == "ChangeGardenSetup";
    });
  }

  // Adds what it places to what stands in the garden already: only that can be tapped on.
  void Place(std::set<std::string>& placed) {
    // Goes by rising numbers, so a thing may be placed and awaited in the same dialogue if the
    // placing node comes first. The garden is part of the key, because the same id in another
    // garden is a different thing.
    for (const auto& [index, node] : nodes) {
      if (node.kind == "Decotarion") placed.insert(node.garden + "/" + node["id"]);
      const bool isAwaited = node.kind == "ClickebleObject" || node.kind == "BlinkingObject";
      if (isAwaited && !placed.contains(node.garden + "/" + node["element"])) {
        Wrong(index, node["element"] + " is not there yet");
      }
    }
  }

 private:
  struct Node {
    std::string kind;
    std::vector<int> edges;
    Json action;
    std::string garden;  // in which it plays

    // A member that the action doesn't have reads as an empty string, and the checks below rely on
    // that to mean "not given".
    const std::string& operator[](std::string_view member) const {
      return Member(action, member).text;
    }
  };

  // What a player sees when a node's turn comes.
  struct Stage {
    bool canSkip = true;     // there is a button for it
    bool mayBeGone = false;  // he could have, on the way here
    bool isCovered = false;  // a phone call leaves a blurred picture over the garden
    std::map<std::string, std::string> people;  // by their side

    // Lets a Stage be part of the key in seen. Being defaulted, it compares the fields in their
    // order, so a new field takes part without further work.
    auto operator<=>(const Stage&) const = default;
  };

  void Wrong(int index, const std::string& what) {
    problems.push_back(fmt::format("Dialogues/Files/{}.json, node {}: {}", name, index, what));
  }

  // The movement may be written as a number or as a name.
  static bool Hides(const std::string& movement) { return movement == "1" || movement == "Hide"; }
  static bool Shows(const Node& node) {  // wherever it keeps its movement
    // An absent member is empty and hides nothing, so a node that says nothing of a movement
    // counts as showing.
    return !Hides(node["move"]) && !Hides(node["movement"]) && !Hides(node["action"]);
  }

  // What would break the story if it were left out: changes to the garden, a move to another one,
  // and the announcement of a task. Check and Follow both go by this.
  static bool Matters(const Node& node) {
    return node.kind == "Decotarion" || node.kind == "ChangeGardenSetup" ||
           node.kind == "ChangeGarden" || (node.kind == "NewTask" && Shows(node));
  }

  std::set<int> Reach(std::optional<int> without) const {
    std::set<int> reached;
    std::vector<int> open{start};
    while (!open.empty()) {
      const int index = open.back();
      open.pop_back();
      // Passes over the node left out, edges to nodes that don't exist, and nodes that were
      // reached before. The last of these lets the loop end even when edges lead back.
      if (index == without || !nodes.contains(index) || !reached.insert(index).second) continue;
      open.insert(open.end(), nodes.at(index).edges.begin(), nodes.at(index).edges.end());
    }
    return reached;
  }

  void CheckNode(int index, const Node& node) {
    for (const int edge : node.edges) {
      if (!nodes.contains(edge)) Wrong(index, fmt::format("there is no node {}", edge));
      // An edge to the node itself is refused too. Rising numbers are also what the garden of each
      // node and Place depend on.
      if (edge <= index) {  // else every way comes to an end
        Wrong(index, fmt::format("leads back to {}: only higher numbers can follow", edge));
      }
    }
    const auto shown = std::ranges::find(shownTexts, node.kind, &ShownText::kind);
    // A node that hides something needs no text. One that shows needs its key in each language.
    if (shown != std::end(shownTexts) && Shows(node)) {
      CheckText(index, node[shown->member], shown->longest);
    }
    CheckPerson(index, node);
    CheckPictures(index, node);
    CheckGarden(index, node);
  }

  void CheckText(int index, const std::string& english, size_t longest) {
    for (const auto& [language, texts] : languages) {
      // The key is made of the dialogue's name and the node's number, so renumbering nodes means
      // renaming their texts as well.
      const std::string key = fmt::format("{}.{}", name, index);
      const auto text = texts.find(key);
      if (text == texts.end()) {
        Wrong(index, "texts/" + language + ".json has no " + key);
      } else if (language == "en" && text->second != english) {
        Wrong(index, "says something else than texts/en.json");
      } else if (Letters(text->second) > longest) {
        Wrong(index, fmt::format("has more than {} letters in {}", longest, language));
      }
    }
  }

  void CheckPerson(int index, const Node& node) {
    // Some actions name the person in "who", others in "from"; the first one wins if both are
    // there.
    const std::string& who = node["who"].empty() ? node["from"] : node["who"];
    if (who.empty()) return;
    // Stops here, since the pose below is looked up in the person's template.
    if (!HasTemplate("cast/" + who)) return Wrong(index, "nobody is called " + who);
    for (const auto& [language, texts] : languages) {
      if (!texts.contains(who + ".name")) Wrong(index, who + " has no name in " + language);
    }
    const std::string& pose = node["pose"];
    SceneObject& person = *App::State<Content>().Get<Template>("cast/" + who).tree;
    if (!pose.empty() && !person.At(pose)) Wrong(index, who + " has no pose " + pose);
  }

  // They are found by the names of their templates, in capitals or not.
  void CheckScenery(int index, const std::string& name) {
    const auto& files = App::Current().files.List("templates/dialogue", ".json");
    const bool isThere = std::ranges::any_of(files, [&name](const std::string& file) {
      return StringExtensions::ToLower(file) ==
             "templates/dialogue/" + StringExtensions::ToLower(name) + ".json";
    });
    if (!isThere) Wrong(index, "there is no scenery " + name);
  }

  void CheckPictures(int index, const Node& node) {
    const auto need = [&](const std::string& picture) {
      if (!Picture::Exists(picture)) Wrong(index, "there is no picture " + picture);
    };
    for (const char* member : {"spriteName", "bgName"}) {
      const std::string& picture = node[member];
      // Either folder will do. When the picture is in neither, the message names the one under
      // dialogue/.
      if (!picture.empty() && !Picture::Exists("props/" + picture)) need("dialogue/" + picture);
    }
    for (const char* member : {"objectName", "cloudName"}) {
      const std::string& object = node[member];
      if (node.kind != "MoveObject" && !object.empty() && !HasTemplate("dialogue/" + object)) {
        Wrong(index, "there is no template dialogue/" + object);
      }
    }
    for (const char* member : {"background", "transition"}) {
      const bool isName = node.kind != "TelephoneBackgroundChange" && !node[member].empty();
      if (isName) CheckScenery(index, node[member]);
    }
    // The name can stand for a template, a sound or a picture; a problem is told when none of the
    // three is there.
    if (node.kind == "Object" && !HasTemplate("dialogue/" + node["name"]) &&
        !HasTemplate("dialogue/sounds/" + node["name"])) {
      need("props/" + node["name"]);
    }
    if (node.kind == "CharacterObject") need("props/" + node["name"]);
  }

  void CheckGarden(int index, const Node& node) {
    const SceneObject* garden = FindLayout(node.garden);
    if (!garden) {
      // Told just at the node that leads into the unknown garden; the nodes after it would repeat
      // the same complaint.
      if (node.kind == "ChangeGarden") {
        Wrong(index, "the GardenManager's allGardens have no " + node.garden);
      }
      return;
    }
    if (node.kind == "ChangeGardenSetup" &&
        garden->Get<GardenScene>().FindSetup(node["setupName"]) < 0) {
      Wrong(index, node.garden + " has no setup " + node["setupName"]);
    }
    const bool isPlaced = node.kind == "Decotarion";
    // A Decotarion names its thing in "id" and brings its own group. Other kinds name it in
    // "element", and there the looks must be of the group "decoration".
    const std::string& thing = node[isPlaced ? "id" : "element"];
    const std::string group = isPlaced ? node["group"] : "decoration";
    if (!thing.empty() && !IsInGarden(*garden, thing, group)) {
      Wrong(index, node.garden + " has no " + thing + " with looks of the group " + group);
    }
  }

  // Walks every way through the dialogue.
  void Follow(int index, Stage stage) {
    // The stage is a copy, so each branch goes on with its own. Where two ways meet with an equal
    // stage, the rest is walked once; with different stages it is walked again, and a problem
    // there can be told twice.
    if (!nodes.contains(index) || !seen.emplace(index, stage).second) return;
    const Node& node = nodes.at(index);
    if (node.kind == "SkipEnable") {
      // The value is read like a movement: "1" or "Hide" takes the button away, anything else
      // brings it back.
      stage.canSkip = !Hides(node["enable"]);
    } else {
      // Once true, this stays true on the way. If a SpeakAction comes before SkipEnable 1, the
      // player may have skipped there, and a Decotarion after it is reported although the button
      // is hidden by then. It is set before the test, so a node that matters is itself reported
      // while the button shows.
      stage.mayBeGone |= stage.canSkip;
      if (stage.mayBeGone && Matters(node)) {
        Wrong(index, "is lost when the player skips before: SkipEnable 1 hides the button");
      }
    }
    if (node.kind == "SpeakAction" || node.kind == "MoveAction") {
      MovePerson(index, node, stage);
    } else if (node.kind == "PoseAction" || node.kind == "CharacterObject") {
      // Which side the person stands on makes no difference here.
      const bool isThere = std::ranges::any_of(
          stage.people, [&node](const auto& person) { return person.second == node["who"]; });
      if (!isThere) Wrong(index, node["who"] + " is not there");
    }
    // The popup covers the garden whether it shows or hides. Only a TelephoneFrameShowHide that
    // hides uncovers it.
    if (node.kind == "TelephonePopupShowHide") stage.isCovered = true;
    if (node.kind == "TelephoneFrameShowHide" && !Shows(node)) stage.isCovered = false;
    const bool needsGarden = node.kind == "Decotarion" || node.kind == "ClickebleObject" ||
                             node.kind == "ChangeGardenSetup";
    // Everybody has to leave before the garden is used, so MovePerson must not leave empty entries
    // behind.
    if (needsGarden && (stage.isCovered || !stage.people.empty())) {
      Wrong(index, "something stands before the garden");
    }
    for (const int edge : node.edges) Follow(edge, stage);
  }

  void MovePerson(int index, const Node& node, Stage& stage) {
    const std::string &who = node["who"], &side = node["side"];
    if (!Shows(node)) {
      // Asking for a side where nobody stands adds an empty entry; the erase below removes it
      // again, so people is empty when nobody is left.
      if (stage.people[side] != who) Wrong(index, who + " leaves, but is not there");
      stage.people.erase(side);
      return;
    }
    // Puts the person there and gets back who stood there before, or an empty string for a free
    // side. Somebody who speaks again from his own side is no problem.
    const std::string before = std::exchange(stage.people[side], who);
    if (!before.empty() && before != who) Wrong(index, who + " stands where " + before + " is");
    // Counted after the person was put there, so his new place is one of them, and a second means
    // that he never left the other side.
    const auto places = std::ranges::count_if(
        stage.people, [&who](const auto& person) { return person.second == who; });
    if (places > 1) Wrong(index, who + " stands at two places");
  }

  std::string name;
  // These two belong to the Road and have to outlive the dialogue.
  const Languages& languages;
  std::vector<std::string>& problems;
  int start = 0;
  std::string background;  // at the start
  std::map<int, Node> nodes;
  // Not cleared between walks, so a second Check of the same Dialogue would walk nowhere.
  std::set<std::pair<int, Stage>> seen;
};

// What keeps the road through the story alive. Each dialogue announces the task that comes next;
// the closing one of an episode the first of the next episode. The server knows the same order.
class Road {
 public:
  explicit Road(const Languages& languages) : languages(languages) {
    for (const std::string& file : App::Current().files.List("Dialogues/Files", ".json")) {
      // "Dialogues/Files/" has 16 characters and ".json" 5, together 21; what is left is the name.
      unplayed.insert(file.substr(16, file.size() - 21));
    }
  }

  // Can be run once for each Road, because playing uses up the names in unplayed. A dialogue that
  // fails is noted and the walk goes on with the next.
  std::vector<std::string> Check() {
    for (const Ref<EpisodeConfig>& episode : episodes) {
      // The gardens are needed for the downloads of one episode. What was placed is kept, as later
      // episodes build on it.
      gardens.clear();
      NeedText(episode->episodeKey + ".name");
      CheckServer(*episode);
      if (!episode->afterEpisodeEndDialog.empty() && episode->TaskToAddWhenOutOfContent) {
        Wrong(*episode, "a task for who is out of content would take the place of its end");
      }
      for (size_t i = 0; i < episode->tasks.size(); ++i) {
        const TaskConfig& task = *episode->tasks[i];
        const bool isLast = i + 1 == episode->tasks.size();
        // These two are free and need no change in the garden, no drawing and no title.
        const bool isIntroduction = task.id == "play" || task.id == "play B";
        // The first story ends in the first level, which announces nothing.
        Play(task.dialogueName, isLast || task.id == "play" ? "" : episode->tasks[i + 1]->id);
        CheckPrice(task.id, isIntroduction);
        if (isIntroduction) continue;
        // Tells of the dialogue played just above, so Play has to come first.
        if (!changesGarden) Wrong(*episode, task.id + " changes nothing that can be seen");
        if (!task.taskSprite) Wrong(*episode, task.id + " has no drawing");
        NeedText(task.id + ".title");
        NeedText(task.id + ".description");
      }
      // The next episode is the one that names this one as its previous, not simply the one that
      // follows in the list.
      const auto next = std::ranges::find(episodes, episode, &EpisodeConfig::previousEpisode);
      if (!episode->afterEpisodeEndDialog.empty()) {
        // The story's last episode has no next one, and its end must announce nothing. Any other
        // is followed by an episode that must have a task, as front() needs one.
        Play(episode->afterEpisodeEndDialog,
            next == episodes.end() ? "" : (*next)->tasks.front()->id);
      }
      // Comes last, when Play has gathered the gardens of the tasks and of the closing dialogue.
      for (const std::string& each : gardens) CheckDownload(*episode, each);
    }
    for (const std::string& dialogue : unplayed) {
      problems.push_back("No task plays the dialogue " + dialogue);
      // Still checked for its own faults, starting from the garden where the road ended.
      ReadDialogue(dialogue);
    }
    return problems;
  }

 private:
  void Play(const std::string& name, const std::string& nextTask) {
    // The name is gone after the first play, so a missing file and a second play look the same
    // here.
    if (!unplayed.erase(name)) {
      problems.push_back("The dialogue " + name + " is missing, or played twice");
      return;
    }
    std::optional<Dialogue> dialogue = ReadDialogue(name);
    if (!dialogue) return;
    dialogue->Place(placed);
    gardens.merge(dialogue->Gardens());
    changesGarden = dialogue->ChangesGarden();
    // Holds no element or the one task. The comparison below therefore also refuses an additional
    // announcement, not just a wrong one.
    const std::vector<std::string> expected(nextTask.empty() ? 0 : 1, nextTask);
    if (dialogue->NewTasks() != expected) {
      problems.push_back(fmt::format("The dialogue {} must announce {}", name,
          nextTask.empty() ? "no task" : "the task " + nextTask + " alone"));
    }
  }

  std::optional<Dialogue> ReadDialogue(const std::string& name) {
    // The game's own loader has to accept the file first; then Dialogue reads the plain JSON for
    // the checks.
    if (!DialogueEngine::DialogueKeeper::LoadDialogFiles(name)) return {};  // the log says why
    try {
      // Hands over the Road's garden to be changed, so the player's place moves along with the
      // dialogues.
      Dialogue dialogue(name, garden, languages, problems);
      dialogue.Check();
      return dialogue;
    } catch (const std::exception& error) {
      problems.push_back("Dialogues/Files/" + name + ".json: " + error.what());
      return {};
    }
  }

  void Wrong(const EpisodeConfig& episode, const std::string& what) {
    problems.push_back("Episode " + episode.episodeId + ": " + what);
  }

  // One that comes in a bundle is fetched before the player gets there.
  void CheckDownload(const EpisodeConfig& episode, const std::string& id) {
    const GardenConfig* config = TheManager<GardenManager>().FindConfig(id);
    // A garden with its template in the config needs no download.
    if (!config || config->gardenTemplate) return;
    const auto& hosted = TheManager<ResourcesManager>().configs;
    if (!std::ranges::count(hosted, id, &ResourcesManager::GarderDownloaderConfig::bundleName)) {
      problems.push_back("The ResourcesManager's configs don't say where to fetch " + id);
    }
    if (!std::ranges::count(episode.reguiredBundlesNames, id)) {
      Wrong(episode, "plays in " + id + ", which is missing in reguiredBundlesNames");
    }
  }

  // A task is worth one to three won levels; the first lesson is free.
  void CheckPrice(const std::string& task, bool isFree) {
    const std::string& price = Member(prices, task).text;
    // A task that the file doesn't have gives an empty price, and that is what free means here: a
    // price of "0" is refused for both sorts of task.
    if (isFree ? price.empty() : price == "1" || price == "2" || price == "3") return;
    problems.push_back(
        "model/tasks.json: " + task + (isFree ? " must be free" : " must cost 1 to 3"));
  }

  // Without a reward, an episode's end would only be told at the next start of the game.
  void CheckServer(const EpisodeConfig& episode) {
    const auto& known = Member(Member(server, "story"), "episodes").members;
    const auto found = std::ranges::find_if(
        known, [&](const Json& other) { return Member(other, "id").text == episode.episodeId; });
    if (found == known.end()) return Wrong(episode, "server.json doesn't know it");
    if (Member(*found, "rewards").members.empty())
      Wrong(episode, "server.json pays nothing for it");
    // Compares the ids one by one and in order; a different number of tasks fails as well.
    const bool hasSameTasks = std::ranges::equal(Member(*found, "tasks").members, episode.tasks, {},
        &Json::text, [](const Ref<TaskConfig>& task) { return task->id; });
    if (!hasSameTasks) Wrong(episode, "server.json has other tasks, or another order");
  }

  void NeedText(const std::string& key) {
    for (const auto& [language, texts] : languages) {
      if (!texts.contains(key)) problems.push_back("There is no text " + key + " in " + language);
    }
  }

  const Languages& languages;
  const std::vector<Ref<EpisodeConfig>>& episodes = TheManager<NotebookManager>().allEpisodeConfigs;
  std::set<std::string> unplayed;
  std::string garden = TheManager<GardenManager>().firstGarden;  // where the player is
  std::set<std::string> gardens;  // where the dialogues of this episode play
  std::set<std::string> placed;   // in them, by the dialogues so far
  bool changesGarden = false;     // the last one
  // Read while the Road is being built: if one is missing, the exception goes up to CheckStory and
  // no episode is checked.
  const Json server = ReadJson("server.json"), prices = ReadJson("model/tasks.json");
  std::vector<std::string> problems;
};

// Fields that name a text, and what its key has in front.
const std::map<std::string_view, std::string> textFields = {{"translationKey", ""},
    {"tutorialTextKey", ""}, {"rewardNameKey", ""}, {"rewardOfferpackNameKey", ""},
    {"missionType", "mission.goal."}};

// Goes down through the whole tree. A missionType with the text "collect" would need the key
// "mission.goal.collect"; the other fields hold the whole key. An empty field asks for no text.
void CheckTexts(const Json& json, const std::string& file,
    const std::map<std::string, std::string>& texts, std::vector<std::string>& problems) {
  const auto field = textFields.find(json.key);
  if (field != textFields.end() && !json.text.empty()) {
    const std::string key = field->second + json.text;
    if (!texts.contains(key)) problems.push_back(file + ": there is no text " + key);
  }
  for (const Json& member : json.members) CheckTexts(member, file, texts, problems);
}

}  // namespace

std::vector<std::string> CheckStory() {
  try {
    const Languages languages = ReadLanguages();
    std::vector<std::string> problems = Road(languages).Check();
    for (const char* folder : {"templates", "scenes", "assets"}) {
      for (const std::string& file : App::Current().files.List(folder, ".json")) {
        // Only English is asked here. Without texts/en.json, at() throws and the catch below
        // reports it.
        CheckTexts(ReadJson(file), file, languages.at("en"), problems);
      }
    }
    return problems;
  } catch (const std::exception& error) {
    // The error comes back as the single entry, and problems found before it are dropped. An empty
    // list therefore means that the check came to its end and found nothing.
    return {error.what()};
  }
}

// Gives lines for the text files, grouped by language under the name of the file, each with its
// key and the line from the dialogue. The result is empty when nothing is missing.
std::string MissingLines() {
  std::vector<std::pair<std::string, std::string>> lines;  // by the keys of their texts
  for (const std::string& file : App::Current().files.List("Dialogues/Files", ".json")) {
    const auto dialogue =
        DialogueEngine::DialogueKeeper::LoadDialogFiles(file.substr(16, file.size() - 21));
    if (!dialogue) continue;  // the log says why
    for (const auto& node : dialogue->graph.nodes) {
      // Answers are the same in all languages.
      if (node.action->GetType().Is(DialogueEngine::ChoiceAction::type)) continue;
      for (const std::string& line : node.action->ExportData()) {
        if (line.empty()) continue;
        lines.emplace_back(fmt::format("{}.{}", dialogue->dialogName, node.nodeIndex), line);
      }
    }
  }

  const Languages languages = ReadLanguages();
  const auto& english = languages.at("en");
  std::string all;
  for (const auto& [language, texts] : languages) {
    std::string missing;
    for (const auto& [key, line] : lines) {
      const auto known = english.find(key);
      // When the English text differs from the dialogue, the translations are taken to be out of
      // date too, so the line is listed for each language. A key that English lacks doesn't count
      // as old and is listed just where it is missing.
      const bool isOld = known != english.end() && known->second != line;
      if (isOld || !texts.contains(key))
        missing += "  " + ToJson(key) + ": " + ToJson(line) + ",\n";
    }
    if (!missing.empty()) all += "content/texts/" + language + ".json\n" + missing;
  }
  return all;
}
