// What 1,000 tweens cost a frame: flights, turns, fades and numbers, as a busy board has them.

#include <chrono>
#include <cstdio>
#include <filesystem>

#include "engine/App.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Tween.h"

// Gives 200 cards five tweens each, then steps the app's tweens directly, without drawing or
// advancing the app, so that the mean holds the tweens' work alone.
int main() {
  App app(Files(std::filesystem::temp_directory_path(), {}));
  constexpr int tweens = 1000, frames = 2000;
  // The 2,000 frames span about 33 seconds of tween time, so tweens that ended after their one
  // second would leave most steps with nothing to do.
  const Timing timing{.seconds = 1, .ease = TweenEaseType::easeOutBack, .loop = Loop::Endless};
  // Each round starts five tweens, so the divisor has to match the calls below.
  for (int i = 0; i < tweens / 5; ++i) {
    SceneObject& card = SceneObject::Create("Card");
    card.Add<Sprite>();
    MoveTo(card, {5, 3, 0}, timing);
    TurnTo(card, {0, 0, 90}, Space::Local, timing);
    ScaleTo(card, {2, 2, 1}, timing);
    TintTo(card, {1, 0, 0, 0.5f}, ColorPart::All, timing);
    ChangeValue(card, 0, 1,
        Callback<float>(card, [&card](float value) { card.position.z = value; }), timing);
  }

  Tweens& all = App::State<Tweens>();
  const auto start = std::chrono::steady_clock::now();
  for (int frame = 0; frame < frames; ++frame) all.Step(1 / 60.0f, 1 / 60.0f);
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  std::printf("%d tweens: %.3f ms a frame\n", tweens, time.count() / frames);
}
