/*
 * Carries bytes over one socket, plain or through TLS, with at most one write under way. Send
 * fills a queue, Write hands it over as a whole, and the end of that write starts the next until
 * the queue is empty; only then is a pending close carried out and the waiting caller told. Each
 * operation that is started holds the object through shared_from_this, so a shared_ptr must own
 * it.
 */
#include "protocol/Wire.h"

#include <asio.hpp>
#include <utility>

void Wire::StartTls(std::unique_ptr<asio::ssl::stream<asio::ip::tcp::socket&>> stream, Side side,
    std::function<void(asio::error_code)> done) {
  // From here on Through picks TLS, even before the handshake is over, so reads and writes belong
  // after `done`.
  tls = std::move(stream);
  tls->async_handshake(side,
      [self = shared_from_this(), done = std::move(done)](asio::error_code error) { done(error); });
}

void Wire::Read(std::span<char> space, std::function<void(size_t count)> received) {
  Through([&](auto& stream) {
    stream.async_read_some(asio::buffer(space.data(), space.size()),
        [self = shared_from_this(), received = std::move(received)](
            asio::error_code error, size_t count) {
          if (!self->closing) received(error ? 0 : count);
        });
  });
}

void Wire::Send(std::string_view bytes) {
  writeQueue += bytes;
  if (writeInProgress.empty()) Write();
}

void Wire::Write() {
  if (writeQueue.empty()) return;

  // The bytes of a running async_write must stay in place, so Send appends to the other string.
  std::swap(writeInProgress, writeQueue);
  Through([this](auto& stream) {
    asio::async_write(stream, asio::buffer(writeInProgress),
        [self = shared_from_this()](asio::error_code error, size_t) {
          self->writeInProgress.clear();
          // With the queue dropped, Write starts nothing, and a broken line still gets to the
          // close and the call below.
          if (error) self->writeQueue.clear();
          self->Write();
          if (!self->writeInProgress.empty()) return;
          if (self->closing) self->Close();
          if (const auto call = std::exchange(self->whenAllIsSent, nullptr)) call();
        });
  });
}

void Wire::WhenAllIsSent(std::function<void()> call) { whenAllIsSent = std::move(call); }

void Wire::Close() {
  closing = true;
  writeQueue.clear();
  asio::error_code ignored;  // it may be closed already
  socket.shutdown(asio::ip::tcp::socket::shutdown_send, ignored);
  socket.close(ignored);
}

void Wire::CloseAfterSend() {
  closing = true;
  // Otherwise the handler in Write closes, once the queue has run dry.
  if (writeInProgress.empty()) Close();
}

// Calls `action` with what the bytes go through.
void Wire::Through(auto action) {
  if (tls) {
    action(*tls);
  } else {
    action(socket);
  }
}
