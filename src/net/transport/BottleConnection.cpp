/*
 * Opens a TCP connection to a host, with TLS if wanted, and then passes bytes through its Wire.
 * Connect resolves the name and tries the addresses in turn; a failure in TCP or TLS leads on to
 * the next one, until one works or none is left. The state tells which step is under way, and late
 * callbacks compare it before they act. The object must be held by a shared_ptr, as the steps take
 * shared or weak references to it.
 */
#include "net/transport/BottleConnection.h"

#include <asio.hpp>
#include <stdexcept>
#include <utility>

#include "protocol/Wire.h"

using asio::ip::tcp;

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
  // Holds only a weak reference, so a connection that is dropped during the lookup can go at once.
  // The socket steps below hold a shared one and keep it alive until they end.
  loop.Resolve(host, [weak = weak_from_this()](auto found, const std::string& error) {
    const auto self = weak.lock();
    // After a DNS timeout or Dispose the state is ERROR, so a late answer changes nothing.
    if (!self || self->state != State::DNS) return;  // too late
    if (!error.empty()) return self->Finish(State::ERROR, error);

    self->addresses = std::move(found);
    self->ConnectToNextAddress();
  });
}

void BottleConnection::ConnectToNextAddress() {
  // Also ends here when the lookup found no addresses. The text in brackets is the error of the
  // last attempt alone.
  if (addressIndex == addresses.size())
    return Finish(State::ERROR, "unable to connect to any address (" + addressError + ")");

  state = State::TCP;
  // Each attempt gets a fresh wire, since the one before has failed or been closed.
  wire = std::make_shared<Wire>(tcp::socket(loop.Context()));
  // Closing it ends the attempt with an error, which leads on to the next address.
  timer = loop.After(TCP_TIMEOUT, [this] { wire->Close(); });

  asio::error_code badAddress;
  // The index moves on before the outcome is known, so a failure simply calls this method again.
  // With two addresses, 0 and 1 are tried and the call at 2 gives up.
  const auto address = asio::ip::make_address(addresses[addressIndex++], badAddress);
  wire->socket.async_connect(tcp::endpoint(address, port),
      [self = shared_from_this(), wire = wire](asio::error_code error) {
        if (self->state != State::TCP) return;
        if (error) {
          self->addressError = error.message();
          return self->ConnectToNextAddress();
        }
        asio::error_code ignored;  // a line that has broken meanwhile shows soon enough
        wire->socket.set_option(tcp::no_delay(true), ignored);
        if (self->encrypted) return self->StartTls();
        self->Finish(State::CONNECTED, "");
      });
}

void BottleConnection::StartTls() {
  state = State::SSL;
  // May be local: OpenSSL counts references, and the stream keeps the context alive. The verify
  // mode has to be set before the stream is made, which takes it over.
  asio::ssl::context tls(asio::ssl::context::tls_client);
  tls.set_verify_mode(asio::ssl::verify_peer);
  // Replaces OpenSSL's own check of the certificate chain, so the answer of certificatePins alone
  // decides; 0 makes the handshake fail.
  SSL_CTX_set_cert_verify_callback(
      tls.native_handle(),
      [](X509_STORE_CTX* shown, void* connection) {
        const auto* self = static_cast<const BottleConnection*>(connection);
        return self->certificatePins.Accept(shown, self->host) ? 1 : 0;
      },
      this);

  auto stream = std::make_unique<asio::ssl::stream<tcp::socket&>>(wire->socket, tls);
  asio::error_code notAnAddress;
  asio::ip::make_address(host, notAnAddress);
  // The server name extension is meant for host names, not for literal addresses, so it is sent
  // only when the host doesn't parse as one.
  if (notAnAddress) SSL_set_tlsext_host_name(stream->native_handle(), host.c_str());

  timer = loop.After(SSL_TIMEOUT, [this] { wire->Close(); });
  wire->StartTls(std::move(stream), asio::ssl::stream_base::client,
      [self = shared_from_this()](asio::error_code error) {
        if (self->state != State::SSL) return;
        if (!error) return self->Finish(State::CONNECTED, "");

        self->wire->Close();
        self->addressError = error.message();
        self->ConnectToNextAddress();
      });
}

// The state is set and the callback taken out before it is called, so it runs at most once and
// already sees the final state.
void BottleConnection::Finish(State end, const std::string& error) {
  state = end;
  timer.Cancel();
  if (const auto call = std::exchange(done, nullptr)) call(error);
}

// Like Send, needs a wire, so it may be called only once connected and not after DisposeAfterSend.
void BottleConnection::Read(std::span<char> space, std::function<void(size_t count)> received) {
  wire->Read(space, std::move(received));
}

void BottleConnection::Send(std::string_view bytes) { wire->Send(bytes); }

// Drops the callback without calling it, so whoever disposes during Connect hears nothing more. It
// can be called repeatedly, and must cancel the timer because the timer's calls use a bare this.
void BottleConnection::Dispose() {
  state = State::ERROR;
  timer.Cancel();
  done = nullptr;
  if (wire) wire->Close();
}

void BottleConnection::DisposeAfterSend() {
  // Takes the wire out first, so that Dispose finds none and can't close it before the remaining
  // bytes are sent.
  if (state == State::CONNECTED) std::exchange(wire, nullptr)->CloseAfterSend();
  Dispose();
}
