#include "server/subjects/Leagues.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"
#include "server/subjects/LeagueTable.h"
#include "server/subjects/Levels.h"

// Competitions follow each other by the calendar, the same for all players, who compete in groups.
// Whoever has played all levels joins the masters, with levels of their own.

namespace {

using Competition = records::LeagueSettings::Competition;

const records::LeagueSettings& LeagueSettings(const Turn& turn) {
  return turn.content.settings.leagues();
}

const Competition* FindCompetition(const Turn& turn, const std::string& id) {
  const auto& all = LeagueSettings(turn).competitions();
  const auto found = std::ranges::find(all, id, &Competition::id);
  return found == all.end() ? nullptr : &*found;
}

// What runs now, and until when. They take turns with a pause between them, those of the masters
// aside, who have their own each time one ends.
struct Date {
  const Competition* competition = nullptr;
  double endsAt = 0;
};

Date Today(const Turn& turn, bool forMasters) {
  std::vector<const Competition*> inTurn;
  int64_t round = 0;
  for (const Competition& each : LeagueSettings(turn).competitions()) {
    if (each.levels().empty() == forMasters) continue;
    inTurn.push_back(&each);
    round += each.seconds() + LeagueSettings(turn).pauseseconds();
  }
  if (inTurn.empty() || round <= 0) return {};

  double start = static_cast<double>(static_cast<int64_t>(turn.now) / round * round);
  for (const Competition* each : inTurn) {
    const double end = start + each->seconds();
    if (turn.now < end) return turn.now < start ? Date{} : Date{each, end};
    start = end + LeagueSettings(turn).pauseseconds();
  }
  return {};
}

bool HasPlayedAllLevels(const Turn& turn) {
  return turn.player.progress().levelprogress() >= turn.content.LevelCount();
}

records::League& GroupOf(Turn& turn) {
  return turn.Shared<records::League>(turn.player.league().group());
}

records::League::Member& Me(Turn& turn, records::League& group) {
  records::League::Member& me = MemberOf(group, turn.player.player().id());
  const std::string& name = turn.player.player().name();
  me.set_name(name.empty() ? "Gardener@ace" : name);
  return me;
}

void Join(Turn& turn, const Date& date) {
  // With the rivals no more than win something: who wins nothing isn't told that it is over.
  constexpr int mostMembers = 10;
  const std::string season =
      "league " + date.competition->id() + " " + std::to_string(static_cast<int64_t>(date.endsAt));
  auto& groups = turn.Shared<records::LeagueGroups>(season);
  std::string name;
  for (;; groups.set_full(groups.full() + 1)) {
    name = season + " " + std::to_string(groups.full() + 1);
    auto& group = turn.Shared<records::League>(name);
    if (group.endsat() == 0)
      group = NewLeague(LeagueSettings(turn), *date.competition, date.endsAt);
    if (group.members_size() >= mostMembers) continue;

    Me(turn, group);
    break;
  }

  records::CurrentLeague& league = *turn.player.mutable_league();
  league.set_id(date.competition->id());
  league.set_group(name);
  league.set_isnew(true);
  league.clear_levelswon();
  league.clear_items();
}

std::string DescribeRewards(const Competition& competition) {
  constexpr const char* tiers[] = {"gold", "silver", "bronze", "kasztan"};
  nlohmann::ordered_json content;
  for (int i = 0; i < std::min<int>(std::size(tiers), competition.prizes_size()); ++i) {
    const std::string tier = tiers[i];
    const auto& prize = competition.prizes(i);
    content[tier + "LowestPlace"] = prize.lastplace();
    content[tier + "Amount"] = RewardAmounts(prize.rewards());
    content[tier + "Type"] = RewardTypes(prize.rewards());
  }
  return content.dump();
}

void AnnounceLeague(Turn& turn) {
  records::CurrentLeague& league = *turn.player.mutable_league();
  const Competition* competition = FindCompetition(turn, league.id());
  if (!competition) return;

  if (competition->has_item()) {
    messages::ItemsAvailable items;
    *items.add_items() = competition->item();
    items.mutable_items(0)->set_count(league.items());
    turn.Push(items);
  }

  messages::LeagueAvailable news;
  news.set_id(league.id());
  news.set_content(DescribeRewards(*competition));
  news.set_firstentrance(league.isnew());
  news.set_trophies(Me(turn, GroupOf(turn)).points());
  news.set_time(static_cast<int32_t>(std::max(GroupOf(turn).endsat() - turn.now, 1.0)));
  news.set_goals(competition->goals());
  news.set_masterslvlprogress(league.levelswon());
  turn.Push(news);
}

std::vector<Standing> StandingsNow(Turn& turn) {
  return Standings(GroupOf(turn), turn.player.player().id(), turn.now);
}

// Books the prize and tells of it. The next competition may only be announced after that.
void Finish(Turn& turn) {
  records::CurrentLeague& league = *turn.player.mutable_league();
  messages::LeagueFinished result;
  result.set_id(league.id());
  result.set_rank(PlaceOfYou(StandingsNow(turn)));

  if (const Competition* competition = FindCompetition(turn, league.id())) {
    for (const auto& prize : competition->prizes()) {
      if (result.rank() > prize.lastplace()) continue;
      Book(turn, prize.rewards());
      result.set_rewards(RewardTypes(prize.rewards()));
      result.set_amounts(RewardAmounts(prize.rewards()));
      break;
    }
  }
  turn.Push(result, Keep::TillHeard);
  league.clear_id();  // the group stays: its table can be seen for a while
}

bool IsOver(Turn& turn) { return turn.now >= GroupOf(turn).endsat(); }

void JoinWhatRuns(Turn& turn) {
  const Date today = Today(turn, false);
  const bool isNew = today.competition && turn.player.league().lastend() < today.endsAt;
  if (!isNew || turn.player.progress().levelprogress() < LeagueSettings(turn).fromlevel()) return;
  if (HasPlayedAllLevels(turn)) return;  // it would end at once, with a prize for nothing

  Join(turn, today);
  turn.player.mutable_league()->set_lastend(today.endsAt);
}

// A clock that was ahead, and has been set right, leaves players in what hasn't begun yet.
void LeaveFuture(Turn& turn) {
  if (!turn.player.league().group().empty() && turn.now < GroupOf(turn).startsat())
    turn.player.clear_league();
}

void TellWhatRuns(Turn& turn) {
  LeaveFuture(turn);
  if (!turn.player.league().id().empty() && IsOver(turn)) Finish(turn);
  if (turn.player.league().id().empty()) JoinWhatRuns(turn);
  if (!turn.player.league().id().empty()) AnnounceLeague(turn);
}

constexpr double patience = 60;  // seconds that the game's clock may be off

// The game asks for the end by itself when its clock says so, and only where it can show it. Here
// comes what it doesn't know: a new competition, or that this server's clock has been set forward.
void PassTime(Turn& turn) {
  if (turn.player.level().isentered()) return;
  const bool isInLeague = !turn.player.league().id().empty();
  if (isInLeague && turn.now > GroupOf(turn).endsat() + patience) Finish(turn);
  if (isInLeague) return;

  JoinWhatRuns(turn);
  if (!turn.player.league().id().empty()) AnnounceLeague(turn);
}

// Who has just entered a level hears of it afterwards: that level is still one of the league.
//
// Only who has nothing left to play may go early. With the first point one is first of all, and
// others would take the prize and go.
void FinishWhenAsked(Turn& turn, const messages::LeagueFinishedRequest&) {
  if (turn.player.league().id().empty() || turn.player.level().isentered()) return;
  if (turn.now >= GroupOf(turn).endsat() - patience || HasPlayedAllLevels(turn)) Finish(turn);
}

void JoinMasters(Turn& turn, const messages::GiveMeMasterLeagueRequest&) {
  const Date today = Today(turn, true);
  records::CurrentLeague& league = *turn.player.mutable_league();
  const bool isNew = today.competition && league.lastmastersend() < today.endsAt;
  if (!isNew || !HasPlayedAllLevels(turn) || !league.id().empty()) return;

  Join(turn, today);
  league.set_lastmastersend(today.endsAt);
  AnnounceLeague(turn);
}

messages::GetRankResponse SendRanks(Turn& turn, const messages::GetRankRequest&) {
  // The garden asks as soon as it invites. A game that slept when this was announced, and was closed
  // since, has not.
  turn.player.mutable_league()->set_isnew(false);

  messages::GetRankResponse reply;
  if (turn.player.league().group().empty()) return reply;

  constexpr size_t mostShown = 30;
  const std::vector<Standing> standings = StandingsNow(turn);
  reply.set_place(PlaceOfYou(standings));
  nlohmann::ordered_json ranks;
  for (size_t i = 0; i < standings.size(); ++i)
    if (i < mostShown || standings[i].key == "you") ranks[standings[i].key] = standings[i].points;
  reply.set_ranks(ranks.dump());
  return reply;
}

messages::LeagueAddPointsResponse AddPoints(
    Turn& turn, const messages::LeagueAddPointsRequest& request) {
  messages::LeagueAddPointsResponse reply;
  if (turn.player.league().group().empty()) return reply;

  records::League::Member& member = Me(turn, GroupOf(turn));
  member.set_points(AddTo(member.points(), request.delta()));
  reply.set_points(member.points());
  return reply;
}

void CountItems(Turn& turn, const messages::AddItem& found) {
  records::CurrentLeague& league = *turn.player.mutable_league();
  const Competition* competition = FindCompetition(turn, league.id());
  if (competition && competition->item().itemname() == found.itemname())
    league.set_items(AddTo(league.items(), found.delta()));
}

// The masters' level to be played; "" for who isn't one.
std::string MastersLevel(const Turn& turn) {
  const Competition* competition = FindCompetition(turn, turn.player.league().id());
  if (!competition || competition->levels().empty()) return "";
  return competition->levels(turn.player.league().levelswon() % competition->levels_size());
}

messages::EnterLevelLeagueResponse EnterMastersLevel(
    Turn& turn, const messages::EnterLevelLeagueRequest&) {
  return Enter<messages::EnterLevelLeagueResponse>(
      turn, MastersLevel(turn), turn.player.progress().levelprogress());
}

messages::FinishedLevelLeagueResponse FinishMastersLevel(
    Turn& turn, const messages::FinishedLevelLeagueRequest& request) {
  records::CurrentLeague& league = *turn.player.mutable_league();
  if (request.finishstatename() == "WIN" && turn.player.level().isentered()) {
    BookReward(turn, turn.player.progress().levelprogress());
    league.set_levelswon(AddTo(league.levelswon(), 1));
  }
  turn.player.mutable_level()->set_isentered(false);

  messages::FinishedLevelLeagueResponse reply;
  reply.set_currency(turn.player.player().currency());
  if (!league.group().empty()) reply.set_trophies(Me(turn, GroupOf(turn)).points());
  return reply;
}

}  // namespace

void HideItems(const Turn& turn, messages::AdHocConfig& deal) {
  const Competition* competition = FindCompetition(turn, turn.player.league().id());
  if (competition && competition->has_item())
    *deal.mutable_itemweights() = competition->itemweights();
}

const Subject subjects::leagues = {
    .answers = {To(FinishWhenAsked), To(JoinMasters), To(SendRanks), To(AddPoints), To(CountItems),
        To(EnterMastersLevel), To(FinishMastersLevel)},
    .gameHasStarted = TellWhatRuns,
    .timeHasPassed = PassTime};
