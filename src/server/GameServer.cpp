#include "server/GameServer.h"

#include <algorithm>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "server/RandomKey.h"

namespace {

// The game knows one of these texts, "SessionSupersededException": another device has taken over.
std::unique_ptr<Message> Error(const std::string& name) {
  auto error = std::make_unique<messages::ServerErrorResponse>();
  error->set_error(name);
  return error;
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

  Log(*player->second.session, "< " + TextForLog(message));
  player->second.session->Send(CodeOf(message), 0, message.SerializeAsString());
  return true;
}

void GameServer::OnFrame(ServerSession& session, const Frame& frame) {
  std::unique_ptr<Message> answer;
  try {
    const auto message = ParseMessage(frame.code, frame.payload);
    Log(session, "> " + TextForLog(*message));
    answer = AnswerTo(session, frame, *message);
  } catch (const std::exception& error) {
    Log(session, std::string("! ") + error.what());
    answer = Error("InternalException");
  }
  if (frame.requestNo == 0) return;

  // The game waits for an answer to everything that has a number, also where nothing is to be said.
  if (!answer) answer = std::make_unique<messages::Ping>();
  Log(session, "< " + TextForLog(*answer));
  session.Send(CodeOf(*answer), frame.requestNo, answer->SerializeAsString());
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

  std::deque<records::SentAnswer> maybeLost(account->answers().begin(), account->answers().end());
  // The line carried the game's requests until the last of them. What was answered well before that
  // has arrived.
  constexpr double longestWaySeconds = 5;
  while (!maybeLost.empty() &&
         maybeLost.front().sentat() < maybeLost.back().sentat() - longestWaySeconds)
    maybeLost.pop_front();

  Player& player = players[account->player().id()];
  if (player.session && player.session.get() != &session)
    Push(account->player().id(), *Error("SessionSupersededException"));
  player = {.session = session.shared_from_this(),
      .appVersion = request.appversionid().empty() ? "1.0" : request.appversionid(),
      .account = *account,
      .maybeLost = std::move(maybeLost)};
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
      frame.code == CodeOf<messages::CheckVersionRequest>())
    player.maybeLost.clear();

  const auto isSame = [&frame](const records::SentAnswer& sent) {
    return sent.requestcode() == frame.code && sent.request() == frame.payload;
  };
  auto& maybeLost = player.maybeLost;
  if (!player.isRepeating) {
    const auto last = std::find_if(maybeLost.rbegin(), maybeLost.rend(), isSame);
    if (last == maybeLost.rend()) return nullptr;
    player.isRepeating = true;
    maybeLost.erase(maybeLost.begin(), std::prev(last.base()));
  }
  if (maybeLost.empty() || !isSame(maybeLost.front())) return nullptr;

  const records::SentAnswer sent = maybeLost.front();
  maybeLost.pop_front();
  return ParseMessage(sent.answercode(), sent.answer());
}

std::unique_ptr<Message> GameServer::Play(
    Player& player, const Frame& frame, const Message& message) {
  if (frame.code == CodeOf<messages::ModelRequest>()) ReloadContent();
  const auto known = answers.find(frame.code);
  if (known == answers.end()) return nullptr;

  records::Account account = player.account;
  if (frame.code == CodeOf<messages::Disconnect>()) account.clear_answers();  // a farewell
  auto answer = known->second->call(account, message,
      {.content = content, .now = options.now(), .appVersion = player.appVersion});
  if (account.SerializeAsString() == player.account.SerializeAsString()) return answer;

  if (answer && frame.requestNo != 0) {
    records::SentAnswer& sent = *account.add_answers();
    sent.set_requestcode(frame.code);
    sent.set_request(frame.payload);
    sent.set_answercode(CodeOf(*answer));
    sent.set_answer(answer->SerializeAsString());
    sent.set_sentat(options.now());
    constexpr int longestMemory = 30;  // as many frames as a game keeps to be sent again
    if (account.answers_size() > longestMemory) account.mutable_answers()->DeleteSubrange(0, 1);
  }
  accounts.Save(account);
  player.account = std::move(account);
  player.maybeLost.clear();
  return answer;
}

// What a designer has changed shows at the next start of a game; a mistake in it changes nothing.
void GameServer::ReloadContent() {
  try {
    content.Reload();
  } catch (const std::exception& error) {
    options.log(std::string("! ") + error.what());
  }
}

void GameServer::Log(const ServerSession& session, const std::string& what) {
  constexpr size_t longestLine = 400;
  options.log("player " + std::to_string(session.playerId) + " " + what.substr(0, longestLine));
}
