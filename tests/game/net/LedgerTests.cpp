/*
 * Plays levels through a server that dies and a line that breaks at random, and checks that no
 * coin is lost or booked twice. Bookkeeper does each thing twice, once through the game's managers
 * and once in its own plain counts. Trouble is drawn only in its own Play, which also runs while
 * it waits for answers. At the end CheckBalance lets things settle and compares both sides.
 */
#include <memory>
#include <random>

#include "game/Garden.h"
#include "model/BoosterModule.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "net/ServerAccess.h"
#include "protocol/Messages.h"
#include "transport/Cutter.h"

namespace {

// Plays levels as far as the server sees them, and keeps books of its own. Now and then the server
// dies, for a moment or for a while, or a line breaks, whatever is under way.
class Bookkeeper {
 public:
  explicit Bookkeeper(int seed) : random(seed) {
    server.Serve();
    ServerAccess& access = App::State<ServerAccess>();
    // The Cutter is put between game and server: it gets the server's port, and the game is given
    // the Cutter's. This must come before OpenGarden, so that the garden's connection already runs
    // through it.
    line = std::make_unique<Cutter>(*access.loop, access.server->port);
    access.server->port = line->Port();
    server.OpenGarden();
    coins = Balance();
    freeEntries = TheLevel().freeEntries;
  }

  void PlayLevel() {
    const int progress = TheLevel().levelProgress;
    bool isEntered = false;
    Network().EnterLevel(progress, Network().Do([&](const messages::EnterLevelResponse& answer) {
      CHECK(answer.success());
      isEntered = true;
    }));
    WaitFor([&] { return isEntered; });
    // Free entries are used up first. With one left, the first level brings the count to 0 and
    // costs nothing, and the second brings it to -1 and is paid for.
    if (--freeEntries < 0) coins -= Model<LevelsModule>().GetEntryCostAmountAtTier(progress);

    for (int times = Below(4); times > 0; --times) {
      Play(Below(30) * 0.1);
      Earn(5 * (1 + Below(3)));  // often the same amount again
      if (Below(2)) BuyScissors(progress);
    }

    bool isBooked = false;
    PlayerDataManager& player = *Manager::Get<PlayerDataManager>();
    player.SaveLevelWinResult(progress + 1, 3, 0, player.Do([&] { isBooked = true; }));
    WaitFor([&] { return isBooked; });
    coins += Model<LevelsModule>().GetRewardBaseAmountAtTier(progress);
    ++levelsWon;
  }

  // What game and server agree on when all has been said.
  void CheckBalance() {
    if (!isServerUp) server.Start();
    line->CutLines(0, 0);
    // This is the app's Play and not the one below, so no new trouble comes while the game catches
    // up.
    app.Play(40);
    CHECK(Balance() == coins);
    // With the game's own count wiped, the right balance can only come back from the server.
    Network().SetPlayerCoins(0);  // the server's own word
    app.Play(1);
    CHECK(Balance() == coins);
    CHECK(TheLevel().levelProgress == levelsWon);
    CHECK(Manager::Get<CurrencyManager>()->starsAmount == levelsWon);
  }

 private:
  static NetworkManager& Network() { return *Manager::Get<NetworkManager>(); }
  static int Balance() { return Manager::Get<CurrencyManager>()->coinsAmount; }
  template <class Module>
  static const Module& Model() {
    return *ModelManager::GetModule<Module>();
  }
  // The standard fixes the numbers of mt19937 but not those of its distributions, so the plain
  // remainder gives the same run for a seed everywhere.
  int Below(int count) { return static_cast<int>(random() % count); }

  void Earn(int amount) {
    Manager::Get<CurrencyManager>()->AddCurrency(amount);
    coins += amount;
  }

  void BuyScissors(int progress) {
    const int price = Model<BoosterModule>().GetPrice("SCISSORS", progress, 0);
    // The price is earned first, so the purchase can always be paid. A purchase that is lost or
    // booked twice then shows as a difference of one price.
    Earn(price);
    Manager::Get<PlayerDataManager>()->PurchasBooster("SCISSORS", 0);
    coins -= price;
  }

  void Play(double seconds) {
    for (; seconds > 0; seconds -= frame) {
      // A chance of 1 in 40 for each frame of 0.05 seconds lets the server live for about 2
      // seconds on average.
      if (isServerUp && Below(40) == 0) {
        server.Stop();
        isServerUp = false;
      } else if (!isServerUp && Below(Below(2) ? 4 : 200) == 0) {
        server.Start();
        isServerUp = true;
      }
      if (Below(40) == 0) line->CutLines(1 + Below(3), 1 + Below(300));
      app.Step(frame);
    }
  }

  void WaitFor(const std::function<bool()>& condition) {
    for (int frames = 0; !condition(); ++frames) {
      // That is 1000 seconds of game time, after which a lost answer ends the test instead of
      // hanging it.
      if (frames > 20000) throw std::runtime_error("No answer has come");
      Play(frame);
    }
  }

  static constexpr double frame = 0.05;

  std::mt19937 random;
  // Members are destroyed in reverse order, so the app goes first, then the line and the server
  // that it talks to.
  SoloServer server{PROJECT_FOLDER "/content"};
  std::unique_ptr<Cutter> line;
  TestApp app{{Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)}};
  bool isServerUp = true;
  int coins = 0, freeEntries = 0, levelsWon = 0;
};

}  // namespace

TEST_CASE("whenever the server dies or the line breaks, each coin is booked once") {
  for (int seed = 1; seed <= 4; ++seed) {
    CAPTURE(seed);
    Bookkeeper player(seed);
    for (int level = 0; level < 5; ++level) player.PlayLevel();
    player.CheckBalance();
  }
}
