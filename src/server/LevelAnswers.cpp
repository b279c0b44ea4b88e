/*
 * Takes a player through a level, from the paid entry to the reward, grading and progress of a
 * win, and sells and counts boosters besides. EnterLevel() leaves isleveldoubled in the account,
 * and FinishLevel() uses it and clears it, so the two requests are tied together by that flag. A
 * refused entry or purchase still reports the balance as it stands.
 */
#include <algorithm>
#include <vector>

#include "rules/BoosterPrice.h"
#include "rules/LevelStars.h"
#include "rules/Tiers.h"
#include "server/Answers.h"
#include "server/GameContent.h"

// Who books what: the game reports the coins of cards, streaks and purses as it earns them; the
// price of an entry and the reward for a won level are booked here.

namespace {

using records::Account;

// Takes the whole price or nothing, so a payment never leaves the balance below zero.
bool Pay(Account& player, int price) {
  if (player.player().currency() < price) return false;
  player.mutable_player()->set_currency(player.player().currency() - price);
  return true;
}

bool PayEntry(Account& player, int price) {
  // A free entry goes first, whatever the balance: with one left and no coins at all, the player
  // still gets in.
  if (player.player().freeentries() <= 0) return Pay(player, price);
  player.mutable_player()->set_freeentries(player.player().freeentries() - 1);
  return true;
}

messages::EnterLevelResponse EnterLevel(
    Account& player, const messages::EnterLevelRequest& request, const World& world) {
  messages::EnterLevelResponse reply;
  const int finishedBefore = request.level();  // the level to be played is the next one
  const std::string name = world.content.LevelName(finishedBefore + 1);
  // Tiers are looked up by the number of levels finished before, here and in BookWin(): for level
  // 5 both pass 4.
  const int price = rules::GetAmountAtTier(world.content.model, rules::entryCost, finishedBefore);
  // Levels already won stay open. With a levelprogress of 4, the request may say 0 to 4, which
  // stands for levels 1 to 5.
  const bool open = finishedBefore >= 0 && finishedBefore <= player.progress().levelprogress();

  // PayEntry() has to come last: a level that is closed or has no name then costs neither coins
  // nor a free entry.
  reply.set_success(open && !name.empty() && PayEntry(player, price));
  reply.set_currency(player.player().currency());
  if (!reply.success()) return reply;

  // Read before the count goes down, or the last doubled level would be entered as a plain one.
  player.set_isleveldoubled(player.doubledlevels() > 0);
  player.set_doubledlevels(AddTo(player.doubledlevels(), -1));

  reply.set_doublecurrency(player.isleveldoubled());
  reply.set_name(name);
  reply.set_background(world.content.Background(finishedBefore));
  *reply.mutable_adhocconfig() = world.content.settings.adhocconfig();
  return reply;
}

void BookWin(Account& player, const messages::FinishedLevelRequest& won, const World& world) {
  auto& progress = *player.mutable_progress();
  const int newest = progress.levelprogress() + 1;
  // A win counts up to one level past the progress, and only where the content has such a level;
  // otherwise nothing is booked.
  if (won.level() < 1 || won.level() > newest || world.content.LevelName(won.level()).empty())
    return;

  const int reward =
      rules::GetAmountAtTier(world.content.model, rules::levelReward, won.level() - 1);
  for (int times = player.isleveldoubled() ? 2 : 1; times > 0; --times)
    player.mutable_player()->set_currency(AddTo(player.player().currency(), reward));

  // The rules work on a plain vector, so the grading is copied out and written back whole.
  std::vector<int32_t> grading(player.stars().grading().begin(), player.stars().grading().end());
  const int stars = std::clamp(won.grading(), 0, 3);
  // Only a better result is kept: 2 stars after an earlier 3 change nothing.
  if (stars > rules::GetLevelStars(grading, won.level()))
    rules::SetLevelStars(grading, won.level(), stars);
  player.mutable_stars()->mutable_grading()->Assign(grading.begin(), grading.end());

  // A level won again ends here. With a levelprogress of 4, winning level 3 pays its reward and
  // may better its grading, but only level 5 moves the progress and adds to the player's stars.
  if (won.level() < newest) return;
  progress.set_levelprogress(newest);
  player.mutable_player()->set_stars(AddTo(player.player().stars(), 1));
}

messages::FinishedLevelResponse FinishLevel(
    Account& player, const messages::FinishedLevelRequest& request, const World& world) {
  if (request.finishstatename() == "WIN") BookWin(player, request, world);
  // After BookWin(), which still needs the flag. A lost level clears it too, so a doubled entry
  // holds for one result.
  player.set_isleveldoubled(false);

  messages::FinishedLevelResponse reply;
  reply.set_currency(player.player().currency());
  reply.set_stars(player.player().stars());
  reply.set_progress(player.progress().levelprogress());
  return reply;
}

messages::GetLevelsGradingResponse SendStars(
    Account& player, const messages::GetLevelsGradingRequest&, const World&) {
  return player.stars();
}

messages::PurchaseBoosterResponse BuyBooster(
    Account& player, const messages::PurchaseBoosterRequest& request, const World& world) {
  messages::PurchaseBoosterResponse reply;
  reply.set_boosterid(request.boosterid());
  // For an unknown booster success stays unset, which reads as false, and nothing is paid.
  if (messages::Booster_IsValid(request.boosterid())) {
    const int price =
        rules::BoosterPrice(world.content.model, messages::Booster_Name(request.boosterid()),
            player.progress().levelprogress(), request.usagecnt());
    // Only coins change here; the number of boosters moves in CountBoosters(), by the delta that
    // the game reports.
    reply.set_success(Pay(player, price));
  }
  reply.set_currency(player.player().currency());
  return reply;
}

void CountBoosters(
    Account& player, const messages::BoosterCountNotification& change, const World&) {
  if (!messages::Booster_IsValid(change.boosterid())) return;
  messages::BoosterCnt& booster = BoosterOf(player, change.boosterid());
  booster.set_cnt(AddTo(booster.cnt(), change.delta()));
}

// This server has no leagues, but the game shows the coins of every such answer.
messages::EnterLevelLeagueResponse RefuseLeagueLevel(
    Account& player, const messages::EnterLevelLeagueRequest&, const World&) {
  messages::EnterLevelLeagueResponse reply;
  reply.set_currency(player.player().currency());
  return reply;
}

messages::FinishedLevelLeagueResponse IgnoreLeagueLevel(
    Account& player, const messages::FinishedLevelLeagueRequest&, const World&) {
  messages::FinishedLevelLeagueResponse reply;
  reply.set_currency(player.player().currency());
  return reply;
}

}  // namespace

// Gives a reference into the account itself, so what the caller sets is part of the record. A
// booster not listed yet gets an entry with a count of 0.
messages::BoosterCnt& BoosterOf(Account& player, messages::Booster id) {
  auto& boosters = *player.mutable_player()->mutable_playerboosters();
  const auto known = std::ranges::find(boosters, id, &messages::BoosterCnt::boosterid);
  if (known != boosters.end()) return *known;

  boosters.Add()->set_boosterid(id);
  return *boosters.rbegin();
}

std::span<const Answer> LevelAnswers() {
  static const Answer answers[] = {To(EnterLevel), To(FinishLevel), To(SendStars), To(BuyBooster),
      To(CountBoosters), To(RefuseLeagueLevel), To(IgnoreLeagueLevel)};
  return answers;
}
