#include <algorithm>
#include <cstdio>

#include "Commands.h"
#include "Games.h"
#include "levels/BotConfig.h"
#include "levels/ModelValidationManager.h"

int Check(const Arguments& arguments) {
  std::vector<std::string> levels = arguments.words.empty() ? OrderOfLevels() : arguments.words;
  std::erase_if(levels,
      [](const std::string& level) { return level.find("noCheater") != std::string::npos; });
  std::vector<std::vector<std::string>> problems(levels.size());
  OnAllCores(levels.size(), [&](App& app, size_t task) {
    ModelValidationManager& validation = *Manager::Get<ModelValidationManager>();
    validation.validateQueue = true;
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
