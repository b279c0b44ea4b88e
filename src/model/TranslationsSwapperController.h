#pragma once

#include <optional>

#include "engine/Component.h"

// Lets a developer step through the languages of the running game: Ctrl and T, or a quick swipe of
// a third finger. The left Ctrl and a swipe downwards lead back.
class TranslationsSwapperController : public Component {
  COMPONENT(TranslationsSwapperController, Component)

 public:
  void Next();
  void Previous();

 private:
  void Update() override;
  void FollowKeys();
  void FollowThirdFinger();

  std::optional<float> lastHeight;  // of the third finger, a frame ago
  std::optional<int> fingerThatSwitched;
};
