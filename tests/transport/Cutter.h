#pragma once

#include <algorithm>
#include <asio.hpp>
#include <memory>

#include "net/transport/NetworkLoop.h"
#include "protocol/Wire.h"

// Stands between client and server, and cuts lines after some bytes, whoever sent them. What has
// not passed by then is lost.
class Cutter {
 public:
  Cutter(NetworkLoop& loop, uint16_t serverPort)
      : loop(loop),
        server(asio::ip::address_v4::loopback(), serverPort),
        acceptor(loop.Context(), {asio::ip::address_v4::loopback(), 0}) {
    Accept();
  }
  ~Cutter() {
    acceptor.close();
    Cut();
    while (loop.RunReady()) {
    }
  }

  uint16_t Port() const { return acceptor.local_endpoint().port(); }

  // The next lines, as many as `cuts`, each after so many bytes; the first of them may be open.
  void CutLines(int count, size_t afterBytes) {
    cuts = count;
    cutAfter = afterBytes;
    bytesPassed = 0;
  }

  size_t bytesPassed = 0;  // on the last line

 private:
  void Accept() {
    acceptor.async_accept([this](asio::error_code error, asio::ip::tcp::socket socket) {
      if (error) return;
      asio::ip::tcp::socket toServer(loop.Context());
      toServer.connect(server, error);
      if (!error) {
        // Small pieces would wait for real time to pass.
        socket.set_option(asio::ip::tcp::no_delay(true));
        toServer.set_option(asio::ip::tcp::no_delay(true));
        bytesPassed = 0;
        wires[0] = std::make_shared<Wire>(std::move(socket));
        wires[1] = std::make_shared<Wire>(std::move(toServer));
        Pass(0);
        Pass(1);
      }
      Accept();
    });
  }

  void Pass(int from) {
    wires[from]->Read(buffers[from], [this, from](size_t count) {
      if (count == 0) return Cut();

      if (cuts > 0) count = std::min(count, cutAfter - bytesPassed);
      bytesPassed += count;
      wires[1 - from]->Send({buffers[from], count});
      if (cuts == 0 || bytesPassed < cutAfter) return Pass(from);
      --cuts;
      Cut();
    });
  }

  void Cut() {
    for (const auto& wire : wires)
      if (wire) wire->CloseAfterSend();
  }

  NetworkLoop& loop;
  asio::ip::tcp::endpoint server;
  asio::ip::tcp::acceptor acceptor;
  int cuts = 0;
  size_t cutAfter = 0;
  std::shared_ptr<Wire> wires[2];
  char buffers[2][4096];
};
