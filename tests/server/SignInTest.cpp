/*
 * Plays short stories against a game server that runs inside the test: signing in through another
 * service, rewards for connecting and inviting, a survey and a partner's test. Service gets a code
 * from the console, and a story hands the signature of a sign-in on to a link. Stories with
 * content of their own write it first and then call Start again, because the constructor has
 * already started a server with the small world.
 */
#include <openssl/evp.h>

#include "server/Console.h"
#include "server/TestServer.h"
#include "server/subjects/PartnerSurvey.h"

namespace {

// As the game does it.
std::string Encipher(const std::string& text, const std::string& key) {
  EVP_CIPHER_CTX* cipher = EVP_CIPHER_CTX_new();
  unsigned char bytes[200];
  int length = 0, rest = 0;
  // AES-256 reads 32 bytes from the key whatever its size says, so a shorter one must not be
  // passed. ECB needs no initial vector.
  EVP_EncryptInit_ex(cipher, EVP_aes_256_ecb(), nullptr,
      reinterpret_cast<const unsigned char*>(key.data()), nullptr);
  EVP_EncryptUpdate(cipher, bytes, &length, reinterpret_cast<const unsigned char*>(text.data()),
      static_cast<int>(text.size()));
  // Padding is on by default and is written only here: a text of 16 bytes gives 16 bytes above and
  // 16 more now, which makes 64 digits.
  EVP_EncryptFinal_ex(cipher, bytes + length, &rest);
  EVP_CIPHER_CTX_free(cipher);

  std::string digits;
  for (int i = 0; i < length + rest; ++i)
    for (const int half : {bytes[i] >> 4, bytes[i] & 15}) digits += "0123456789ABCDEF"[half];
  return digits;
}

// Somebody whom another service knows as "rose".
struct Service : TestServer {
  std::string NewCode() {
    double clockAhead = 0;
    const std::string said = RunCommand(*server, clockAhead, "identity 1 rose");
    // The code is the last word of the console's answer. Without a space rfind gives npos, and
    // npos + 1 is 0, so the whole answer would come back.
    return said.substr(said.rfind(' ') + 1);
  }

  // What the server knows about the account of who signs in so.
  messages::GetConnectionUsingGpgsReply SignIn(TestPlayer& player, const std::string& code) {
    messages::GetConnectionUsingGpgsNotification request;
    request.set_id("rose");
    request.set_auth_code(code);
    player.Tell(request);
    // Tell forgets the previous push before it sends, so a sign-in that gets no reply yields an
    // empty message and not the one from last time.
    return player.LastPush<messages::GetConnectionUsingGpgsReply>();
  }

  // Both strings go into the JSON unescaped, so they must not contain quotes. Whether the server
  // has agreed shows in a later SignIn.
  void Link(TestPlayer& player, const std::string& credential, const std::string& signature) {
    player.Ask("ConnectUsingGpgsRequest",
        R"({"id":"rose","authId":")" + credential + R"(","signature":")" + signature + R"("})");
  }
};

}  // namespace

TEST_CASE("who has signed in finds the account again on another device") {
  Service service;
  TestPlayer phone(service), tablet(service);
  const std::string code = service.NewCode();
  phone.Ask("PlayerCurrencyRequest", R"({"delta":234})");

  const auto unknown = service.SignIn(phone, code);
  CHECK(unknown.auth_id().empty());
  service.Link(phone, tablet.credential, unknown.signature());  // not the own account
  service.Link(phone, phone.credential, "made up");
  // Neither attempt has tied rose to an account: one brought the phone's signature for the
  // tablet's account, the other an invented signature.
  CHECK(service.SignIn(tablet, code).auth_id().empty());

  service.Link(phone, phone.credential, service.SignIn(phone, code).signature());
  CHECK(service.SignIn(phone, code).auth_id() == phone.credential);

  const auto found = service.SignIn(tablet, code);
  CHECK(found.playerid() == 1);
  // The 1000 coins of a new player and the 234 added on the phone.
  CHECK(found.currency() == 1234);
  tablet.credential = found.auth_id();
  tablet.StartGame();
  CHECK(tablet.Coins() == 1234);
  phone.StartGame();  // the first device's own way in still works
  CHECK(phone.player.id() == 1);

  CHECK(service.log.find(code) == std::string::npos);
  CHECK(service.log.find(found.auth_id()) == std::string::npos);
}

TEST_CASE("who has something to lose hears once that an account can be found again") {
  TestServer server;
  std::ofstream(server.folder.path / "content/model/other.json")
      << R"({"enable.socialplatform": 1})";
  std::ofstream(server.folder.path / "content/server.json")
      << R"({"newPlayer": {"progress": {"levelProgress": 20}}})";
  server.Start();
  TestPlayer anna(server);
  anna.ReachGarden();
  CHECK(anna.pushes == std::vector<std::string>{"SocialWindowNotification {}"});
  server.network.Wait(10s);
  anna.Ask("PlayerCurrencyRequest");
  anna.StartGame();
  anna.ReachGarden();
  CHECK(anna.pushes.size() == 1);
}

TEST_CASE("nobody learns of an account by guessing who it belongs to") {
  Service service;
  TestPlayer anna(service);
  const std::string code = service.NewCode();
  // A wrong code, no code and an unknown id meet the same silence, so nobody can tell from it
  // which ids exist.
  anna.Tell("GetConnectionUsingGpgsNotification", R"({"id":"rose","auth_code":"guessed"})");
  anna.Tell("GetConnectionUsingGpgsNotification", R"({"id":"rose"})");
  anna.Tell("GetConnectionUsingGpgsNotification", R"({"id":"nobody"})");
  CHECK(anna.pushes.empty());
}

TEST_CASE("an invitation pays once, when the inviter claims it") {
  TestServer server;
  std::ofstream(server.folder.path / "content/model/other.json") << R"({
    "enable.viral.feature.button": 1, "facebookInviteFriendReward": 500, "facebookConnectReward": 1000 })";
  server.Start();
  TestPlayer anna(server), ben(server);
  // The second round must pay nothing: 1000 coins from the start and 1000 for connecting make
  // 2000. Ben's own name in his list brings him nothing either.
  for (int times = 0; times < 2; ++times) {
    anna.Ask("ConnectWithFacebookRequest", R"({"facebookUserId":"anna"})");
    ben.Ask("ConnectWithFacebookRequest", R"({"facebookUserId":"ben"})");
    ben.Tell("FbRewardFriendsNotification", R"({"id":["anna","ben","nobody"]})");
  }
  CHECK(anna.Coins() == 2000);
  CHECK(ben.Coins() == 2000);
  CHECK(anna.LastPush<messages::PlayerMessage>().currency() == 2000);  // also on another device

  anna.ReachGarden();
  CHECK(anna.pushes.back() == R"(FbRewardNotification {"reward":500})");
  anna.Ask("FbGetRewardRequest");
  anna.Ask("FbGetRewardRequest");
  // One reward of 500 on top of 2000, although Ben has named her twice and she claims twice.
  CHECK(anna.Coins() == 2500);
}

TEST_CASE("a survey is asked until it is answered") {
  TestServer server;
  std::ofstream(server.folder.path / "content/server.json")
      << R"({"surveys": [{"shown": {"name": "build", "options": ["hut", "barn"]}}]})";
  server.Start();
  TestPlayer anna(server);
  for (int starts = 1; starts <= 2; ++starts) {
    anna.ReachGarden();
    // StartGame keeps the pushes, so they add up: one after the first visit, two after the second,
    // and still two once the question is answered.
    CHECK(anna.pushes.size() == starts);
    anna.StartGame();
  }
  anna.Tell("SurveyNotification", R"({"question":"build","picked":"hut"})");
  anna.ReachGarden();
  CHECK(anna.pushes.size() == 2);
}

TEST_CASE("the partner's test pays once, and only who has taken it") {
  TestServer server;
  const std::string key = "0123456789abcdef0123456789abcdef";
  std::ofstream(server.folder.path / "content/server.json")
      << R"({"partnerSurvey": {"coins": 500, "key": ")" << key << "\"}}";
  server.Start();
  TestPlayer anna(server);
  anna.ReachGarden();
  CHECK(anna.pushes == std::vector<std::string>{R"(Traits12Available {"reward":500})"});
  CHECK(anna.Ask("Traits12Done") == "Traits12Done {}");

  CHECK(Decipher("25CDD055BF3EFF6B0B5A1C2C4C2D4A2E", key) == "");  // somebody guesses
  server.server->OnSurveyTaken("25CDD055BF3EFF6B0B5A1C2C4C2D4A2E");
  server.server->OnSurveyTaken("");
  CHECK(anna.Ask("Traits12Done") == "Traits12Done {}");

  {
    // A second connection holds a transaction on the server's database while the report comes in.
    // The end of the block releases it, and TimeHasPassed must then bring the payment about
    // without another report.
    Database program(server.folder.path / "data/accounts.db");
    const Database::Transaction writing(program);  // a bad moment, and he says it only once
    server.server->OnSurveyTaken(Encipher(anna.credential, key));
  }
  server.server->TimeHasPassed();
  CHECK(anna.Ask("Traits12Done") == R"(Traits12Done {"success":true,"currency":500})");
  CHECK(anna.Ask("Traits12Done") == R"(Traits12Done {"currency":500})");
}
