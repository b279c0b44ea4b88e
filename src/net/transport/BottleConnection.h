#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "net/transport/CertificatePins.h"
#include "net/transport/NetworkLoop.h"

class Wire;

// Where a game server listens.
struct Endpoint {
  std::string host;
  uint16_t port = 443;
  bool encrypted = true;
  std::vector<std::string> certificatePins;  // see CertificatePins.h
  std::string path = "/";
};

// One attempt to reach a server: looks its name up, tries one address after the other and carries
// bytes once one has answered. It is never used again after that; a new attempt is a new object.
// Everything happens on the network loop.
class BottleConnection : public std::enable_shared_from_this<BottleConnection> {
 public:
  enum class State { IDLE, DNS, TCP, SSL, CONNECTED, ERROR };

  static constexpr NetworkLoop::Milliseconds DNS_TIMEOUT{10'000};
  static constexpr NetworkLoop::Milliseconds TCP_TIMEOUT{20'000};  // for each address
  static constexpr NetworkLoop::Milliseconds SSL_TIMEOUT{20'000};  // for each address

  BottleConnection(NetworkLoop& loop, const Endpoint& endpoint);
  ~BottleConnection();

  // `done` hears what went wrong, or "" when the server has answered.
  void Connect(std::function<void(const std::string& error)> done);

  // Once connected, as in protocol/Wire.h.
  void Read(std::span<char> space, std::function<void(size_t count)> received);
  void Send(std::string_view bytes);

  void Dispose();           // nobody is called any more
  void DisposeAfterSend();  // the same, but what was sent still leaves

 private:
  void ConnectToNextAddress();
  void StartTls();
  void Finish(State state, const std::string& error);

  NetworkLoop& loop;
  std::string host;
  uint16_t port;
  bool encrypted;
  CertificatePins certificatePins;

  State state = State::IDLE;
  std::vector<std::string> addresses;
  size_t addressIndex = 0;
  std::string addressError;  // why the address tried last was of no use
  NetworkLoop::Timer timer;
  std::shared_ptr<Wire> wire;  // to the address being tried
  std::function<void(const std::string& error)> done;
};
