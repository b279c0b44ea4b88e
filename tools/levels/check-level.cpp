// Proves level files: check-level content/levels/t155_b30.json, or without arguments all levels
// that the game comes with.

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "LevelDrawing.h"
#include "LevelOrder.h"
#include "SpecialPieces.h"
#include "Stacking.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "game/BoardItem.h"
#include "levels/LevelSetup.h"
#include "mechanics/PieceItems.h"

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

void CheckKinds(const LevelSetup& level, std::vector<std::string>& problems) {
  for (const auto& node : level.levelNodes) {
    const std::string item = node->ItemName();
    if (item.empty() || App::State<Content>().Has("kinds/" + item, BoardItem::type)) continue;
    problems.push_back(node->name + " is of no known kind: " + item);
  }
}

void CheckSymbols(const LevelSetup& level, std::vector<std::string>& problems) {
  Content& content = App::State<Content>();
  const auto [first, last] = std::minmax(level.lowestValue, level.highestValue);
  for (const BlockerElement* element : level.GetElementOfType<BlockerElement>()) {
    const std::string who =
        fmt::format("{} at {} {}", element->blocker, element->position.x, element->position.y);
    for (const Card& wanted : element->cards) {
      if (wanted.value == CardValue::None) continue;  // any of its suit
      if (first <= wanted.value && wanted.value <= last) continue;
      problems.push_back(fmt::format(
          "{} wants a card that the deck doesn't have: {}", who, ToString(wanted.value)));
    }
    const std::string kind = "kinds/" + element->blocker;
    if (!content.Has<CardBlockerItem>(kind)) continue;  // its kind is a problem already
    const size_t room = content.Get<CardBlockerItem>(kind).maxSymbols;
    if (element->cards.size() <= room) continue;
    problems.push_back(
        fmt::format("{} wants {} symbols and has room for {}", who, element->cards.size(), room));
  }
}

// The game knows by the name alone what plays along.
void CheckName(
    const LevelSetup& level, const std::string& name, std::vector<std::string>& problems) {
  for (const SpecialPiece& piece : FindSpecialPieces(level)) {
    const std::string sign = fmt::format("_{}_", piece.sign);
    if (piece.sign.empty() || (name + '_').find(sign) != std::string::npos) continue;
    problems.push_back(fmt::format("its name lacks _{}", piece.sign));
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

std::vector<std::string> Check(const std::string& text, const std::string& name) {
  LevelSetup level = LevelSetup::FromJson(text, "the file");
  level.AssignNodesFromIds();
  std::vector<std::string> problems;
  for (const Misplaced& each : FindMisplacedCards(level)) problems.push_back(each.problem);
  if (problems.empty()) problems = level.FindProblems();  // those above bring some of these along
  if (!problems.empty()) return problems;

  CheckStacking(level, problems);
  if (problems.empty()) problems = FindStuckCards(level);
  CheckName(level, name, problems);
  CheckKinds(level, problems);
  CheckSymbols(level, problems);
  CheckTalonIsLast(level, problems);
  return problems;
}

// Players get the levels that can be played, in their order.
bool CheckOrder(const Folder& content) {
  std::string problem;
  try {
    if (content.Read("model/levelsInfo.json") == MakeLevelsInfo(content)) return true;
    problem = "levelsInfo.json has another order than levels/order.txt: make-levels makes it anew";
  } catch (const std::exception& error) {
    problem = error.what();
  }
  std::puts(problem.c_str());
  return false;
}

}  // namespace

int main(int count, char** arguments) {
  namespace fs = std::filesystem;
  const Folder content(CONTENT_FOLDER);
  App app(Files(fs::temp_directory_path() / "check-level", {content, Folder(MADE_CONTENT_FOLDER)}));
  app.logger->SetFilter(LogLevel::Error);

  int failures = 0;
  std::vector<fs::path> files(arguments + 1, arguments + count);
  if (files.empty()) {
    if (!CheckOrder(content)) ++failures;
    for (const std::string& level : content.List("levels", ".json")) {
      files.push_back(content.path / level);
    }
  }

  for (const fs::path& file : files) {
    std::vector<std::string> problems;
    const Folder folder(fs::absolute(file).parent_path());
    const auto text = folder.Read(file.filename());
    const auto drawing = folder.Read("drawings/" + file.stem().string() + ".txt");
    try {
      if (!text) throw std::runtime_error("there is no such file");
      if (file.extension() == ".txt") {
        throw std::runtime_error("is a drawing: make-levels makes a level of it");
      }
      problems = Check(*text, file.stem());
      if (drawing && ReadDrawing(*drawing).ToJson() + '\n' != text) {
        problems.push_back("its drawing has changed: make-levels makes it anew");
      }
    } catch (const std::exception& error) {
      problems = {error.what()};
    }
    for (const std::string& problem : problems) {
      std::printf("%s: %s\n", file.filename().c_str(), problem.c_str());
    }
    failures += static_cast<int>(problems.size());
  }
  std::printf("%zu levels, %d problems\n", files.size(), failures);
  return failures || files.empty() ? 1 : 0;
}
