#include "server/GameServer.h"

#include <algorithm>
#include <asio/post.hpp>
#include <numeric>
#include <stdexcept>
#include <utility>

#include "server/RandomKey.h"
#include "server/subjects/Balances.h"
#include "server/subjects/PartnerSurvey.h"

namespace {

// The game knows one of these texts, "SessionSupersededException": another device has taken over.
messages::ServerErrorResponse Error(const std::string& name) {
  messages::ServerErrorResponse error;
  error.set_error(name);
  return error;
}

std::string DigestOf(const Frame& request) {
  return Digest(std::to_string(request.code) + " " + request.payload);
}

std::filesystem::path Made(const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  return folder;
}

}  // namespace

GameServer::GameServer(asio::io_context& context, Options given)
    : context(context),
      options(std::move(given)),
      content(options.contentFolder),
      database(Made(options.dataFolder) / "accounts.db"),
      accounts(database),
      sent(database),
      testStore(TestStoreKey::Load(options.dataFolder / "testStore.pem")),
      certificate(ServerCertificate::Load(options.dataFolder)),
      line(context, options.now,
          [this](ServerSession& session, const Frame& frame) { OnFrame(session, frame); }) {
  certificate.Use(tls);
  for (const Subject* subject : AllSubjects())
    for (const Answer& answer : subject->answers) answers[answer.code] = &answer;

  line.onLostSession = [this](const std::string& session, int lastSeqReceived) {
    try {
      Database::Transaction transaction(database);
      sent.OnLostSession(session, lastSeqReceived);
      transaction.Commit();
    } catch (const Database::NotNow&) {
      throw BottleServer::NotNow();
    }
  };
}

uint16_t GameServer::Listen(uint16_t port) { return line.Listen(port); }

uint16_t GameServer::ListenEncrypted(uint16_t port) { return line.ListenEncrypted(port, tls); }

void GameServer::TimeHasPassed() {
  line.TimeHasPassed();
  std::erase_if(players, [](const auto& entry) { return entry.second.session.expired(); });
  KeepSurveysTaken();

  if (!waitingForTime->empty()) return;  // so many are there that a second is too short for them
  for (const auto& [id, player] : players) waitingForTime->push_back(id);
  PassTime();
}

// For some players at a time, then it is the turn of those who ask something.
void GameServer::PassTime() {
  constexpr int mostAtATime = 20;
  for (int i = 0; i < mostAtATime && !waitingForTime->empty(); ++i) {
    const auto player = players.find(waitingForTime->back());
    waitingForTime->pop_back();
    if (player != players.end()) PassTime(player->second);
  }
  if (waitingForTime->empty()) return;
  asio::post(context, [this, goesOn = std::weak_ptr(waitingForTime)] {
    if (!goesOn.expired()) PassTime();
  });
}

void GameServer::PassTime(Player& player) {
  try {
    TakeTurn(player, nullptr, [&player](Turn& turn) {
      for (const Subject* subject : AllSubjects())
        if (subject->timeHasPassed && turn.player.hasstarted()) subject->timeHasPassed(turn);
      if (player.needsRecord) turn.Push(PlayerRecord(turn.player), Keep::Not);
      return nullptr;
    });
    player.needsRecord = false;
  } catch (const Database::NotNow&) {  // a second later it is time again
  } catch (const std::exception& error) {
    options.log("player " + std::to_string(player.id) + " ! " + error.what());
  }
}

bool GameServer::Push(int64_t playerId, const Message& message) {
  const auto player = players.find(playerId);
  const auto session = player == players.end() ? nullptr : player->second.session.lock();
  if (session) Say(*session, 0, message);
  return session != nullptr;
}

void GameServer::OnSurveyTaken(const std::string& playerId) {
  surveysTaken.push_back(playerId);
  KeepSurveysTaken();
}

// The partner says it only once, and it may be a bad moment.
void GameServer::KeepSurveysTaken() {
  for (; !surveysTaken.empty(); surveysTaken.pop_back()) {
    try {
      const std::string& key = content.settings.partnersurvey().key();
      const auto player = accounts.Find(Decipher(surveysTaken.back(), key));
      if (player) LetHappen(*player, SurveyIsTaken);
    } catch (const Database::NotNow&) {
      return;  // in a second
    } catch (const std::exception& error) {
      options.log(std::string("! ") + error.what());
    }
  }
}

void GameServer::LetHappen(int64_t playerId, const std::function<void(Turn& turn)>& act) {
  Player away = {.id = playerId};
  const auto there = players.find(playerId);
  TakeTurn(there == players.end() ? away : there->second, nullptr, [&](Turn& turn) {
    act(turn);
    return nullptr;
  });
}

void GameServer::OnFrame(ServerSession& session, const Frame& frame) {
  try {
    Hear(session, {frame, *ParseMessage(frame.code, frame.payload)});
    trouble.clear();
  } catch (const Database::NotNow& reason) {
    if (std::exchange(trouble, reason.what()) != reason.what()) options.log("! " + trouble);
    throw BottleServer::NotNow();
  } catch (const std::exception& error) {
    options.log("player " + std::to_string(session.playerId) + " ! " + error.what());
    if (frame.requestNo != 0) Say(session, frame.requestNo, Error("InternalException"));
  }
}

void GameServer::Hear(ServerSession& session, const Request& request) {
  if (const auto* login = dynamic_cast<const messages::LoginRequest*>(&request.message))
    return Login(session, request, *login);

  const auto found = players.find(session.playerId);
  if (found == players.end()) return Reply(session, request, Error("NotLoggedInException"));

  // A superseded session stays, and hears why nothing works: closed, its game would log in again
  // and supersede the other one in turn.
  Player& player = found->second;
  if (player.session.lock().get() != &session)
    return Reply(session, request, Error("SessionSupersededException"));

  if (player.hasToHear) sent.OnSignOfLife(session.id, options.now());
  const int code = request.frame.code;
  if (code == CodeOf<messages::ReconnectNotification>()) player.maybeLost.clear();  // it has all
  if (Repeat(player, session, request)) return;
  if (code == CodeOf<messages::ModelRequest>()) ReloadContent();
  AnswerTo(player, session, request);
  // Not before: what can't be stored at the moment is heard once more.
  if (request.frame.requestNo == 0) LogEvent(player, request.message);
}

void GameServer::AnswerTo(Player& player, ServerSession& session, const Request& request) {
  // The game waits for an answer to all that has a number, also where there is nothing to say.
  const auto known = answers.find(request.frame.code);
  if (known == answers.end()) return Reply(session, request, messages::Ping());
  const Answer& answer = *known->second;
  if (!answer.books) {
    Turn turn = TurnOf(player);
    return Reply(session, request, *answer.call(turn, request.message));
  }
  TakeTurn(
      player, &request, [&](Turn& turn) { return Book(player, turn, session, request, answer); });
}

void GameServer::Login(
    ServerSession& session, const Request& request, const messages::LoginRequest& login) {
  Database::Transaction transaction(database);
  std::string credential = login.id();
  auto id = accounts.Find(credential);
  const bool isNew = !id;
  if (isNew) {
    credential = RandomKey(256);
    id = accounts.Create(credential, content.settings.newplayer());
  }

  Turn turn(accounts, content, *id, options.now());
  if (!login.name().empty()) Rename(turn.player, login.name());
  if (isNew) turn.player.mutable_progress()->set_firstsession(true);
  // The first request of all: the game has just started, and forgotten what it asked before.
  if (request.frame.requestNo == 1) {
    turn.player.set_hasstarted(false);
    turn.player.mutable_progress()->set_firstsession(isNew);
    sent.OnGameEnds(*id);
  }
  turn.Store();
  std::vector<SentMessages::Answer> maybeLost = sent.AnswersMaybeLost(*id);
  transaction.Commit();

  Player& player = players[*id];
  const auto older = player.session.lock();
  if (older && older.get() != &session) Say(*older, 0, Error("SessionSupersededException"));

  std::vector<size_t> anyOfThem(maybeLost.size());
  std::iota(anyOfThem.begin(), anyOfThem.end(), 0);
  player = {.id = *id,
      .session = session.shared_from_this(),
      .appVersion = login.appversionid().empty() ? "1.0" : login.appversionid(),
      .credential = credential,
      .maybeLost = std::move(maybeLost),
      .mayComeNext = std::move(anyOfThem)};
  session.playerId = *id;

  messages::LoginResponse reply;
  *reply.mutable_player() = PlayerRecord(turn.player);
  reply.mutable_player()->set_authid(credential);
  reply.set_registration(isNew);
  Reply(session, request, reply);
}

// When a connection can't be resumed, the game logs in again and asks once more, in the same order,
// whatever it has no answer to. Those are the last of what was answered, and then what never came
// here. Nothing may be booked twice, so the former get their old answers.
bool GameServer::Repeat(Player& player, ServerSession& session, const Request& request) {
  const std::string digest = player.maybeLost.empty() ? "" : DigestOf(request.frame);
  // Equal requests may stand at several places; what follows shows which of them are meant.
  std::vector<size_t> following;
  for (const size_t place : player.mayComeNext) {
    if (place < player.maybeLost.size() && player.maybeLost[place].request == digest)
      following.push_back(place + 1);
  }
  if (following.empty()) return false;

  // What is lost for sure comes from the first on; else the latest balance is the better one.
  const bool isSure = player.maybeLost.front().isLost;
  const SentMessages::Answer& answer =
      player.maybeLost[(isSure ? following.front() : following.back()) - 1];
  Database::Transaction transaction(database);
  sent.SentAgain(player.id, answer, {session.id, session.NextSequenceNo(), options.now()});
  transaction.Commit();

  player.mayComeNext = std::move(following);
  player.needsRecord = true;
  Reply(session, request, *ParseMessage(answer.code, answer.payload));
  return true;
}

// What a request changes, with the moments in a game's life that it marks.
std::unique_ptr<Message> GameServer::Book(Player& player, Turn& turn, ServerSession& session,
    const Request& request, const Answer& answer) {
  const bool wasRunning = turn.player.hasstarted();
  auto reply = answer.call(turn, request.message);
  const bool isRunning = turn.player.hasstarted();

  const bool isBack = request.frame.code == CodeOf<messages::ReconnectNotification>();
  if (isRunning && (!wasRunning || isBack)) {
    for (const auto& [push, keep] : sent.TakePushesMaybeLost(player.id, session.id)) {
      turn.Push(*push, keep);
      player.needsRecord = true;
    }
  }
  if (isRunning && !wasRunning) {
    for (const Subject* subject : AllSubjects())
      if (subject->gameHasStarted) subject->gameHasStarted(turn);
  }
  session.saidGoodbye = request.frame.code == CodeOf<messages::Disconnect>();
  if (session.saidGoodbye || (wasRunning && !isRunning)) sent.OnGameEnds(player.id);
  return reply;
}

Turn GameServer::TurnOf(const Player& player) {
  Turn turn(accounts, content, player.id, options.now());
  turn.appVersion = player.appVersion;
  turn.credential = player.credential;
  if (content.settings.shop().acceptsteststore()) turn.testStore = &testStore;
  return turn;
}

void GameServer::TakeTurn(Player& player, const Request* request, const Act& act) {
  const auto session = player.session.lock();
  Database::Transaction transaction(database);
  Turn turn = TurnOf(player);
  auto answer = act(turn);
  turn.Store();

  SentMessages::Carrier carrier = {session ? session->id : "", 0, turn.now};
  if (session) carrier.sequenceNo = session->NextSequenceNo();
  const bool isAsked = request && request->frame.requestNo != 0;
  if (isAsked) {
    if (!answer) answer = std::make_unique<messages::Ping>();
    if (!player.hasAskedForAll) sent.ForgetAnswersBefore(player.id, carrier.session);
    sent.AddAnswer(player.id, DigestOf(request->frame), *answer, carrier);
    ++carrier.sequenceNo;
  }
  for (const auto& [push, keep] : turn.pushed) {
    if (keep != Keep::Not) sent.AddPush(player.id, *push, keep, carrier);
    if (keep == Keep::TillHeard) player.hasToHear = true;
    ++carrier.sequenceNo;
  }
  transaction.Commit();

  if (isAsked) {  // This one is new, so the game has asked once more for all that it had lost.
    player.hasAskedForAll = true;
    player.maybeLost.clear();
  }
  if (!session) return;
  if (request && !answer) answer = std::make_unique<messages::Ping>();
  if (request) Reply(*session, *request, *answer);
  for (const auto& [push, keep] : turn.pushed) Say(*session, 0, *push);
}

void GameServer::Reply(
    ServerSession& session, const Request& request, const Message& answer) const {
  LogMessage(session, '>', request.message);
  if (request.frame.requestNo != 0) Say(session, request.frame.requestNo, answer);
}

void GameServer::Say(ServerSession& session, int requestNo, const Message& message) const {
  LogMessage(session, '<', message);
  session.Send(CodeOf(message), requestNo, message.SerializeAsString());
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

void GameServer::LogEvent(const Player& player, const Message& notification) const {
  const std::string text = TextForLog(notification);  // its name and its fields
  const size_t space = text.find(' ');
  options.events("{\"time\":" + std::to_string(static_cast<int64_t>(options.now())) +
                 ",\"player\":" + std::to_string(player.id) + ",\"event\":\"" +
                 text.substr(0, space) + "\",\"data\":" + text.substr(space + 1) + "}");
}
