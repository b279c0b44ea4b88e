#include "Options.h"

#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "services/DeepLinkManager.h"

void ExplainAndExit(const std::string& first, int exitCode) {
  std::fprintf(stderr,
      "%s\n\nOptions:\n"
      "  solitaire://NAME        a link that opens the game, or goes to the one that runs\n"
      "  --headless              play without drawing anything\n"
      "  --seconds N             end after N seconds\n"
      "  --scene NAME            show one scene alone; with Initial, the start of the game\n"
      "  --level NAME            begin with a level instead of the garden\n"
      "  --bot bot/Careful       watch it play that level, or bot/Hasty\n"
      "  --screen NAME           open WinGameState or another screen over the garden\n"
      "  --dialogue NAME         play a dialogue of content/Dialogues/Files over the garden\n"
      "  --tutorial NAME         show a tutorial of content/assets/tutorials over garden or level\n"
      "  --new                   with --picture or --headless: begin like a new player\n"
      "  --read                  with --dialogue and --picture: read it to its end, and save each\n"
      "                          moment that waits for the player\n"
      "  --seed N                deal the same cards each time\n"
      "  --tap SECOND:X,Y        tap there, as often as it is given\n"
      "  --size 1280x720         of the window, or of the picture\n"
      "  --picture FILE          play unseen, save what is on the screen as PNG, and end\n"
      "  --after SECONDS         when the picture is taken (3); with several, as in 1,1.1,1.2,\n"
      "                          the files are FILE-1.png, FILE-2.png and so on\n",
      first.c_str());
  std::exit(exitCode);
}

Options ReadOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string option = arguments[i];
    const auto value = [&] {
      if (i + 1 == count) ExplainAndExit(option + " needs a value");
      return std::string(arguments[++i]);
    };
    if (option == "--help") ExplainAndExit("Paper Garden, a solitaire game", 0);
    if (option == "--headless") {
      options.headless = true;
    } else if (option == "--seconds") {
      options.seconds = std::atof(value().c_str());
    } else if (option.starts_with(DeepLinkManager::scheme)) {
      options.link = option;
    } else if (option == "--scene") {
      options.scene = value();
    } else if (option == "--level") {
      options.level = value();
    } else if (option == "--bot") {
      options.bot = value();
    } else if (option == "--screen") {
      options.screen = value();
    } else if (option == "--dialogue") {
      options.dialogue = value();
    } else if (option == "--tutorial") {
      options.tutorial = value();
    } else if (option == "--new") {
      options.isPlayerNew = true;
    } else if (option == "--read") {
      options.reads = true;
    } else if (option == "--seed") {
      options.seed = std::atoi(value().c_str());
    } else if (option == "--tap") {
      Options::Tap tap{};
      if (std::sscanf(value().c_str(), "%lf:%f,%f", &tap.second, &tap.place.x, &tap.place.y) != 3) {
        ExplainAndExit("--tap needs a second and a place, like 1.5:640,360");
      }
      options.taps.push_back(tap);
    } else if (option == "--picture") {
      options.picture = value();
    } else if (option == "--after") {
      std::stringstream seconds(value());
      for (std::string second; std::getline(seconds, second, ',');) {
        options.after.push_back(std::atof(second.c_str()));
      }
    } else if (option == "--size") {
      if (std::sscanf(value().c_str(), "%dx%d", &options.width, &options.height) != 2 ||
          options.width < 1 || options.height < 1) {
        ExplainAndExit("--size needs a value like 1280x720");
      }
    } else {
      ExplainAndExit("There is no option " + option);
    }
  }
  if (!options.bot.empty() && options.level.empty()) ExplainAndExit("--bot needs a --level");
  if (options.after.empty()) options.after = {3};
  return options;
}
