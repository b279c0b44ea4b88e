// A player that never tires: build/bin/bot says what it can do, and docs/levels.md more about it.

#include <cstdio>
#include <exception>
#include <string>

#include "Commands.h"

namespace {

struct Command {
  const char* name;
  int (*run)(const Arguments&);
  const char* help;
};

constexpr Command commands[] = {
    {"play", Play,
        "LEVEL… [--seeds 5_7] [--amount 100] [--runs 3] [--like bot/Hasty] [--process PlayLevel]\n"
        "        [--longer-talon 5 --times 2] [--to FOLDER]\n"
        "      plays levels, and writes for each which seed is how hard, and a line for each run"},
    {"grade", Grade, "[LEVEL…]\n      finds the seeds of each difficulty, for content/model"},
    {"check", Check, "[LEVEL…]\n      finds seeds of the model that are not as hard as it says"},
    {"rates", Rates, "[LEVEL…]\n      how often levels are won with the seeds of the model"},
    {"orders", Orders,
        "[--players 1000] [--levels 60] [--like bot/Hasty]\n"
        "      how players fare on the way through the first levels, and how often they lose in a "
        "row"},
    {"explore", Explore,
        "[LEVEL…] [--seeds 100] [--first 1]\n"
        "      plays at any pace, takes moves back, and tells where the table was out of order"},
    {"find", Find,
        "TEXT FOLDER\n      seeds of the model with a run whose line in the folder has that text"},
    {"speed", Speed, "[LEVEL] [--games 1000] [--threads 8]\n      games a second"},
};

int PrintHelp() {
  for (const Command& command : commands) std::printf("bot %s %s\n", command.name, command.help);
  return 1;
}

}  // namespace

int main(int count, char** words) {
  std::setvbuf(stdout, nullptr, _IOLBF, BUFSIZ);  // so that a file, too, tells how far it is
  Arguments arguments;
  for (int i = 2; i < count; ++i) {
    const std::string word = words[i];
    if (!word.starts_with("--")) {
      arguments.words.push_back(word);
    } else if (i + 1 < count) {
      arguments.options[word.substr(2)] = words[++i];
    } else {
      return PrintHelp();
    }
  }
  for (const Command& command : commands) {
    if (count < 2 || std::string(words[1]) != command.name) continue;
    try {
      return command.run(arguments);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s\n", error.what());
      return 1;
    }
  }
  return PrintHelp();
}
