/*
 * Turns the command line into Options by means of one table. Each entry of known joins an option's
 * name, the placeholder of its value, its help and the function that stores it. ReadOptions looks
 * the arguments up there and calls that function, and ExplainAndExit prints its help from the same
 * entries, so a new option needs a field and an entry. Links have no entry and are recognised by
 * how they begin.
 */
#include "Options.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <sstream>
#include <type_traits>

#include "services/DeepLinkManager.h"

namespace {

// A switch has no value.
template <auto field>
void Set(Options& options, const std::string& value) {
  // The field is a template argument, so each Set<&Options::...> is an ordinary function that fits
  // the table's read pointer. The field's type chooses the conversion when compiling: seed goes
  // through atoi, seconds through atof, and names are copied as they are.
  auto& wanted = options.*field;
  using Type = std::decay_t<decltype(wanted)>;
  if constexpr (std::is_same_v<Type, bool>) {
    wanted = true;
  } else if constexpr (std::is_same_v<Type, int>) {
    wanted = std::atoi(value.c_str());
  } else if constexpr (std::is_same_v<Type, double>) {
    wanted = std::atof(value.c_str());
  } else {
    wanted = value;
  }
}

void AddTap(Options& options, const std::string& value) {
  Options::Tap tap{};
  // All three numbers must be read: "1.5:640" yields 2 and is refused.
  if (std::sscanf(value.c_str(), "%lf:%f,%f", &tap.second, &tap.place.x, &tap.place.y) != 3) {
    ExplainAndExit("--tap needs a second and a place, like 1.5:640,360");
  }
  options.taps.push_back(tap);
}

void SetSize(Options& options, const std::string& value) {
  if (std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) != 2 ||
      options.width < 1 || options.height < 1) {
    ExplainAndExit("--size needs a value like 1280x720");
  }
}

void SetAfter(Options& options, const std::string& value) {
  std::stringstream seconds(value);
  // Adds one entry for each part between commas, behind those of an earlier --after.
  for (std::string second; std::getline(seconds, second, ',');) {
    options.after.push_back(std::atof(second.c_str()));
  }
}

// An empty value marks a switch: ReadOptions then takes no further argument and passes an empty
// string to read.
constexpr struct {
  std::string_view name, value;  // "--seed", "N"
  const char* help;
  void (*read)(Options& options, const std::string& value);
} known[] = {
    {"--headless", "", "play without drawing anything", Set<&Options::headless>},
    {"--seconds", "N", "end after N seconds", Set<&Options::seconds>},
    {"--scene", "NAME", "show one scene alone; with Initial, the start of the game",
        Set<&Options::scene>},
    {"--level", "NAME", "begin with a level instead of the garden", Set<&Options::level>},
    {"--bot", "bot/Careful", "watch it play that level, or bot/Hasty", Set<&Options::bot>},
    {"--screen", "NAME", "open WinGameState or another screen over the garden",
        Set<&Options::screen>},
    {"--dialogue", "NAME", "play a dialogue of content/Dialogues/Files over the garden",
        Set<&Options::dialogue>},
    {"--tutorial", "NAME", "show a tutorial of content/assets/tutorials over garden or level",
        Set<&Options::tutorial>},
    {"--new", "", "with --picture or --headless: begin like a new player",
        Set<&Options::isPlayerNew>},
    {"--read", "",
        "with --dialogue and --picture: read it to its end, and save each\n"
        "moment that waits for the player",
        Set<&Options::reads>},
    {"--seed", "N", "deal the same cards each time", Set<&Options::seed>},
    {"--flights", "", "draw the curves that cards fly along, with their control points",
        Set<&Options::drawsFlights>},
    {"--tap", "SECOND:X,Y", "tap there, as often as it is given", AddTap},
    {"--size", "1280x720", "of the window, or of the picture", SetSize},
    {"--picture", "FILE", "play unseen, save what is on the screen as PNG, and end",
        Set<&Options::picture>},
    {"--after", "SECONDS",
        "when the picture is taken (3); with several, as in 1,1.1,1.2,\n"
        "the files are FILE-1.png, FILE-2.png and so on",
        SetAfter},
};

void Explain(const std::string& option, const char* help) {
  std::string left = option;
  std::istringstream lines(help);
  // Clearing left after the first line leaves blanks in its column, so further lines of a help
  // text stand under the first one. "--after SECONDS" is thus printed once, before two lines of
  // help.
  for (std::string line; std::getline(lines, line); left.clear()) {
    std::fprintf(stderr, "  %-23s %s\n", left.c_str(), line.c_str());
  }
}

}  // namespace

void ExplainAndExit(const std::string& first, int exitCode) {
  std::fprintf(stderr, "%s\n\nOptions:\n", first.c_str());
  Explain("solitaire://NAME", "a link that opens the game, or goes to the one that runs");
  for (const auto& option : known) {
    Explain(std::string(option.name) + " " + std::string(option.value), option.help);
  }
  std::exit(exitCode);
}

Options ReadOptions(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string argument = arguments[i];
    if (argument == "--help") ExplainAndExit("Paper Garden, a solitaire game", 0);
    // Asked before the table is searched, where a link would count as an unknown option. Of
    // several links the last one stays.
    if (argument.starts_with(DeepLinkManager::scheme)) {
      options.link = argument;
      continue;
    }
    const auto option =
        std::ranges::find(known, argument, [](const auto& candidate) { return candidate.name; });
    if (option == std::end(known)) ExplainAndExit("There is no option " + argument);
    const bool needsValue = !option->value.empty();
    if (needsValue && i + 1 == count) ExplainAndExit(argument + " needs a value");
    // ++i steps onto the value, and the loop then goes on behind it. The check above has made sure
    // that there is one.
    option->read(options, needsValue ? arguments[++i] : "");
  }
  // Checked after the loop, so --bot may stand before its --level.
  if (!options.bot.empty() && options.level.empty()) ExplainAndExit("--bot needs a --level");
  // Only now, because SetAfter appends: set earlier, the 3 would remain as an additional picture.
  if (options.after.empty()) options.after = {3};
  return options;
}
