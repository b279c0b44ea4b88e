/*
 * Sets up a group with its rivals and works out its table for a given time. The rivals' final
 * points are drawn once, in NewLeague; Standings scales them by the share of the time that has
 * passed and puts them beside the members' stored points. It writes nothing back, so the same
 * group and time give the same table.
 */
#include "server/subjects/LeagueTable.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

#include "server/Chance.h"

namespace {

// Rises from 0 to 1 with the time, fastest in the middle of each day.
double ShareGained(const records::League& league, double when) {
  constexpr double day = 24 * 60 * 60;
  const double length = league.endsat() - league.startsat();
  // A time before the start counts as 0 and one after the end as 1.
  const double passed = std::clamp((when - league.startsat()) / length, 0.0, 1.0);
  // Whole days make whole waves, so the share ends at exactly 1. At least one day keeps the
  // divisor below from being 0.
  const double days = std::max(std::round(length / day), 1.0);
  const double turn = 2 * std::numbers::pi * days;
  // The slope is never negative, so no rival loses points. Six hours into a two-day league, passed
  // is 0.125 and the share 0.125 - 1/(4 * pi), about 0.045: little is gained by night.
  return passed - std::sin(turn * passed) / turn;
}

// Names are keys in what the game gets, so no two may be equal.
std::string Unlike(const std::set<std::string>& taken, const std::string& key) {
  const size_t face = key.find('@');
  std::string unlike = key;
  // When "Petunia@cat" is taken, "Petunia 2@cat" is tried next, then 3. The number goes before the
  // face, which must stay readable after the '@'. "you" is kept for the player who asks.
  for (int number = 2; taken.contains(unlike) || unlike == "you"; ++number) {
    unlike = key.substr(0, face) + " " + std::to_string(number) +
             (face == key.npos ? "" : key.substr(face));
  }
  return unlike;
}

}  // namespace

records::League NewLeague(const records::LeagueSettings& settings,
    const records::LeagueSettings::Competition& competition, double endsAt) {
  records::League league;
  league.set_startsat(endsAt - competition.seconds());
  league.set_endsat(endsAt);

  std::vector<std::string> names(settings.rivals().begin(), settings.rivals().end());
  constexpr size_t mostRivals = 15;
  const size_t rivals = std::min(names.size(), mostRivals);
  for (size_t i = 0; i < rivals; ++i) {
    // Swaps in a name from those not yet used, itself included, so no entry of the list is drawn
    // twice.
    std::swap(names[i], names[i + RandomBelow(static_cast<int>(names.size() - i))]);
    // From the winner's points down to almost nothing, none quite where one expects it.
    const int share = static_cast<int>(100 * (rivals - i) / rivals) - RandomBelow(6);
    records::League::Rival& rival = *league.add_rivals();
    rival.set_name(names[i]);
    // With 15 rivals and 200 points for the winner, the first ends with 190 to 200 and the last
    // with 2 to 12. Small leagues still give each rival at least 1.
    rival.set_finalpoints(std::max(competition.winnerspoints() * share / 100, 1));
  }
  return league;
}

// Asking is joining: a player who isn't in the group yet is added, with no points.
records::League::Member& MemberOf(records::League& league, int64_t player) {
  for (records::League::Member& member : *league.mutable_members())
    if (member.player() == player) return member;

  league.add_members()->set_player(player);
  return *league.mutable_members()->rbegin();
}

std::vector<Standing> Standings(const records::League& league, int64_t player, double when) {
  const double share = ShareGained(league, when);
  std::vector<Standing> standings;
  for (const auto& rival : league.rivals())
    standings.push_back({rival.name(), static_cast<int>(rival.finalpoints() * share)});
  for (const auto& member : league.members())
    standings.push_back({member.player() == player ? "you" : member.name(), member.points()});

  std::set<std::string> taken;
  // Rivals come first in the list and so keep their names; a member with the same name gets the
  // number.
  for (Standing& standing : standings) {
    if (standing.key != "you") standing.key = Unlike(taken, standing.key);
    taken.insert(standing.key);
  }
  // At equal points "you" goes first, and the others keep the order they had.
  std::ranges::stable_sort(standings, [](const Standing& one, const Standing& other) {
    return one.points != other.points ? one.points > other.points
                                      : one.key == "you" && other.key != "you";
  });
  return standings;
}

// Without a "you" in the table the result is one more than its length, as if last.
int PlaceOfYou(const std::vector<Standing>& standings) {
  const auto you = std::ranges::find(standings, "you", &Standing::key);
  return static_cast<int>(you - standings.begin()) + 1;
}
