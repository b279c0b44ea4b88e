#include "server/BottleServer.h"

#include <asio.hpp>
#include <charconv>

#include "protocol/FrameReader.h"
#include "protocol/Upgrade.h"
#include "protocol/Wire.h"
#include "server/RandomKey.h"

using asio::ip::tcp;

struct BottleServer::Client {
  explicit Client(tcp::socket socket) : wire(std::make_shared<Wire>(std::move(socket))) {}

  std::shared_ptr<Wire> wire;
  FrameReader reader;
  std::shared_ptr<ServerSession> session;  // none before the upgrade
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
  return acceptors.back()->local_endpoint().port();
}

void BottleServer::AcceptNext(std::shared_ptr<tcp::acceptor> acceptor, asio::ssl::context* tls) {
  acceptor->async_accept([this, acceptor, tls](asio::error_code error, tcp::socket socket) {
    if (!acceptor->is_open()) return;
    AcceptNext(acceptor, tls);
    if (error) return;

    asio::error_code ignored;
    socket.set_option(tcp::no_delay(true), ignored);
    const auto client = std::make_shared<Client>(std::move(socket));
    clients.insert(client);
    if (!tls) return ReadUpgrade(client);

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
    if (const auto text = client->reader.TakeText()) return Upgrade(client, *text);
    ReadUpgrade(client);
  });
}

void BottleServer::Upgrade(std::shared_ptr<Client> client, const std::string& text) {
  const auto request = HttpRequest::Parse(text);
  client->session = request ? FindSession(*request) : nullptr;
  if (!client->session) {
    client->wire->Send(HttpResponse("HTTP/1.1 400 Bad Request").FormatString());
    return Drop(client);
  }

  HttpResponse answer("HTTP/1.1 101 Switching Protocols");
  answer.setHeader("connection", "upgrade");
  answer.setHeader("upgrade", "bottle");
  answer.setHeader("bottle-session", client->session->id);
  client->wire->Send(answer.FormatString());
  client->session->wire = client->wire;
  TakeFrames(client);
}

std::shared_ptr<ServerSession> BottleServer::FindSession(const HttpRequest& request) {
  if (request.getHeader("upgrade") != "bottle") return nullptr;

  constexpr double longestAbsence = 15 * 60;
  std::erase_if(sessions, [this](const auto& entry) {
    return !entry.second->wire && now() - entry.second->awaySince > longestAbsence;
  });

  const auto id = request.getHeader("bottle-session");
  constexpr size_t digitsOfId = 32;
  if (!id) {
    const auto session = std::make_shared<ServerSession>(RandomKey(4 * digitsOfId));
    return sessions[session->id] = session;
  }

  const auto known = sessions.find(*id);
  const std::string last = request.getHeader("bottle-last-seq-received").value_or("");
  int lastSeqReceived = -1;
  std::from_chars(last.data(), last.data() + last.size(), lastSeqReceived);
  if (known == sessions.end() || !known->second->ResumeAfter(lastSeqReceived)) {
    if (id->size() == digitsOfId) lastSeqOfLostSessions[*id] = lastSeqReceived;
    return nullptr;
  }

  // Its old line may have broken without a word.
  for (const auto& client : std::set(clients))
    if (client->session == known->second) Drop(client);
  return known->second;
}

std::optional<int> BottleServer::LastFrameSeenOf(const std::string& lostSession) const {
  const auto found = lastSeqOfLostSessions.find(lostSession);
  if (found == lastSeqOfLostSessions.end()) return std::nullopt;
  return found->second;
}

void BottleServer::ReadFrames(std::shared_ptr<Client> client) {
  client->wire->Read(client->reader.Space(), [this, client](size_t count) {
    if (count == 0) return Drop(client);

    client->reader.Received(count);
    TakeFrames(client);
  });
}

void BottleServer::TakeFrames(std::shared_ptr<Client> client) {
  try {
    while (const auto frame = client->reader.TakeFrame()) {
      ServerSession& session = *client->session;
      session.OnClientSpoke();
      if (frame->sequenceNo <= session.lastSeqHandled) continue;  // sent again after a broken line

      session.lastSeqHandled = frame->sequenceNo;
      onFrame(session, *frame);
    }
  } catch (const std::runtime_error&) {
    return Drop(client);  // these bytes are no frames
  }
  ReadFrames(client);
}

void BottleServer::Drop(std::shared_ptr<Client> client) {
  client->dropped = true;
  client->wire->CloseAfterSend();
  clients.erase(client);
  if (!client->session) return;

  client->session->wire = nullptr;
  client->session->clientHasSpoken = false;
  client->session->awaySince = now();
}
