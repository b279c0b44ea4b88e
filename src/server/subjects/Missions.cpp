#include <algorithm>

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

// One timed task after the other, in series. The game counts and reports each step; at the goal the
// server books the reward, and what it says of the next mission makes the game show it.

namespace {

using Series = records::MissionSettings::Series;
using Mission = records::MissionSettings::Mission;

const Series* SeriesOf(const Turn& turn) {
  const auto& all = turn.content.settings.missions().series();
  return all.empty() ? nullptr : &all[turn.player.missions().series() % all.size()];
}

// Nothing when the series is over, and the player hasn't asked for the next one.
const Mission* MissionOf(const Turn& turn) {
  const Series* series = SeriesOf(turn);
  const int number = turn.player.missions().number();
  return series && number < series->missions_size() ? &series->missions(number) : nullptr;
}

void Begin(Turn& turn, const Mission& mission) {
  records::Missions& mine = *turn.player.mutable_missions();
  mine.set_points(0);
  mine.set_endsat(turn.now + mission.seconds());
}

void AnnounceMission(Turn& turn) {
  const records::Missions& mine = turn.player.missions();
  messages::MissionAvailable news;
  news.set_seqnr(mine.number());
  if (SeriesOf(turn)->has_look()) *news.mutable_visualconfig() = SeriesOf(turn)->look();
  if (const Mission* mission = MissionOf(turn)) {
    news.set_type(mission->type());
    news.set_time(static_cast<int32_t>(mine.endsat() - turn.now));
    news.set_goal(mission->goal());
    news.set_points(mine.points());
    news.set_rewardtypes(RewardTypes(mission->rewards()));
    news.set_rewardamounts(RewardAmounts(mission->rewards()));
  } else {
    // The game keeps the button for the next series as long as there is time left.
    constexpr int aWeek = 7 * 24 * 60 * 60;
    news.set_type(messages::NONE);
    news.set_time(aWeek);
  }
  turn.Push(news);
}

// One that ran out of time is there again after a pause, from the beginning.
double BeginsAgainAt(const Turn& turn) {
  return turn.player.missions().endsat() + turn.content.settings.missions().pauseseconds();
}

bool BeginsAgain(Turn& turn) {
  const Mission* mission = MissionOf(turn);
  const int fromLevel = turn.content.settings.missions().fromlevel();
  const bool isDue = turn.player.missions().endsat() == 0
                         ? turn.player.progress().levelprogress() >= fromLevel
                         : turn.now >= BeginsAgainAt(turn);
  if (!mission || !isDue) return false;
  Begin(turn, *mission);
  return true;
}

void EnterNextSeries(records::Missions& mine) {
  mine.set_series(mine.series() + 1);
  mine.set_number(0);
}

void TellMission(Turn& turn) {
  // Who hasn't asked for the next series finds it there another day.
  if (SeriesOf(turn) && !MissionOf(turn) && turn.now >= BeginsAgainAt(turn)) {
    EnterNextSeries(*turn.player.mutable_missions());
  }
  // As with watering: a wrong clock makes none longer.
  if (const Mission* mission = MissionOf(turn)) {
    records::Missions& mine = *turn.player.mutable_missions();
    mine.set_endsat(std::min(mine.endsat(), turn.now + mission->seconds()));
  }
  const bool begins = BeginsAgain(turn);
  const bool isOver = SeriesOf(turn) && !MissionOf(turn);
  if (begins || isOver || turn.now < turn.player.missions().endsat()) AnnounceMission(turn);
}

void TellNewMission(Turn& turn) {
  if (!turn.player.level().isentered() && BeginsAgain(turn)) AnnounceMission(turn);
}

void Step(Turn& turn, const messages::MissionStep& step) {
  const Mission* mission = MissionOf(turn);
  records::Missions& mine = *turn.player.mutable_missions();
  // The game tells only what it has counted in time, but it may have been without a line.
  if (!mission || turn.now >= BeginsAgainAt(turn)) return;

  mine.set_points(step.reset() ? 0 : AddTo(mine.points(), step.delta()));
  if (mine.points() < mission->goal()) return;

  Book(turn, mission->rewards());
  mine.set_number(mine.number() + 1);
  mine.set_endsat(turn.now);  // behind the last one, the pause begins
  if (const Mission* next = MissionOf(turn)) Begin(turn, *next);
  AnnounceMission(turn);
}

void BeginNextSeries(Turn& turn, const messages::NextBatchRequest&) {
  if (!SeriesOf(turn) || MissionOf(turn)) return;

  EnterNextSeries(*turn.player.mutable_missions());
  if (const Mission* first = MissionOf(turn)) Begin(turn, *first);
  AnnounceMission(turn);
}

}  // namespace

const Subject subjects::missions = {.answers = {To(Step), To(BeginNextSeries)},
    .gameHasStarted = TellMission,
    .timeHasPassed = TellNewMission};
