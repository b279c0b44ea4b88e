// Writes content/model/seeds.json: how hard each level is with which seed. Whoever changes the
// deal, its settings or a level runs it again; that takes a few seconds a level.

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <random>
#include <sstream>
#include <string>
#include <vector>

#include "TemporaryFolder.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "game/HastyPlayer.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "net/ResourcesManager.h"

namespace {

constexpr int seedsTried = 250;
constexpr int playersOfASeed = 8;
constexpr int difficulties = 5;
constexpr int seedsKept = 16;  // of each difficulty, so that a level doesn't repeat itself soon

// How many cards several players, who take any that fits, had too few or, below 0, to spare.
int PlaySeed(HastyPlayer& player, int seed) {
  std::minstd_rand chance(seed);
  player.choose = [&chance](size_t count) { return chance() % count; };
  int missing = 0;
  for (int i = 0; i < playersOfASeed; ++i) {
    player.StartAgain(seed);
    const bool won = player.PlayToEnd();
    missing += won ? -static_cast<int>(player.game.talon()->talonCards.size())
                   : static_cast<int>(player.game.boardCards.size());
  }
  return missing;
}

// From easy to hard, in equal parts: so the difficulties together are won as often as the deal's
// win rate says. Of each part the middle is kept.
std::string GradeLevel(HastyPlayer& player, const std::string& level) {
  std::vector<std::pair<int, int>> seeds;
  for (int seed = 1; seed <= seedsTried; ++seed) seeds.emplace_back(PlaySeed(player, seed), seed);
  std::ranges::sort(seeds);

  std::ostringstream lines;
  for (int difficulty = 1; difficulty <= difficulties; ++difficulty) {
    const int middle = seedsTried * (2 * difficulty - 1) / (2 * difficulties);
    lines << "  \"seeds.difficulty." << difficulty << ".level." << level << "\": \"";
    for (int i = 0; i < seedsKept; ++i)
      lines << (i ? "_" : "") << seeds[middle - seedsKept / 2 + i].second;
    lines << "\",\n";
  }
  return lines.str();
}

std::string Introduction(const std::string& file) {  // all comments before the values
  std::ifstream stream(file);
  std::string text;
  for (std::string line; std::getline(stream, line) && !line.starts_with('{');) text += line + '\n';
  return text;
}

}  // namespace

int main() {
  const std::string file = CONTENT_FOLDER "/model/seeds.json";
  const TemporaryFolder data;  // a player without a past
  App app(Files(data.path, {Folder(CONTENT_FOLDER), Folder(MADE_CONTENT_FOLDER)}));
  app.logger->SetFilter(LogLevel::Error);
  App::State<Scenes>().Load("Initial");

  std::string seeds;
  for (int progress = 0;; ++progress) {
    const std::string level = ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(progress + 1);
    if (level.empty() || !Manager::Get<ResourcesManager>()->GetLevelLocally(level)) break;
    if (level.find("noCheater") != std::string::npos) continue;  // it isn't dealt by plan

    std::puts(level.c_str());
    Manager::Get<MinigameManager>()->levelProgress = progress;
    HastyPlayer player(app, level);
    seeds += GradeLevel(player, level);
  }
  if (seeds.ends_with(",\n")) seeds.erase(seeds.size() - 2, 1);
  const std::string text = Introduction(file) + "{\n" + seeds + "}\n";
  if (!(std::ofstream(file) << text).flush()) {
    std::fprintf(stderr, "%s can't be written\n", file.c_str());
    return 1;
  }
}
