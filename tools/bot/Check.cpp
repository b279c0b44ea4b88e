/*
 * Lets the bot play the chosen levels in validation mode, prints the contradictions that were
 * noted and returns 1 if there are any. Levels with "noCheater" in their name are left out.
 */
#include <algorithm>
#include <cstdio>

#include "Commands.h"
#include "Games.h"
#include "levels/BotConfig.h"
#include "levels/ModelValidationManager.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"

int Check(const Arguments& arguments) {
  const std::vector<std::string> order = OrderOfLevels();
  std::vector<std::string> levels = ChosenLevels(arguments.words, order);
  std::erase_if(levels,
      [](const std::string& level) { return level.find("noCheater") != std::string::npos; });
  // A slot for each task, so that no two write to the same one, and the output keeps the order of
  // the levels whichever ends first.
  std::vector<std::vector<std::string>> problems(levels.size());
  OnAllCores(levels.size(), [&](App& app, size_t task) {
    // The first levels are lessons, and always easy.
    const auto place = static_cast<int>(std::ranges::find(order, levels[task]) - order.begin());
    // The place counts in the full order, also if only a few levels were chosen. A level that is
    // skipped here still counts in the total below.
    const DifficultyModule& model = *ModelManager::GetModule<DifficultyModule>();
    if (model.GetDifficultySelectionTypeBasedOnProgress(place) == "custom") return;

    ModelValidationManager& validation = *Manager::Get<ModelValidationManager>();
    validation.validateQueue = true;
    // Otherwise those of a level checked before would be counted again.
    validation.contradictions.clear();
    LetBotPlay(app, {.level = levels[task], .set = [&](BotConfig& config) {
                       config.runsPerSeed = 16;
                       config.levels = {levels[task]};
                       validation.PrepareSceneForLevelsQueueValidation();
                     }});
    problems[task] = validation.contradictions;
  });
  size_t count = 0;
  for (const auto& sentences : problems) {
    for (const std::string& sentence : sentences) std::puts(sentence.c_str());
    count += sentences.size();
  }
  std::printf("%zu levels, %zu problems\n", levels.size(), count);
  return count ? 1 : 0;
}
