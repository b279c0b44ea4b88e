#include <algorithm>
#include <limits>
#include <vector>

#include "server/Answers.h"
#include "server/GameContent.h"

namespace {

using records::Account;

messages::CheckVersionResponse CheckVersion(
    Account&, const messages::CheckVersionRequest&, const World& world) {
  messages::CheckVersionResponse reply;
  reply.set_gameversion(world.appVersion);
  reply.set_currentgameversion(world.appVersion);
  return reply;
}

messages::ModelResponse SendModel(Account&, const messages::ModelRequest&, const World& world) {
  return world.content.modelDocuments;
}

messages::TranslationResponse SendTexts(
    Account&, const messages::TranslationRequest& request, const World& world) {
  messages::TranslationResponse reply;
  reply.set_translation(world.content.Texts(request.language()));
  return reply;
}

messages::InitResponse SendProgress(Account& player, const messages::InitRequest&, const World&) {
  return player.progress();
}

messages::PlayerCurrencyResponse AddCoins(
    Account& player, const messages::PlayerCurrencyRequest& request, const World&) {
  player.mutable_player()->set_currency(AddTo(player.player().currency(), request.delta()));

  messages::PlayerCurrencyResponse reply;
  reply.set_amount(player.player().currency());
  return reply;
}

messages::PlayerStarsResponse AddStars(
    Account& player, const messages::PlayerStarsRequest& request, const World&) {
  player.mutable_player()->set_stars(AddTo(player.player().stars(), request.delta()));

  messages::PlayerStarsResponse reply;
  reply.set_amount(player.player().stars());
  return reply;
}

messages::FreeEntriesResponse AddFreeEntries(
    Account& player, const messages::FreeEntriesRequest& request, const World&) {
  player.mutable_player()->set_freeentries(AddTo(player.player().freeentries(), request.delta()));

  messages::FreeEntriesResponse reply;
  reply.set_entries(player.player().freeentries());
  return reply;
}

messages::PlayerDifficultyLevelResponse ChangeDifficulty(
    Account& player, const messages::PlayerDifficultyLevelRequest& request, const World&) {
  auto& progress = *player.mutable_progress();
  progress.set_currentdifficulty(AddTo(progress.currentdifficulty(), request.delta()));

  messages::PlayerDifficultyLevelResponse reply;
  reply.set_difficulty(progress.currentdifficulty());
  return reply;
}

void KeepDifficultyEvents(
    Account& player, const messages::DifficultyEventsNotification& events, const World&) {
  player.mutable_progress()->set_difficultyevents(events.difficultyevents());
}

// The last five results, true for a win, the newest last.
messages::LastPlayerMiniGameResultsResponse KeepResult(
    Account& player, const messages::LastPlayerMiniGameResultsRequest& request, const World&) {
  constexpr size_t kept = 5;
  auto& stored = *player.mutable_progress()->mutable_playerresults();
  std::vector<bool> results(kept, false);
  results.insert(results.end(), stored.begin(), stored.end());
  if (request.addlastresult()) results.push_back(request.lastresult());
  stored.Assign(results.end() - kept, results.end());

  messages::LastPlayerMiniGameResultsResponse reply;
  *reply.mutable_result() = stored;
  return reply;
}

// Only developers jump to a level.
messages::MiniGameProgressResponse SetProgress(
    Account& player, const messages::MiniGameProgressRequest& request, const World&) {
  player.mutable_progress()->set_levelprogress(std::max(request.progress(), 0));

  messages::MiniGameProgressResponse reply;
  reply.set_progress(player.progress().levelprogress());
  return reply;
}

void KeepTutorial(Account& player, const messages::TutorialDone& tutorial, const World&) {
  auto& done = *player.mutable_progress()->mutable_tutorials();
  if (std::ranges::find(done, tutorial.name()) == done.end()) done.Add()->assign(tutorial.name());
}

void SetName(Account& player, const messages::SetNameNotification& change, const World&) {
  player.mutable_player()->set_name(change.name());
}

void BeginAnew(Account& player, const messages::StartNewGamePlus&, const World& world) {
  Account anew = world.content.settings.newplayer();
  anew.mutable_player()->set_id(player.player().id());
  anew.mutable_player()->set_name(player.player().name());
  player = anew;
}

}  // namespace

int32_t AddTo(int32_t balance, int32_t delta) {
  return static_cast<int32_t>(
      std::clamp<int64_t>(int64_t{balance} + delta, 0, std::numeric_limits<int32_t>::max()));
}

std::span<const Answer> PlayerAnswers() {
  static const Answer answers[] = {To(CheckVersion), To(SendModel), To(SendTexts), To(SendProgress),
      To(AddCoins), To(AddStars), To(AddFreeEntries), To(ChangeDifficulty),
      To(KeepDifficultyEvents), To(KeepResult), To(SetProgress), To(KeepTutorial), To(SetName),
      To(BeginAnew)};
  return answers;
}
