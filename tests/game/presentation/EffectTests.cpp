#include "TestApp.h"
#include "presentation/CustomTransiton.h"
#include "presentation/TVEffect.h"

TEST_CASE(
    "a transition covers the picture until another one uncovers it, and tells when it is there") {
  TestApp app;
  CustomTransiton& transition = app.Make<CustomTransiton>();
  CHECK(transition.IsNeutral());

  std::vector<int> ends;
  const auto run = [&](float from, float to) {
    transition.StartTransition(0.5f, nullptr, {0, 0, 0, 1}, from, to, from, to, false,
        TweenEaseType::linear,
        Callback<int>(transition, [&](int result) { ends.push_back(result); }));
    app.Play(0.6);
    transition.Draw(nullptr, nullptr);  // the frame in which it ends
  };
  run(0, 1);
  CHECK(!transition.IsNeutral());
  run(1, 0);
  CHECK(transition.IsNeutral());
  CHECK(ends == std::vector<int>{0, 0});
}

TEST_CASE("the television fades until the picture is as it was") {
  TestApp app;
  TVEffect& television = app.Make<TVEffect>();
  VignetteTV& vignette = app.Make<VignetteTV>();
  CHECK(!television.IsNeutral());
  CHECK(!vignette.IsNeutral());
  television.FadeOutTVEffect(0.3f);
  vignette.FadeOutVigniette(0.3f);
  app.Play(0.35);
  CHECK(television.IsNeutral());
  CHECK(vignette.IsNeutral());
}
