#pragma once

#include <doctest/doctest.h>

#include <asio.hpp>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "net/transport/ZiviveVidazu.h"
#include "protocol/FrameReader.h"
#include "protocol/Wire.h"

using namespace std::chrono_literals;

// Clients and servers in one thread, with a clock that the test drives.
class TestNetwork {
 public:
  explicit TestNetwork(NetworkLoop::FindAddresses findAddresses = {})
      : loop([this] { return time; }, std::move(findAddresses)) {}

  void Settle() {
    for (int idle = 0; idle < 5; ++idle)
      if (loop.RunReady()) idle = -1;
  }

  // A second at a time, so that timers which start others run in their order.
  void Wait(std::chrono::milliseconds duration) {
    Settle();
    for (const auto end = time + duration; time < end; Settle())
      time = std::min<std::chrono::milliseconds>(time + 1s, end);
  }

  // For what other threads do: waits for it, whatever it takes.
  void Until(auto happened) {
    while (!happened()) {
      if (!loop.RunReady()) std::this_thread::yield();
    }
  }

  double Seconds() const { return time.count() / 1000.0; }

  std::chrono::milliseconds time = 0ms;
  NetworkLoop loop;
};

// A server that says what it is told to, whatever the protocol thinks of it.
class ScriptedServer {
 public:
  ScriptedServer(TestNetwork& network, std::string answer)
      : answer(std::move(answer)),
        network(network),
        acceptor(network.loop.Context(), {asio::ip::address_v4::loopback(), 0}) {
    Accept();
  }
  ~ScriptedServer() {
    acceptor.close();
    HangUp();
    network.Settle();
  }

  Endpoint Address() const {
    return {.host = "127.0.0.1", .port = acceptor.local_endpoint().port(), .encrypted = false};
  }

  void HangUp() {
    if (wire) wire->Close();
  }

  std::string answer;                 // to each upgrade; "": hangs up at once
  std::vector<double> connectedAt;    // in seconds
  std::vector<std::string> upgrades;  // what clients have asked for
  std::string frames;                 // bytes that came after the last upgrade
  std::shared_ptr<Wire> wire;         // to the client that came last

 private:
  void Accept() {
    acceptor.async_accept([this](asio::error_code error, asio::ip::tcp::socket socket) {
      if (error) return;
      connectedAt.push_back(network.Seconds());
      wire = std::make_shared<Wire>(std::move(socket));
      reader.Clear();
      frames.clear();
      if (answer.empty()) {
        HangUp();
      } else {
        Read(false);
      }
      Accept();
    });
  }

  void Read(bool upgraded) {
    wire->Read(reader.Space(), [this, upgraded](size_t count) {
      if (count == 0) return;
      if (upgraded) {
        frames.append(reader.Space().data(), count);
        return Read(true);
      }
      reader.Received(count);
      const auto request = reader.TakeText();
      if (request) {
        upgrades.push_back(*request);
        wire->Send(answer);
      }
      Read(request.has_value());
    });
  }

  TestNetwork& network;
  asio::ip::tcp::acceptor acceptor;
  FrameReader reader;
};
