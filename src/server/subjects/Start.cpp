/*
 * Answers the requests that every start of a game makes, and a few simple ones about the player.
 * The flag hasstarted frames a session: CheckVersion and SayGoodbye clear it, SendStars sets it.
 * SendProgress is where the other subjects join in, as each may add its part to the answer.
 */
#include <algorithm>

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

// What a game asks for from its login until the player sees the garden, in this order, and its end.

namespace {

messages::CheckVersionResponse CheckVersion(Turn& turn, const messages::CheckVersionRequest&) {
  turn.player.set_hasstarted(false);  // only a game that starts asks for this

  const records::GameVersion& version = turn.content.settings.gameversion();
  messages::CheckVersionResponse reply;
  reply.set_gameversion(turn.appVersion);
  // Without a newest version in the settings the game hears its own and counts as up to date.
  reply.set_currentgameversion(version.newest().empty() ? turn.appVersion : version.newest());
  reply.set_forceupdate(version.mustbenewest());
  return reply;
}

messages::ModelResponse SendModel(const Turn& turn, const messages::ModelRequest&) {
  return turn.content.modelDocuments;
}

messages::TranslationResponse SendTexts(
    const Turn& turn, const messages::TranslationRequest& request) {
  messages::TranslationResponse reply;
  reply.set_translation(turn.content.Texts(request.language()));
  return reply;
}

messages::InitResponse SendProgress(Turn& turn, const messages::InitRequest&) {
  // A copy: what the subjects add, such as the running offers, is meant for this answer and
  // mustn't pile up in the player's record. It is taken before they run, so a change they make to
  // the recorded progress itself isn't in it.
  messages::InitResponse progress = turn.player.progress();
  for (const Subject* subject : AllSubjects())
    if (subject->tellAtStart) subject->tellAtStart(turn, progress);
  return progress;
}

// The last request of a start.
messages::GetLevelsGradingResponse SendStars(Turn& turn, const messages::GetLevelsGradingRequest&) {
  turn.player.set_hasstarted(true);
  return turn.player.stars();
}

void ComeBack(Turn&, const messages::ReconnectNotification&) {}  // it hears what it has missed

messages::Ping AnswerPing(const Turn&, const messages::Ping&) { return {}; }

messages::DisconnectResponse SayGoodbye(Turn& turn, const messages::Disconnect&) {
  turn.player.set_hasstarted(false);
  return {};
}

void SetName(Turn& turn, const messages::SetNameNotification& change) {
  Rename(turn.player, change.name());
}

void KeepTutorial(Turn& turn, const messages::TutorialDone& tutorial) {
  auto& done = *turn.player.mutable_progress()->mutable_tutorials();
  // A tutorial reported twice is kept once.
  if (std::ranges::find(done, tutorial.name()) == done.end()) done.Add()->assign(tutorial.name());
}

void BeginAnew(Turn& turn, const messages::StartNewGamePlus&) {
  // Whatever isn't carried over below falls back to the settings for new players, so anything else
  // that should outlast a new game needs its own line here. The id has to stay, because shared
  // records, such as the shop's transactions and the linked identities, name the player by it.
  records::Account anew = turn.content.settings.newplayer();
  anew.mutable_player()->set_id(turn.player.player().id());
  anew.mutable_player()->set_name(turn.player.player().name());
  *anew.mutable_shop() = turn.player.shop();  // what was paid stays paid
  // Comes last, since the lines above still read the old account.
  turn.player = anew;
}

}  // namespace

const Subject subjects::start = {.answers = {To(CheckVersion), To(SendModel), To(SendTexts),
                                     To(SendProgress), To(SendStars), To(ComeBack), To(AnswerPing),
                                     To(SayGoodbye), To(SetName), To(KeepTutorial), To(BeginAnew)}};
