/*
 * Runs a level from entry to result and keeps what the account remembers of it. PayForLevel takes
 * the price and marks the account as being in a level; a win counts only with that mark, the very
 * first level aside, and finishing removes it, so one entry pays for one win. Boosters are priced
 * by the level being played. PayForLevel and BookReward are open to other subjects, so that their
 * levels can follow the same rules.
 */
#include "server/subjects/Levels.h"

#include <algorithm>
#include <vector>

#include "rules/BoosterPrice.h"
#include "rules/LevelStars.h"
#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

namespace {

using records::Account;

// A free entry goes before coins, whatever the price is.
bool PayEntry(Account& player, int price) {
  if (player.player().freeentries() <= 0) return Pay(player, price);
  AddFreeEntries(player, -1);
  return true;
}

messages::EnterLevelResponse EnterLevel(Turn& turn, const messages::EnterLevelRequest& request) {
  const int finishedBefore = request.level();  // the level to be played is the next one
  const bool isOpen =
      finishedBefore >= 0 && finishedBefore <= turn.player.progress().levelprogress();
  // With 7 levels finished, 0 to 7 are open, so level 8 is the furthest. The empty name stands for
  // a closed level: PayForLevel refuses it before anything is taken.
  return Enter<messages::EnterLevelResponse>(
      turn, isOpen ? turn.content.LevelName(finishedBefore + 1) : "", isOpen ? finishedBefore : 0);
}

// The first level of all is played as a lesson and needs no entry.
bool WasEntered(const Account& player) {
  return player.level().isentered() || player.progress().levelprogress() == 0;
}

// Here levels count from 1, while prices and rewards go by the levels finished before, one less.
void BookWin(Turn& turn, const messages::FinishedLevelRequest& won) {
  Account& player = turn.player;
  auto& progress = *player.mutable_progress();
  const bool isOpen = won.level() >= 1 && won.level() - 1 <= progress.levelprogress();
  // All checks come before the first booking, so a refused win changes nothing. The name is empty
  // for a level that the content doesn't have.
  if (!isOpen || !WasEntered(player) || turn.content.LevelName(won.level()).empty()) return;

  // An old level won again pays coins, too.
  BookReward(turn, won.level() - 1);

  std::vector<int32_t> grading(player.stars().grading().begin(), player.stars().grading().end());
  const int stars = std::clamp(won.grading(), 0, 3);
  // A grading only ever improves: one star after an earlier three leaves the three.
  if (stars > rules::GetLevelStars(grading, won.level()))
    rules::SetLevelStars(grading, won.level(), stars);
  player.mutable_stars()->mutable_grading()->Assign(grading.begin(), grading.end());

  // With 7 levels finished, a win of level 3 ends here, while one of level 8 raises the progress
  // and brings a single star to spend, whatever its grading. Without this, replays would set the
  // progress back.
  if (won.level() <= progress.levelprogress()) return;
  progress.set_levelprogress(won.level());
  AddStars(player, 1);
}

messages::FinishedLevelResponse FinishLevel(
    Turn& turn, const messages::FinishedLevelRequest& request) {
  if (request.finishstatename() == "WIN") BookWin(turn, request);
  // Has to follow BookWin, which looks for the mark. Any other result than a win just leaves the
  // level.
  turn.player.mutable_level()->set_isentered(false);

  messages::FinishedLevelResponse reply;
  reply.set_currency(turn.player.player().currency());
  reply.set_stars(turn.player.player().stars());
  reply.set_progress(turn.player.progress().levelprogress());
  return reply;
}

// The level that is played. It may be an old one, with the prices of then.
int LevelsBefore(const Account& player) {
  return player.level().isentered() ? player.level().finishedbefore()
                                    : player.progress().levelprogress();
}

// Only takes the coins; the account's stock of boosters isn't touched. Success stays false for an
// unknown booster and for too few coins, and the reply has the balance either way.
messages::PurchaseBoosterResponse BuyBooster(
    Turn& turn, const messages::PurchaseBoosterRequest& request) {
  messages::PurchaseBoosterResponse reply;
  reply.set_boosterid(request.boosterid());
  if (messages::Booster_IsValid(request.boosterid())) {
    const int price = rules::BoosterPrice(turn.content.model,
        messages::Booster_Name(request.boosterid()), LevelsBefore(turn.player), request.usagecnt());
    reply.set_success(Pay(turn.player, price));
  }
  reply.set_currency(turn.player.player().currency());
  return reply;
}

messages::PlayerDifficultyLevelResponse ChangeDifficulty(
    Turn& turn, const messages::PlayerDifficultyLevelRequest& request) {
  auto& progress = *turn.player.mutable_progress();
  // AddTo stops at 0, so the lowest step is raised once more: 2 and a delta of -5 give 0, and then
  // 1.
  progress.set_currentdifficulty(
      std::max(1, AddTo(progress.currentdifficulty(), request.delta())));  // 1 is the easiest

  messages::PlayerDifficultyLevelResponse reply;
  reply.set_difficulty(progress.currentdifficulty());
  return reply;
}

void KeepDifficultyEvents(Turn& turn, const messages::DifficultyEventsNotification& events) {
  turn.player.mutable_progress()->set_difficultyevents(events.difficultyevents());
}

// The last five results, true for a win, the newest last.
messages::LastPlayerMiniGameResultsResponse KeepResult(
    Turn& turn, const messages::LastPlayerMiniGameResultsRequest& request) {
  constexpr size_t kept = 5;
  auto& stored = *turn.player.mutable_progress()->mutable_playerresults();
  // Five losses in front make sure that there are five to keep. A first win gives five times false
  // and one true, of which the last five stay: four false, then true.
  std::vector<bool> results(kept, false);
  results.insert(results.end(), stored.begin(), stored.end());
  // Without this flag the game only asks for the results, and they stay as they are.
  if (request.addlastresult()) results.push_back(request.lastresult());
  stored.Assign(results.end() - kept, results.end());

  messages::LastPlayerMiniGameResultsResponse reply;
  *reply.mutable_result() = stored;
  return reply;
}

// Only developers jump to a level.
messages::MiniGameProgressResponse SetProgress(
    Turn& turn, const messages::MiniGameProgressRequest& request) {
  // Progress counts finished levels, so the highest value means that all have been played. It may
  // also go down.
  turn.player.mutable_progress()->set_levelprogress(
      std::clamp(request.progress(), 0, turn.content.LevelCount()));

  messages::MiniGameProgressResponse reply;
  reply.set_progress(turn.player.progress().levelprogress());
  return reply;
}

// A game that starts has left the level that it was in.
void LeaveLevel(Turn& turn, messages::InitResponse&) {
  // The entry isn't given back, and a win reported later finds no mark.
  turn.player.mutable_level()->set_isentered(false);
}

}  // namespace

bool PayForLevel(Turn& turn, const std::string& name, int finishedBefore) {
  const int price = rules::GetAmountAtTier(turn.content.model, rules::entryCost, finishedBefore);
  // The name is checked first, so that a closed level costs nothing. When this fails, the account
  // is unchanged.
  if (name.empty() || !PayEntry(turn.player, price)) return false;

  records::Level& level = *turn.player.mutable_level();
  level.set_isentered(true);
  level.set_finishedbefore(finishedBefore);
  // Read before one is taken off: with 1 left this level is doubled and 0 remain. At the next
  // entry it isn't, and AddTo keeps the count at 0.
  level.set_isdoubled(level.doubledleft() > 0);
  level.set_doubledleft(AddTo(level.doubledleft(), -1));
  return true;
}

// Relies on PayForLevel having set isdoubled for the level at hand. A doubled reward is added
// twice, not multiplied, so each part passes the limit in AddTo.
void BookReward(Turn& turn, int finishedBefore) {
  const int reward = rules::GetAmountAtTier(turn.content.model, rules::levelReward, finishedBefore);
  for (int times = turn.player.level().isdoubled() ? 2 : 1; times > 0; --times)
    AddCoins(turn.player, reward);
}

const Subject subjects::levels = {
    .answers = {To(EnterLevel), To(FinishLevel), To(BuyBooster), To(ChangeDifficulty),
        To(KeepDifficultyEvents), To(KeepResult), To(SetProgress)},
    .tellAtStart = LeaveLevel};
