#pragma once

#include <asio/ip/tcp.hpp>
#include <asio/ssl.hpp>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>

// Bytes over one socket, with TLS around them or not. Both ends of the line use it. It can be let
// go of at any time: whatever is under way holds it.
class Wire : public std::enable_shared_from_this<Wire> {
 public:
  explicit Wire(asio::ip::tcp::socket socket) : socket(std::move(socket)) {}

  using Side = asio::ssl::stream_base::handshake_type;
  void StartTls(std::unique_ptr<asio::ssl::stream<asio::ip::tcp::socket&>> stream, Side side,
      std::function<void(asio::error_code)> done);

  // `received` hears how many bytes have come, 0 when the line is broken. One read at a time.
  void Read(std::span<char> space, std::function<void(size_t count)> received);

  // Never waits. What is sent while an earlier write is on its way leaves in one piece after it.
  // A broken line shows when reading.
  void Send(std::string_view bytes);

  // Grows while the other side doesn't read.
  size_t Unsent() const { return writeQueue.size() + writeInProgress.size(); }
  void WhenAllIsSent(std::function<void()> call);  // once, and never when nothing is unsent

  void Close();           // nobody who reads is called any more
  void CloseAfterSend();  // the same, but what was sent still leaves

  asio::ip::tcp::socket socket;

 private:
  void Through(auto action);
  void Write();

  std::unique_ptr<asio::ssl::stream<asio::ip::tcp::socket&>> tls;
  std::string writeQueue;
  std::string writeInProgress;
  std::function<void()> whenAllIsSent;
  bool closing = false;
};
