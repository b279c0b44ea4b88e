#include "server/GameServer.h"

#include <algorithm>
#include <numeric>
#include <stdexcept>
#include <utility>

#include "server/RandomKey.h"

namespace {

// Whoever gets an answer, or asks once more after a login, has done so by then.
constexpr double longestWaySeconds = 5;

// The game knows one of these texts, "SessionSupersededException": another device has taken over.
std::unique_ptr<Message> Error(const std::string& name) {
  auto error = std::make_unique<messages::ServerErrorResponse>();
  error->set_error(name);
  return error;
}

// Before it logs in anew, a game asks for its old session, and tells how far it has read. Where it
// found no server to tell that, time has to say it: the line still carried the request before the
// last answer, so what was sent well before that has arrived.
std::vector<records::SentAnswer> MaybeLost(
    const records::Account& account, const BottleServer& line) {
  std::vector<records::SentAnswer> answers;
  const double last = account.answers().empty() ? 0 : account.answers().rbegin()->sentat();
  for (const records::SentAnswer& sent : account.answers()) {
    const auto lastSeen = line.LastFrameSeenOf(sent.session());
    const bool hasArrived =
        lastSeen ? sent.sequenceno() <= *lastSeen : sent.sentat() < last - longestWaySeconds;
    if (!hasArrived) answers.push_back(sent);
  }
  return answers;
}

std::filesystem::path Made(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  return folder;
}

}  // namespace

GameServer::GameServer(asio::io_context& context, Options given)
    : options(std::move(given)),
      content(options.contentFolder),
      accounts(Made(options.dataFolder) / "accounts.db"),
      certificate(ServerCertificate::Load(options.dataFolder)),
      line(context, options.now,
          [this](ServerSession& session, const Frame& frame) { OnFrame(session, frame); }) {
  certificate.Use(tls);
  for (const auto group : {PlayerAnswers(), LevelAnswers(), GardenAnswers(), OtherAnswers()})
    for (const Answer& answer : group) answers[answer.code] = &answer;
}

uint16_t GameServer::Listen(uint16_t port) { return line.Listen(port); }

uint16_t GameServer::ListenEncrypted(uint16_t port) { return line.ListenEncrypted(port, tls); }

bool GameServer::Push(int64_t playerId, const Message& message) {
  const auto player = players.find(playerId);
  if (player == players.end()) return false;

  LogMessage(*player->second.session, '<', message);
  player->second.session->Send(CodeOf(message), 0, message.SerializeAsString());
  return true;
}

void GameServer::OnFrame(ServerSession& session, const Frame& frame) {
  const auto reply = [&](const Message& answer) {
    if (frame.requestNo == 0) return;
    LogMessage(session, '<', answer);
    session.Send(CodeOf(answer), frame.requestNo, answer.SerializeAsString());
  };
  try {
    const auto message = ParseMessage(frame.code, frame.payload);
    LogMessage(session, '>', *message);
    auto answer = AnswerTo(session, frame, *message);
    // The game waits for an answer to all that has a number, also where there is nothing to say.
    if (!answer) answer = std::make_unique<messages::Ping>();
    reply(*answer);
  } catch (const std::exception& error) {
    options.log("player " + std::to_string(session.playerId) + " ! " + error.what());
    reply(*Error("InternalException"));
  }
}

std::unique_ptr<Message> GameServer::AnswerTo(
    ServerSession& session, const Frame& frame, const Message& message) {
  if (const auto* login = dynamic_cast<const messages::LoginRequest*>(&message))
    return Login(session, frame.requestNo, *login);
  if (session.playerId == 0) return Error("NotLoggedInException");

  // A superseded session stays, and hears why nothing works: closed, its game would log in again
  // and supersede the other one in turn.
  Player& player = players.at(session.playerId);
  if (player.session.get() != &session) return Error("SessionSupersededException");

  if (auto sentBefore = Repeat(player, frame)) return sentBefore;
  return Play(player, frame, message);
}

std::unique_ptr<Message> GameServer::Login(
    ServerSession& session, int requestNo, const messages::LoginRequest& request) {
  std::string credential = request.id();
  auto account = accounts.Find(credential);
  const bool isNew = !account;
  if (isNew) {
    credential = RandomKey(256);
    account = content.settings.newplayer();
    account->mutable_player()->set_name(request.name());
    account = accounts.Create(credential, *account);
  }
  for (int id = 0; id < messages::Booster_ARRAYSIZE; ++id)
    BoosterOf(*account, static_cast<messages::Booster>(id));

  // A game that has just started has forgotten what it asked before.
  const bool hasJustStarted = requestNo == 1;
  if (hasJustStarted) {
    account->clear_answers();
    account->mutable_progress()->set_firstsession(isNew);
    accounts.Save(*account);
  }

  std::vector<records::SentAnswer> maybeLost = MaybeLost(*account, line);
  std::vector<size_t> anyOfThem(maybeLost.size());
  std::iota(anyOfThem.begin(), anyOfThem.end(), 0);

  Player& player = players[account->player().id()];
  if (player.session && player.session.get() != &session)
    Push(account->player().id(), *Error("SessionSupersededException"));
  player = {.session = session.shared_from_this(),
      .appVersion = request.appversionid().empty() ? "1.0" : request.appversionid(),
      .account = *account,
      .maybeLost = std::move(maybeLost),
      .mayComeNext = std::move(anyOfThem),
      .loggedInAt = options.now()};
  session.playerId = account->player().id();

  auto reply = std::make_unique<messages::LoginResponse>();
  *reply->mutable_player() = account->player();
  reply->mutable_player()->set_authid(credential);
  reply->set_registration(isNew);
  return reply;
}

// When a connection can't be resumed, the game logs in again and asks once more, in the same order,
// whatever it has no answer to. Those are the last of what was answered, and then what never came
// here. Nothing may be booked twice, so the former get their old answers.
std::unique_ptr<Message> GameServer::Repeat(Player& player, const Frame& frame) {
  // These end the asking: a game that is back says so, one that begins asks for the version first.
  if (frame.code == CodeOf<messages::ReconnectNotification>() ||
      frame.code == CodeOf<messages::CheckVersionRequest>() ||
      options.now() > player.loggedInAt + longestWaySeconds)
    player.maybeLost.clear();

  // Equal requests may stand at several places; what follows shows which of them are meant.
  std::vector<size_t> following;
  for (const size_t place : player.mayComeNext) {
    if (place >= player.maybeLost.size()) continue;
    const records::SentAnswer& sent = player.maybeLost[place];
    if (sent.requestcode() == frame.code && sent.request() == frame.payload)
      following.push_back(place + 1);
  }
  if (following.empty()) return nullptr;

  player.mayComeNext = following;
  const records::SentAnswer& sent = player.maybeLost[following.back() - 1];
  auto answer = ParseMessage(sent.answercode(), sent.answer());
  Remember(player, player.account, frame, *answer);  // it may get lost once more
  accounts.Save(player.account);
  return answer;
}

std::unique_ptr<Message> GameServer::Play(
    Player& player, const Frame& frame, const Message& message) {
  if (frame.code == CodeOf<messages::ModelRequest>()) ReloadContent();
  const auto known = answers.find(frame.code);
  if (known == answers.end()) return nullptr;

  records::Account account = player.account;
  auto answer = known->second->call(account, message,
      {.content = content, .now = options.now(), .appVersion = player.appVersion});

  // Longer answers are documents. They change nothing, and a game may want them at any time.
  constexpr size_t longestToRemember = 2000;
  if (answer && frame.requestNo != 0 && answer->ByteSizeLong() <= longestToRemember) {
    // This one is new, so the game has asked once more for all that it had lost.
    player.maybeLost.clear();
    auto& sent = *account.mutable_answers();
    const auto isOld = [&](const auto& each) { return each.session() != player.session->id; };
    sent.erase(std::remove_if(sent.begin(), sent.end(), isOld), sent.end());
    Remember(player, account, frame, *answer);
  }
  if (frame.code == CodeOf<messages::Disconnect>()) account.clear_answers();  // a farewell
  if (account.SerializeAsString() != player.account.SerializeAsString()) accounts.Save(account);
  player.account = std::move(account);
  return answer;
}

void GameServer::Remember(const Player& player, records::Account& account, const Frame& frame,
    const Message& answer) const {
  constexpr int longestMemory = 30;  // as many frames as a game keeps to be sent again
  records::SentAnswer& sent = *account.add_answers();
  sent.set_requestcode(frame.code);
  sent.set_request(frame.payload);
  sent.set_answercode(CodeOf(answer));
  sent.set_answer(answer.SerializeAsString());
  sent.set_sentat(options.now());
  sent.set_session(player.session->id);
  sent.set_sequenceno(player.session->NextSequenceNo());
  if (account.answers_size() > longestMemory) account.mutable_answers()->DeleteSubrange(0, 1);
}

// What a designer has changed shows at the next start of a game; a mistake in it changes nothing.
void GameServer::ReloadContent() {
  try {
    content.Reload();
  } catch (const std::exception& error) {
    options.log(std::string("! ") + error.what());
  }
}

void GameServer::LogMessage(
    const ServerSession& session, char direction, const Message& message) const {
  if (!options.logsMessages) return;
  constexpr size_t longestText = 400;
  options.log("player " + std::to_string(session.playerId) + " " + direction + " " +
              TextForLog(message).substr(0, longestText));
}
