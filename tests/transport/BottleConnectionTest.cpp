/*
 * Tests how a connection is opened: which certificates the pins accept, which addresses are tried
 * and when an attempt is given up. Connecting starts an attempt and keeps its outcome, which the
 * tests read after running the loop. Certificate and Accepts check the pins alone, with chains
 * built in memory and no network. Timeouts are reached by moving the test's clock, while Until
 * waits in real time for work that other threads may do.
 */
#include "net/transport/BottleConnection.h"

#include <openssl/x509v3.h>

#include <latch>
#include <stdexcept>

#include "server/BottleServer.h"
#include "server/ServerCertificate.h"
#include "transport/TestNetwork.h"

namespace {

struct Connecting {
  Connecting(TestNetwork& network, const Endpoint& endpoint)
      : connection(std::make_shared<BottleConnection>(network.loop, endpoint)) {
    // The callback writes to this object through `this`, so it has to stay where it is for as long
    // as the attempt can still end.
    connection->Connect(
        [this](const std::string& error) { outcome = error.empty() ? "ok" : error; });
  }

  std::shared_ptr<BottleConnection> connection;
  std::string outcome;  // "" while it is trying
};

// A certificate for www.example.org and its key, signed by `issuer` or by itself.
class Certificate {
 public:
  // Starts from a freshly made certificate and changes a duplicate of it. The order matters: the
  // name must be complete before it serves as issuer, and the signature must come last, because it
  // covers everything set before.
  explicit Certificate(const Certificate* issuer = nullptr, bool mayIssue = true) {
    const ServerCertificate made = ServerCertificate::Make();
    x509 = X509_dup(made.certificate.get());
    key = made.key;
    pin = made.Pin();

    X509_NAME* name = X509_get_subject_name(x509);
    const auto* unique = reinterpret_cast<const unsigned char*>(pin.c_str());
    // The pin makes the subject unique. Issuers are looked up by name, so certificates with equal
    // names could be taken for one another.
    X509_NAME_add_entry_by_txt(name, "serialNumber", MBSTRING_ASC, unique, -1, -1, 0);
    X509_set_issuer_name(x509, issuer ? X509_get_subject_name(issuer->x509) : name);
    Extend(NID_subject_alt_name, "DNS:www.example.org");
    Extend(NID_basic_constraints, mayIssue ? "critical,CA:TRUE" : "CA:FALSE");
    X509_gmtime_adj(X509_getm_notAfter(x509), -60);  // out of date, as nobody minds
    X509_sign(x509, (issuer ? issuer->key : key).get(), EVP_sha256());
  }
  ~Certificate() { X509_free(x509); }

  X509* x509 = nullptr;
  PrivateKey key;
  std::string pin;

 private:
  // X509_add_ext stores a copy, so the extension made here is still ours to free.
  void Extend(int kind, const char* value) {
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value);
    X509_add_ext(x509, extension, -1);
    X509_EXTENSION_free(extension);
  }
};

// Asks the pins about a server that shows `own` as its certificate and `alsoShown` beside it. The
// store stays empty, so no root certificate can help, and an empty `pin` means a list without
// pins.
bool Accepts(const std::string& pin, const std::string& host, const Certificate& own,
    std::initializer_list<const Certificate*> alsoShown) {
  STACK_OF(X509)* others = sk_X509_new_null();
  for (const Certificate* certificate : alsoShown) sk_X509_push(others, certificate->x509);
  X509_STORE* store = X509_STORE_new();
  X509_STORE_CTX* shown = X509_STORE_CTX_new();
  X509_STORE_CTX_init(shown, store, own.x509, others);

  const CertificatePins pins(pin.empty() ? std::vector<std::string>{} : std::vector{pin});
  const bool accepted = pins.Accept(shown, host);
  X509_STORE_CTX_free(shown);
  X509_STORE_free(store);
  // Frees the list but not the certificates in it, which still belong to their Certificate
  // objects. The context goes first, as it refers to both the store and the list.
  sk_X509_free(others);
  return accepted;
}

}  // namespace

TEST_CASE("a server is known by its own key or by a signature that leads to a known one") {
  const Certificate root;
  const Certificate middle(&root);
  const Certificate own(&middle, false);
  const Certificate notAnIssuer(&middle, false);
  const Certificate forged(&notAnIssuer, false);
  const Certificate stranger;
  const std::string host = "www.example.org";

  // A pin on the server's own key is enough, whatever the host is called. A pin on an issuer
  // vouches for many servers, so there the name must match as well.
  CHECK(Accepts(own.pin, host, own, {}));
  CHECK(Accepts(own.pin, "another.example.org", own, {}));
  CHECK(Accepts(middle.pin, host, own, {&middle}));
  CHECK(Accepts(root.pin, host, own, {&middle, &root}));

  CHECK_FALSE(Accepts(middle.pin, "another.example.org", own, {&middle}));
  // The stranger holds the line, and nothing pinned has signed its certificate.
  CHECK_FALSE(Accepts(own.pin, host, stranger, {&own, &middle, &root}));  // just shows a copy
  // The signature is genuine, but its issuer is marked CA:FALSE and may not sign for others.
  CHECK_FALSE(Accepts(notAnIssuer.pin, host, forged, {&notAnIssuer}));
  CHECK_FALSE(Accepts(stranger.pin, host, own, {&middle, &root}));
  CHECK_FALSE(Accepts("", host, own, {&middle, &root}));  // no pins: this machine knows nobody here
}

TEST_CASE("a pin has the length of a digest") {
  // 62 and 66 lie two hex digits, one byte, to either side of 64. An empty pin is refused too,
  // unlike an empty list of pins.
  for (const size_t digits : {0, 62, 66}) {
    CAPTURE(digits);
    CHECK_THROWS_WITH(CertificatePins({std::string(digits, 'a')}), "invalid certificate pin size");
  }
}

TEST_CASE("an encrypted line opens for the right key only") {
  TestNetwork network;
  const ServerCertificate certificate = ServerCertificate::Make();
  asio::ssl::context tls(asio::ssl::context::tls_server);
  certificate.Use(tls);
  BottleServer server(
      network.loop.Context(), [] { return 0.0; }, [](auto&, const Frame&) {});
  Endpoint endpoint{.host = "127.0.0.1", .port = server.ListenEncrypted(0, tls)};

  // One matching pin among several is enough, and it needn't be the first.
  endpoint.certificatePins = {ServerCertificate::Make().Pin(), certificate.Pin()};
  Connecting right(network, endpoint);
  endpoint.certificatePins = {ServerCertificate::Make().Pin()};
  Connecting wrong(network, endpoint);
  network.Until([&] { return !right.outcome.empty() && !wrong.outcome.empty(); });

  CHECK(right.outcome == "ok");
  CHECK(wrong.outcome.starts_with("unable to connect to any address"));
}

TEST_CASE("when one address of a host is of no use, the next is tried") {
  TestNetwork network([](const std::string& host) {
    CHECK(host == "game.example.org");
    return std::vector<std::string>{"127.0.0.9", "127.0.0.1"};
  });
  ScriptedServer server(network, "-");
  Endpoint endpoint = server.Address();
  endpoint.host = "game.example.org";

  Connecting attempt(network, endpoint);
  network.Until([&] { return !attempt.outcome.empty(); });
  CHECK(attempt.outcome == "ok");
  network.Settle();
  CHECK(server.connectedAt.size() == 1);
}

TEST_CASE("a name that can't be looked up in time is given up") {
  // Holds the lookup back until the test lets it go. That works because lookups run outside the
  // test's thread, which would otherwise wait here for itself.
  std::latch slow(1);
  std::latch answered(1);
  TestNetwork network([&](const std::string& host) -> std::vector<std::string> {
    if (host == "nowhere") throw std::runtime_error("nobody knows it");
    slow.wait();
    answered.count_down();
    return {"127.0.0.1"};
  });

  Connecting unknown(network, {.host = "nowhere"});
  network.Until([&] { return !unknown.outcome.empty(); });
  CHECK(unknown.outcome == "nobody knows it");

  Connecting attempt(network, {.host = "slow.example.org"});
  network.Wait(9s);
  CHECK(attempt.outcome == "");
  network.Wait(1s);
  CHECK(attempt.outcome == "DNS timeout");

  slow.count_down();
  // Makes sure the lookup has got past its wait, so that a late answer has its chance to spoil the
  // outcome.
  answered.wait();
  network.Settle();
  CHECK(attempt.outcome == "DNS timeout");
}

TEST_CASE("a server that accepts but says nothing is given up after a while") {
  TestNetwork network;
  ScriptedServer server(network, "never sent");
  Endpoint endpoint = server.Address();
  // The server speaks no TLS, so the handshake never ends and the limit of 20 seconds has to.
  endpoint.encrypted = true;
  Connecting attempt(network, endpoint);

  network.Wait(19s);
  CHECK(attempt.outcome == "");
  network.Wait(1s);
  CHECK(attempt.outcome.starts_with("unable to connect to any address"));
}
