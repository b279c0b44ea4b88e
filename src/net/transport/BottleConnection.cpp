#include "net/transport/BottleConnection.h"

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <optional>
#include <stdexcept>
#include <utility>

using asio::ip::tcp;

// The socket to one address, with TLS around it when asked for. Whatever is under way on it holds
// it, so that it can be dropped at any time.
struct BottleConnection::Stream {
  Stream(asio::io_context& context) : socket(context) {}

  // Calls `action` with what bytes go through: the TLS stream or the plain socket.
  void Through(auto action) {
    if (encrypted) {
      action(*encrypted);
    } else {
      action(socket);
    }
  }

  void UseTls(const CertificatePins& certificatePins, const std::string& hostName) {
    pins = certificatePins;
    host = hostName;
    tls.set_verify_mode(asio::ssl::verify_peer);
    SSL_CTX_set_cert_verify_callback(
        tls.native_handle(),
        [](X509_STORE_CTX* shown, void* stream) {
          const auto* self = static_cast<const Stream*>(stream);
          return self->pins.Accept(shown, self->host) ? 1 : 0;
        },
        this);
    encrypted.emplace(socket, tls);

    asio::error_code notAnAddress;
    asio::ip::make_address(host, notAnAddress);
    if (notAnAddress) SSL_set_tlsext_host_name(encrypted->native_handle(), host.c_str());
  }

  void Close() {
    asio::error_code ignored;  // it may be closed already
    socket.shutdown(tcp::socket::shutdown_send, ignored);
    socket.close(ignored);
  }

  tcp::socket socket;
  asio::ssl::context tls{asio::ssl::context::tls_client};
  std::optional<asio::ssl::stream<tcp::socket&>> encrypted;
  CertificatePins pins;
  std::string host;
};

BottleConnection::BottleConnection(NetworkLoop& loop, const Endpoint& endpoint)
    : loop(loop),
      host(endpoint.host),
      port(endpoint.port),
      encrypted(endpoint.encrypted),
      certificatePins(endpoint.certificatePins) {
  if (host.empty()) throw std::invalid_argument("A connection needs a host");
}

BottleConnection::~BottleConnection() { Dispose(); }

void BottleConnection::Connect(std::function<void(const std::string& error)> onDone) {
  if (state != State::IDLE) throw std::logic_error("A connection connects only once");

  done = std::move(onDone);
  state = State::DNS;
  timer = loop.After(DNS_TIMEOUT, [this] { Finish(State::ERROR, "DNS timeout"); });
  loop.Resolve(host, [weak = weak_from_this()](auto found, const std::string& error) {
    const auto self = weak.lock();
    if (!self || self->state != State::DNS) return;  // too late
    if (!error.empty()) return self->Finish(State::ERROR, error);

    self->addresses = std::move(found);
    self->ConnectToNextAddress();
  });
}

void BottleConnection::ConnectToNextAddress() {
  if (addressIndex == addresses.size())
    return Finish(State::ERROR, "unable to connect to any address (" + addressError + ")");

  state = State::TCP;
  stream = std::make_shared<Stream>(loop.Context());
  // Closing the socket ends the attempt with an error, which leads on to the next address.
  timer = loop.After(TCP_TIMEOUT, [this] { stream->Close(); });

  asio::error_code badAddress;
  const auto address = asio::ip::make_address(addresses[addressIndex++], badAddress);
  stream->socket.async_connect(tcp::endpoint(address, port),
      [self = shared_from_this(), stream = stream](asio::error_code error) {
        if (self->state == State::TCP) self->OnTcpConnected(error ? error.message() : "");
      });
}

void BottleConnection::OnTcpConnected(const std::string& error) {
  if (!error.empty()) {
    addressError = error;
    return ConnectToNextAddress();
  }
  asio::error_code ignored;  // a line that broke meanwhile shows soon enough
  stream->socket.set_option(tcp::no_delay(true), ignored);
  if (!encrypted) return Finish(State::CONNECTED, "");

  state = State::SSL;
  stream->UseTls(certificatePins, host);
  timer = loop.After(SSL_TIMEOUT, [this] { stream->Close(); });
  stream->encrypted->async_handshake(asio::ssl::stream_base::client,
      [self = shared_from_this(), stream = stream](asio::error_code error) {
        if (self->state != State::SSL) return;
        if (!error) return self->Finish(State::CONNECTED, "");

        stream->Close();
        self->addressError = error.message();
        self->ConnectToNextAddress();
      });
}

void BottleConnection::Finish(State end, const std::string& error) {
  state = end;
  timer.Cancel();
  if (const auto call = std::exchange(done, nullptr)) call(error);
}

void BottleConnection::Read(std::span<char> space, std::function<void(size_t count)> received) {
  stream->Through([&](auto& line) {
    line.async_read_some(asio::buffer(space.data(), space.size()),
        [self = shared_from_this(), stream = stream, received = std::move(received)](
            asio::error_code error, size_t count) {
          if (self->state == State::CONNECTED) received(error ? 0 : count);
        });
  });
}

void BottleConnection::Send(std::string_view bytes) {
  writeQueue += bytes;
  if (writeInProgress.empty()) Write();
}

void BottleConnection::Write() {
  if (writeQueue.empty()) return;

  std::swap(writeInProgress, writeQueue);
  stream->Through([this](auto& line) {
    asio::async_write(line, asio::buffer(writeInProgress),
        [self = shared_from_this(), stream = stream](asio::error_code error, size_t) {
          self->writeInProgress.clear();
          if (!error) self->Write();
          if (self->state == State::ERROR && self->writeInProgress.empty()) self->Dispose();
        });
  });
}

void BottleConnection::Dispose() {
  state = State::ERROR;
  timer.Cancel();
  done = nullptr;
  writeQueue.clear();
  if (stream) stream->Close();
}

void BottleConnection::DisposeAfterSend() {
  if (state != State::CONNECTED || writeInProgress.empty()) return Dispose();

  state = State::ERROR;  // the write that ends last closes the socket
  timer = loop.After(std::chrono::seconds(1), [this] { Dispose(); });
}
