#include <SDL_keycode.h>

#include <algorithm>
#include <array>
#include <map>
#include <random>

#include "economy/ShopState.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "engine/Screen.h"
#include "engine/TestFinger.h"
#include "game/Game.h"
#include "game/LoadLevelState.h"
#include "game/LoseGameState.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "game/WinGameState.h"
#include "hub/MainHubState.h"
#include "hub/StartGameState.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "mechanics/BoosterManager.h"
#include "model/CurrencyModule.h"
#include "model/ModelManager.h"
#include "player/CurrencyManager.h"
#include "screens/StateMachineManager.h"

namespace {

// What a player never loses, and never gets for nothing.
struct Savings {
  int coins, stars, levelsWon;
  std::map<std::string, int> boosters;

  static Savings Now() {
    const CurrencyManager& currency = *Manager::Get<CurrencyManager>();
    return {currency.coinsAmount, currency.starsAmount, TheLevel().levelProgress,
        Manager::Get<BoosterManager>()->playerBoosters};
  }
  bool operator==(const Savings&) const = default;
};

// Presses whatever is there, also two things at once, changes the window and restarts the game. It
// has seen that some cards go together, so it wins now and then. Each frame it looks after its
// savings, and whether it is in exactly one place. While its server dies now and then, only the end
// tells what is saved.
class Monkey {
 public:
  explicit Monkey(int seed, bool isServerMortal = false)
      : random_(seed), isServerMortal_(isServerMortal) {
    constexpr double lengths[] = {1 / 60.0, 1 / 30.0, 0.1, 0.4};
    frameSeconds_ = lengths[Below(4)];
    App::State<Random>() = Random(random_());
    OwnCoins(60);  // too few for a booster
    OwnBoosters("ADDITIONAL_CARDS", Below(2));
    WinLevelsAndStars(Below(3));
    loop_.Advance(frameSeconds_);
    savings_ = Savings::Now();
  }

  void Play(int actions) {
    const struct {
      int weight;  // how often, beside the others
      void (Monkey::*act)();
    } habits[] = {{30, &Monkey::PressButton}, {30, &Monkey::TapCard},
        {12, &Monkey::PressTwoButtons}, {10, &Monkey::Drag}, {10, &Monkey::Type},
        {4, &Monkey::ChangeWindow}, {2, &Monkey::LookAway}, {1, &Monkey::RestartGame}};
    constexpr int allWeights = 99;

    for (int i = 0; i < actions; ++i) {
      const auto* habit = habits;
      for (int choice = Below(allWeights); choice >= habit->weight; ++habit) {
        choice -= habit->weight;
      }
      (this->*habit->act)();
      if (Below(2)) Wait(Below(100) * Below(100) * 0.0002);
    }
  }

  // The server fails at every third thing that a running game asks for.
  void PlayWithMoodyServer(int actions) {
    hasLostCount_ = true;
    GameServer& server = garden_.server.server();
    const auto well = server.answers;
    const auto moody = LetFail(
        server, [this](const Turn& turn) { return turn.player.hasstarted() && Below(3) == 0; });
    Play(actions);
    server.answers = well;
  }

  // What it has is what the server has, once both have told each other all.
  bool KeepsSavings() {
    constexpr double secondsToSettle = 60;
    WakeServer();
    isServerMortal_ = false;
    for (double at = 0; at < secondsToSettle; at += frameSeconds_) loop_.Advance(frameSeconds_);
    savings_ = Savings::Now();
    const Savings before = AtHome();
    garden_.Restart();
    savings_ = Savings::Now();
    return savings_ == before;
  }

  // Presses what is to be seen until a card can be drawn in a level, and nothing stays locked.
  bool FindsLevel() {
    MinigameManager& game = TheLevel();
    OwnCoins(2000);  // for the way in
    savings_ = Savings::Now();
    for (int i = 0; i < 300; ++i) {  // some screens have many other buttons
      Wait(1);
      if (game.levelProgress >= playableLevels) {
        WinLevelsAndStars(0);
        savings_ = Savings::Now();
      }
      if (DrawCard()) {
        Wait(3);
        return game.inputBlock() == BlockInputType::None;
      }
      PressButton();
    }
    return false;
  }

  std::vector<std::string> TakeErrors() {
    std::vector<std::string> errors = loop_.app().logger->TakeErrors();
    std::erase_if(errors, [](const std::string& error) {
      return error.starts_with("Level damaged") || error == "LEVEL COULD NOT BE LOADED!";
    });
    return errors;
  }

 private:
  using Kind = InputEvent::Kind;
  static constexpr int playableLevels = 2;  // the third file is damaged, the fourth isn't there

  static TestContent::Texts Levels() {
    return {{"model/levelsInfo.json", R"({ "level.order.number.1": "a_noCheater",
        "level.order.number.2": "a_noCheater", "level.order.number.3": "damaged",
        "level.order.number.4": "to_be_drawn" })"},
        {"levels/damaged.json", "{ "},
        {"levels/a_noCheater.json", LevelFile({.board = "8C under 7D, 9S under 8H, 10D, 5C, 3H",
                                        .talon = "9D 4S 2H 6S 6H"})}};
  }

  static void WinLevelsAndStars(int count) {
    int& stars = Manager::Get<CurrencyManager>()->starsAmount;
    Manager::Get<PlayerDataManager>()->SaveStars(count - std::exchange(stars, count));
    WinLevels(count);
  }

  // ---- Time

  void Wait(double seconds) {
    for (; seconds > 0; seconds -= frameSeconds_) Frame();
  }

  void WakeServer() {
    if (!std::exchange(isServerUp_, true)) garden_.server.Start();
  }

  void LetServerDie() {
    if (!isServerUp_ && Below(60) == 0) return WakeServer();
    if (!isServerUp_ || Below(300) != 0) return;
    garden_.server.Stop();
    isServerUp_ = false;
  }

  void Frame() {
    if (isServerMortal_) LetServerDie();
    loop_.app().logger->SetFilter(LogLevel::Log);  // players' games hide what it listens for
    const bool wasInLevel = IsOpen<MinigameState>(), hadWon = IsOpen<WinGameState>();
    const Savings whenHome = AtHome();
    if (!loop_.Advance(frameSeconds_)) {  // it has said that it wants to leave
      WakeServer();
      garden_.Restart();
    }

    const int places = IsOpen<MainHubState>() + IsOpen<LoadLevelState>() + IsOpen<MinigameState>() +
                       IsOpen<WinGameState>() + IsOpen<LoseGameState>();
    REQUIRE((places == 1 || (places == 0 && IsOpen<ShopState>())));  // it also opens above others
    if (isServerMortal_ || hasLostCount_) return;

    const Savings before = std::exchange(savings_, Savings::Now());
    Savings inLevel = before;  // which has to be paid
    if (const Ref<StartGameState> start = TheScreens().GetStateInstance<StartGameState>(true)) {
      inLevel.coins -= start->connector()->levelCost;
    }
    if (!std::exchange(hasEarned_, false) && !wasInLevel) {
      CHECK((savings_ == before || savings_ == whenHome || savings_ == inLevel));
    }
    CHECK(savings_.coins >= 0);
    CHECK(savings_.stars == savings_.levelsWon);
    if (hadWon || !IsOpen<WinGameState>()) return;  // while it is open, bought coins may come
    const auto& won = TheScreens().GetStateInstance<WinGameState>()->connector()->parameter;
    CHECK(AtHome().coins == won.initialCoins + won.cardsCoins + won.purseCoins + won.levelCoins);
  }

  // What it has when it is back in the garden: the server pays a won level on the way there.
  Savings AtHome() const {
    Savings savings = savings_;
    if (!IsOpen<WinGameState>()) return savings;
    const auto& won = TheScreens().GetStateInstance<WinGameState>()->connector()->parameter;
    if (savings.levelsWon == won.levelNum) return savings;  // that has happened
    savings.coins += won.levelCoins;
    savings.levelsWon = ++savings.stars;
    return savings;
  }

  // ---- What it sees

  template <class Place>
  static bool IsOpen() {
    return TheScreens().GetStateInstance<Place>(true);
  }

  static bool IsVisible(const Ref<Button>& button) {
    if (!button->IsInteractable()) return false;
    for (const SceneObject* object = &button->Owner(); object; object = object->Parent()) {
      const CanvasGroup* group = object->Find<CanvasGroup>();
      if (group && group->alpha < 0.3f) return false;
    }
    const Vec2 place = TestFinger::PlaceOf(button->Owner()), size = App::State<Screen>().size;
    const SceneObject* front = Pointers::ObjectAt(place);
    return Rect{0, 0, size.x, size.y}.Contains(place) && front && front->IsBelow(button->Owner());
  }

  // Of one that is visible; without any, somewhere.
  Vec2 PlaceOfButton() {
    std::vector<Ref<Button>> buttons = FindAllInWorld<Button>();
    std::erase_if(buttons, [](const Ref<Button>& button) { return !IsVisible(button); });
    return buttons.empty() ? Somewhere()
                           : TestFinger::PlaceOf(buttons[Below(buttons.size())]->Owner());
  }

  // ---- What it does

  int Below(size_t count) { return static_cast<int>(random_() % count); }
  Vec2 Somewhere() { return Vec2(Below(100), Below(100)) * 0.01f * App::State<Screen>().size; }
  void Push(InputEvent event) { App::State<Input>().Push(std::move(event)); }

  void Tap(Vec2 place) {
    Push({.kind = Kind::Press, .position = place});
    Frame();
    Push({.kind = Kind::Release, .position = place});
    Frame();
  }
  void PressButton() { Tap(PlaceOfButton()); }

  void PressTwoButtons() {
    const Vec2 places[] = {PlaceOfButton(), PlaceOfButton()};
    for (const int finger : {0, 1}) {
      Push({.kind = Kind::Press, .pointer = finger + 1, .position = places[finger]});
      Push({.kind = Kind::Release, .pointer = finger + 1, .position = places[finger]});
    }
  }

  bool DrawCard() {
    const Ref<Talon> talon = TheLevel().talon();
    if (!talon || talon->talonCards.empty()) return false;
    const Ref<BoardCard> card = talon->talonCards.back();
    Tap(TestFinger::PlaceOf(card->Owner()));
    return card && card->currentState == CardState::Pile;
  }

  void TapCard() {
    MinigameManager& game = TheLevel();
    if (game.state() != GameState::Playing || !game.pile() || game.pile()->pilledCards.empty()) {
      return;
    }
    const auto cards = game.minigameBotController().bot().GetFirstMatches();
    if (cards.empty()) {
      DrawCard();
    } else {
      Tap(TestFinger::PlaceOf(cards[Below(cards.size())]->Owner()));
    }
  }

  void Drag() {
    for (const Kind kind : {Kind::Press, Kind::Move, Below(9) ? Kind::Release : Kind::Cancel}) {
      Push({.kind = kind, .pointer = 1, .position = Somewhere()});
    }
  }

  void Type() {
    const int key = std::array{SDLK_ESCAPE, SDLK_RETURN, SDLK_TAB}[Below(3)];
    Push({.kind = Kind::KeyDown, .key = key});
    Push({.kind = Kind::Text, .text = "a"});
    Push({.kind = Kind::KeyUp, .key = key});
  }

  void ChangeWindow() {
    constexpr Vec2 sizes[] = {{1280, 720}, {960, 640}, {2400, 1080}, {1024, 768}, {800, 800}};
    App::State<Screen>().size = sizes[Below(5)];
  }

  void LookAway() {
    loop_.app().Pause(true);
    Wait(0.5);
    loop_.app().Pause(false);
  }

  void RestartGame() {
    Frame();
    const Savings before = AtHome();
    WakeServer();
    garden_.Restart();
    if (isServerMortal_ || hasLostCount_) return;
    savings_ = Savings::Now();
    Savings watered = before;  // the can was still on its way
    watered.coins += ModelManager::GetModule<CurrencyModule>()->GetWateringAmountAtTier(0);
    if (!std::exchange(hasEarned_, false)) CHECK((savings_ == before || savings_ == watered));
  }

  std::mt19937 random_;
  GardenLoop garden_{Levels()};
  AppLoop& loop_ = garden_.loop;
  double frameSeconds_;
  Savings savings_;
  bool isServerMortal_, isServerUp_ = true;
  bool hasLostCount_ = false;  // of its savings: what it earns may not be booked
  bool hasEarned_ = false;     // something in this frame: monkeys like to buy, and water
  Logger::Subscription listening_ = loop_.app().logger->Listen([this](const LogEntry& entry) {
    const std::string& said = entry.message;
    if (said.starts_with("Payment was a True") || said.starts_with("[GIFT]")) hasEarned_ = true;
  });
};

}  // namespace

TEST_CASE(
    "a monkey that plays the whole game keeps its savings, and always finds back to a level") {
  const PlayersBuild build;
  // Once lost by: two buttons pressed at once, a level that ended behind a popup, the way back from
  // the shop, and a window that changed while the garden's buttons slid in.
  for (const int seed : {12, 44, 84, 60}) {
    CAPTURE(seed);
    Monkey monkey(seed);
    monkey.Play(150);
    CHECK(monkey.FindsLevel());
    for (const std::string& error : monkey.TakeErrors()) FAIL_CHECK(error);
  }
}

TEST_CASE("a monkey whose server fails now and then gets stuck nowhere") {
  const PlayersBuild build;
  for (const int seed : {37, 38}) {  // once stuck in front of a level, and behind a lost one
    CAPTURE(seed);
    Monkey monkey(seed);
    monkey.PlayWithMoodyServer(200);
    CHECK(monkey.FindsLevel());
    for (const std::string& error : monkey.TakeErrors()) {
      if (!error.ends_with(R"(answered ServerErrorResponse {"error":"InternalException"})")) {
        FAIL_CHECK(error);
      }
    }
  }
}

TEST_CASE("a monkey whose server dies now and then loses nothing") {
  const PlayersBuild build;
  for (const int seed : {1, 2}) {
    CAPTURE(seed);
    Monkey monkey(seed, true);
    monkey.Play(200);
    CHECK(monkey.KeepsSavings());
    for (const std::string& error : monkey.TakeErrors()) FAIL_CHECK(error);
  }
}
