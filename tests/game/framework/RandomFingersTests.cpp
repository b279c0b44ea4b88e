/*
 * Lets two random fingers and the escape key loose on the game. In each frame the player first
 * pushes its events, then the game takes a step, and some screen must be open afterwards.
 */
#include <SDL_keycode.h>

#include <random>
#include <set>

#include "engine/Input.h"
#include "engine/Screen.h"
#include "framework/StateMachineManager.h"
#include "game/Garden.h"

namespace {

// Two fingers and a hand on the keyboard that know nothing of the game.
class RandomPlayer {
 public:
  explicit RandomPlayer(int seed) : random_(seed) {}

  void Play() {
    using Kind = InputEvent::Kind;
    Input& input = App::State<Input>();
    for (Finger& finger : fingers_) {
      if (!Happens(0.4f)) continue;
      // The finger mostly stays where it was, so many releases hit the place of their press and
      // count as a tap.
      if (Happens(0.3f)) finger.place = Vec2(Part(), Part()) * App::State<Screen>().size;
      // Press and release take turns for each finger, so none is pressed twice in a row.
      const Kind kind = finger.isDown ? Kind::Release : Kind::Press;
      input.Push({.kind = kind, .pointer = finger.number, .position = finger.place});
      finger.isDown = !finger.isDown;
    }
    if (Happens(0.02f)) {
      input.Push({.kind = Kind::KeyDown, .key = SDLK_ESCAPE});
      input.Push({.kind = Kind::KeyUp, .key = SDLK_ESCAPE});
    }
  }

 private:
  struct Finger {
    int number;
    Vec2 place{0};
    bool isDown = false;
  };
  float Part() { return std::uniform_real_distribution<float>(0, 1)(random_); }
  bool Happens(float chance) { return Part() < chance; }

  std::mt19937 random_;
  Finger fingers_[2] = {{1}, {2}};
};

}  // namespace

TEST_CASE("whoever taps at random goes through many screens, and never gets lost") {
  for (const int seed : {1, 2}) {
    CAPTURE(seed);
    Garden garden;  // an error that is logged fails the test
    garden.app.Play(2);
    RandomPlayer player(seed);
    const StateMachineManager& screens = *Manager::Get<StateMachineManager>();
    std::set<std::string> seen;
    // 3,600 steps of 1/30 make 120 seconds of play.
    for (int frame = 0; frame < 30 * 120; ++frame) {
      player.Play();
      garden.app.Step(1 / 30.0);
      REQUIRE(screens.currentState());
      seen.insert(screens.currentState()->Owner().name);
    }
    // A player stuck in one window would see fewer.
    CHECK(seen.size() >= 4);
  }
}
