// Proves level files: check-level content/levels/t155_b30.json, or without arguments all levels
// that the game comes with.

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "LevelDrawing.h"
#include "Stacking.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "game/BoardItem.h"
#include "levels/LevelSetup.h"

namespace {

std::vector<int> Sorted(std::vector<int> ids) {
  std::ranges::sort(ids);
  return ids;
}

// What the file says about the stack, against how the cards lie.
void CheckStacking(const LevelSetup& level, std::vector<std::string>& problems) {
  LevelSetup laid = level;
  FindStacking(laid);
  laid.AssignNodesIds();
  for (const CardElement* card : level.GetElementOfType<CardElement>()) {
    const LevelElement& real = *laid.levelNodes[card->id];
    if (Sorted(card->nodesAboveIds) != Sorted(real.nodesAboveIds) ||
        Sorted(card->nodesBelowIds) != Sorted(real.nodesBelowIds)) {
      problems.push_back(card->name + " has other neighbours than the file says");
    }
  }
}

// Other kinds can be laid, but have no life yet, see docs/levels.md: cards below them would stay
// for ever.
constexpr const char* playableKinds[] = {"Card Normal", "Card Wild"};

void CheckKinds(const LevelSetup& level, std::vector<std::string>& problems) {
  for (const auto& node : level.levelNodes) {
    const std::string item = node->ItemName();
    if (item.empty() || std::ranges::find(playableKinds, item) != std::end(playableKinds)) continue;
    const bool isKnown = App::State<Content>().Has("kinds/" + item, BoardItem::type);
    const char* fault = isKnown ? " can't be played yet: " : " is of no known kind: ";
    problems.push_back(node->name + fault + item);
  }
}

void CheckTalonIsLast(const LevelSetup& level, std::vector<std::string>& problems) {
  const auto isTalonCard = [](const auto& node) {
    return dynamic_cast<TalonCardElement*>(node.get());
  };
  if (!std::ranges::is_partitioned(level.levelNodes, std::not_fn(isTalonCard))) {
    problems.push_back("the talon's cards don't stand at the end");
  }
}

std::vector<std::string> Check(const std::string& text) {
  const LevelSetup level = LevelSetup::FromJson(text, "the file");
  std::vector<std::string> problems = FindMisplacedCards(level);
  if (problems.empty()) problems = level.FindProblems();  // those above bring some of these along
  if (!problems.empty()) return problems;

  CheckStacking(level, problems);
  CheckKinds(level, problems);
  CheckTalonIsLast(level, problems);
  return problems;
}

}  // namespace

int main(int count, char** arguments) {
  namespace fs = std::filesystem;
  const Folder content(CONTENT_FOLDER);
  App app(Files(fs::temp_directory_path() / "check-level", {content}));

  std::vector<fs::path> files(arguments + 1, arguments + count);
  if (files.empty()) {
    for (const std::string& level : content.List("levels", ".json")) {
      files.push_back(content.path / level);
    }
  }

  int failures = 0;
  for (const fs::path& file : files) {
    std::vector<std::string> problems;
    const Folder folder(fs::absolute(file).parent_path());
    const auto text = folder.Read(file.filename());
    const auto drawing = folder.Read("drawings/" + file.stem().string() + ".txt");
    try {
      problems = text ? Check(*text) : std::vector<std::string>{"there is no such file"};
      if (drawing && ReadDrawing(*drawing).ToJson() + '\n' != text) {
        problems.push_back("its drawing has changed: make-levels makes it anew");
      }
    } catch (const std::exception& error) {
      problems = {error.what()};
    }
    for (const std::string& problem : problems) {
      std::printf("%s: %s\n", file.filename().c_str(), problem.c_str());
    }
    failures += !problems.empty();
  }
  std::printf("%zu levels, %d with problems\n", files.size(), failures);
  return failures || files.empty() ? 1 : 0;
}
