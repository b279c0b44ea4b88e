/*
 * Takes each connection through a chain of callbacks: accept, TLS where wanted, the HTTP upgrade,
 * then a loop that reads frames and hands them to onFrame. A Client ends with its connection,
 * while its ServerSession stays in the sessions map and gets a new wire when the game comes back
 * with its id. Drop ends a connection at whatever stage it is, and steps that were put off look at
 * dropped before they go on. Nothing here locks, so all calls and callbacks must come one at a
 * time.
 */
#include "server/BottleServer.h"

#include <asio.hpp>
#include <charconv>
#include <optional>

#include "protocol/FrameReader.h"
#include "protocol/Upgrade.h"
#include "protocol/Wire.h"
#include "server/RandomKey.h"

using asio::ip::tcp;

namespace {

constexpr auto moment = std::chrono::milliseconds(20);

void After(asio::io_context& context, std::chrono::milliseconds delay, std::function<void()> work) {
  const auto timer = std::make_shared<asio::steady_timer>(context, delay);
  // The handler holds the timer, which would otherwise be destroyed at the end of this function
  // and cancel the wait.
  timer->async_wait([timer, work = std::move(work)](asio::error_code) { work(); });
}

}  // namespace

struct BottleServer::Client {
  Client(tcp::socket socket, double now)
      : wire(std::make_shared<Wire>(std::move(socket))), waitingSince(now) {}

  std::shared_ptr<Wire> wire;
  FrameReader reader;
  std::string upgrade;                     // what it has asked for
  std::shared_ptr<ServerSession> session;  // none before the upgrade
  std::optional<Frame> frame;              // the next one to be handled
  double waitingSince;                     // the server for it: to say something, or to read
  bool isDeaf = false;                     // it reads nothing, and so gets no further answers
  bool dropped = false;
};

BottleServer::BottleServer(asio::io_context& context, Now now, OnFrame onFrame)
    : context(context), now(std::move(now)), onFrame(std::move(onFrame)) {}

BottleServer::~BottleServer() {
  for (const auto& acceptor : acceptors) acceptor->close();
  while (!clients.empty()) Drop(*clients.begin());
}

uint16_t BottleServer::Listen(uint16_t port) { return Accept(port, nullptr); }

uint16_t BottleServer::ListenEncrypted(uint16_t port, asio::ssl::context& tls) {
  return Accept(port, &tls);
}

uint16_t BottleServer::Accept(uint16_t port, asio::ssl::context* tls) {
  const tcp::endpoint thisMachine(asio::ip::address_v4::loopback(), port);
  acceptors.push_back(std::make_shared<tcp::acceptor>(context, thisMachine));
  AcceptNext(acceptors.back(), tls);
  // With port 0 the system has picked one, and only the acceptor knows which.
  return acceptors.back()->local_endpoint().port();
}

void BottleServer::AcceptNext(std::shared_ptr<tcp::acceptor> acceptor, asio::ssl::context* tls) {
  acceptor->async_accept([this, acceptor, tls](asio::error_code error, tcp::socket socket) {
    // The destructor closes the acceptor, and this handler may still run after it. So it looks at
    // the acceptor, which it holds itself, before it touches anything of the server.
    if (!acceptor->is_open()) return;
    if (error) {  // of which there are many at once when the machine has no handles left
      // Tries again after 5 * 20 = 100 ms, for an immediate try would most likely fail the same
      // way and keep the machine busy.
      return After(context, 5 * moment, [this, acceptor, tls] {
        if (acceptor->is_open()) AcceptNext(acceptor, tls);
      });
    }
    // Stands before the returns below, which would otherwise end the accepting on this port.
    AcceptNext(acceptor, tls);

    // With an error code the call can't throw out of the handler when the peer is gone already.
    asio::error_code ignored;
    socket.set_option(tcp::no_delay(true), ignored);
    const auto client = std::make_shared<Client>(std::move(socket), now());
    clients.insert(client);
    if (!tls) return ReadUpgrade(client);

    // The stream only refers to the socket, which stays in the wire, so it must not outlive the
    // wire.
    auto stream = std::make_unique<asio::ssl::stream<tcp::socket&>>(client->wire->socket, *tls);
    client->wire->StartTls(
        std::move(stream), asio::ssl::stream_base::server, [this, client](asio::error_code error) {
          if (client->dropped) return;
          if (error) return Drop(client);
          ReadUpgrade(client);
        });
  });
}

void BottleServer::ReadUpgrade(std::shared_ptr<Client> client) {
  client->wire->Read(client->reader.Space(), [this, client](size_t count) {
    if (count == 0) return Drop(client);

    client->reader.Received(count);
    const auto text = client->reader.TakeText();
    // The request may come in pieces: reads on until the reader has all of it.
    if (!text) return ReadUpgrade(client);
    client->upgrade = *text;
    Upgrade(client);
  });
}

void BottleServer::Upgrade(std::shared_ptr<Client> client) {
  const auto request = HttpRequest::Parse(client->upgrade);
  try {
    // Each try begins with the stored text again, since onLostSession may throw NotNow. Until
    // FindSession returns, the client has no session and has heard nothing.
    client->session = request ? FindSession(*request) : nullptr;
  } catch (const NotNow&) {
    return InAMoment(client, &BottleServer::Upgrade);
  }
  if (!client->session) {
    client->wire->Send(HttpResponse("HTTP/1.1 400 Bad Request").FormatString());
    // Drop closes the wire only after what is unsent, so the refusal can still arrive.
    return Drop(client);
  }

  HttpResponse answer("HTTP/1.1 101 Switching Protocols");
  answer.setHeader("connection", "upgrade");
  answer.setHeader("upgrade", "bottle");
  answer.setHeader("bottle-session", client->session->id);
  client->wire->Send(answer.FormatString());
  // Set after the 101 has been handed to the wire, so that nothing the session sends on it can
  // come before that answer.
  client->session->wire = client->wire;
  // Asks the reader before the wire, because frames may have come in together with the upgrade
  // request.
  TakeFrames(client);
}

std::shared_ptr<ServerSession> BottleServer::FindSession(const HttpRequest& request) {
  if (request.getHeader("upgrade") != "bottle") return nullptr;

  const auto id = request.getHeader("bottle-session");
  if (!id) {
    const auto session = std::make_shared<ServerSession>(RandomKey(128));
    return sessions[session->id] = session;
  }

  const auto known = sessions.find(*id);
  const std::string last = request.getHeader("bottle-last-seq-received").value_or("");
  int lastSeqReceived = -1;
  // Without a number at the start of the header, from_chars leaves the -1 as it is.
  std::from_chars(last.data(), last.data() + last.size(), lastSeqReceived);
  if (known == sessions.end() || !known->second->ResumeAfter(lastSeqReceived)) {
    if (onLostSession) onLostSession(*id, lastSeqReceived);
    return nullptr;
  }

  // Its old line may have broken without a word.
  for (const auto& client : std::set(clients))
    if (client->session == known->second) Drop(client);
  return known->second;
}

void BottleServer::ReadFrames(std::shared_ptr<Client> client) {
  client->wire->Read(client->reader.Space(), [this, client](size_t count) {
    if (count == 0) return Drop(client);

    client->reader.Received(count);
    TakeFrames(client);
  });
}

// Some at a time, then it is the others' turn.
void BottleServer::TakeFrames(std::shared_ptr<Client> client) {
  const auto goOn = [this, client] {
    if (!client->dropped) TakeFrames(client);
  };
  try {
    constexpr int mostAtATime = 50;
    for (int i = 0; i < mostAtATime; ++i) {
      // With more than MAX_LENGTH bytes unsent, no further frame is handled until all of them have
      // gone. The return below comes before waitingSince is set, which thus keeps the time of the
      // last progress for TimeHasPassed.
      client->isDeaf = client->wire->Unsent() > FrameCodec::MAX_LENGTH;
      if (client->isDeaf) return client->wire->WhenAllIsSent(goOn);
      client->waitingSince = now();
      // A frame that is still here was put off by NotNow. It goes first, which keeps the order.
      if (!client->frame) client->frame = client->reader.TakeFrame();
      if (!client->frame) return ReadFrames(client);
      HandleFrame(*client);
    }
  } catch (const NotNow&) {
    return InAMoment(client, &BottleServer::TakeFrames);
  } catch (const std::runtime_error&) {
    // A runtime_error that onFrame lets out ends the connection here as well.
    return Drop(client);  // these bytes are no frames
  }
  asio::post(context, goOn);
}

void BottleServer::HandleFrame(Client& client) {
  ServerSession& session = *client.session;
  session.OnClientSpoke();
  // After frame 7, a repeated 6 or 7 is skipped and 8 is passed on.
  const bool isNew = client.frame->sequenceNo > session.lastSeqHandled;  // not sent once more
  if (isNew) onFrame(session, *client.frame);

  // Comes after onFrame: when that throws NotNow, number and frame stay as they were, and the
  // frame still counts as new at the next try. The maximum keeps a repeated 6 from lowering 7, or
  // 7 would be handled twice.
  session.lastSeqHandled = std::max(session.lastSeqHandled, client.frame->sequenceNo);
  client.frame.reset();
}

void BottleServer::InAMoment(std::shared_ptr<Client> client, Step step) {
  After(context, moment, [this, client, step] {
    if (!client->dropped) (this->*step)(client);
  });
}

void BottleServer::TimeHasPassed() {
  constexpr double longestSilence = 10;  // before the upgrade
  constexpr double longestDeafness = 60;
  // Goes over a copy, because Drop takes clients out of the set.
  for (const auto& client : std::set(clients)) {
    const double waiting = now() - client->waitingSince;
    // Before the upgrade the time runs from the accept, however much is sent meanwhile. Afterwards
    // silence is allowed, and only a client that leaves its answers unread has to go.
    if (client->session ? client->isDeaf && waiting > longestDeafness : waiting > longestSilence)
      Drop(client);
  }

  constexpr double longestAbsence = 15 * 60;
  std::erase_if(sessions, [this](const auto& entry) {
    const ServerSession& session = *entry.second;
    return !session.wire && (session.saidGoodbye || now() - session.awaySince > longestAbsence);
  });
}

// Takes the pointer by value: the destructor passes the set's own element, which erase destroys.
void BottleServer::Drop(std::shared_ptr<Client> client) {
  client->dropped = true;
  clients.erase(client);
  client->wire->CloseAfterSend();
  // Holds the wire alone, so that neither the client nor the server has to last until then.
  if (client->wire->Unsent() > 0)  // to somebody who may never read it
    After(context, std::chrono::seconds(5), [wire = client->wire] { wire->Close(); });
  if (!client->session) return;

  // Clears whatever wire the session has. That is why FindSession drops the old client before
  // Upgrade sets the new wire.
  client->session->wire = nullptr;
  client->session->clientHasSpoken = false;
  client->session->awaySince = now();
}
