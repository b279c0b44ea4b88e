#include "engine/Camera.h"
#include "engine/Image.h"
#include "engine/Scenes.h"
#include "game/Garden.h"
#include "presentation/CameraManager.h"
#include "presentation/CustomTransiton.h"
#include "presentation/ScreenEffectsManager.h"
#include "presentation/TVEffect.h"
#include "screens/StateMachineManager.h"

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

TEST_CASE("the screen darkens anew each time, and brightens only when it is dark") {
  TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
  app.Add("scenes/Screen", R"({ "children": [
    { "name": "Main Camera", "tag": "MainCamera", "Camera": {} },
    { "name": "Perspective Camera", "Camera": {} },
    { "name": "Managers", "ManagersContainer": {}, "children": [
      { "name": "TweeningManager", "template": "managers/TweeningManager" },
      { "name": "CameraManager", "template": "managers/CameraManager" },
      { "name": "ScreenEffectsManager", "template": "managers/ScreenEffectsManager" } ] } ] })");
  App::State<Scenes>().Load("Screen");
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  const float& alpha = FindObject("Fade")->Get<Image>().color.a;

  effects.FadeIn(true, 1, 0, 0.7f);
  CHECK(alpha == 0);
  for (int i = 0; i < 2; ++i) {
    effects.FadeOut(true, 1, 0.8f, 0.2f);
    CHECK(alpha == 0.2f);
    app.Step(0.5);
    CHECK(alpha == doctest::Approx(0.5));
  }
  app.Step(0.5);
  CHECK(alpha == 0.8f);
  effects.FadeIn(true, 1, 0, 0.8f);
  app.Step(1);
  CHECK(alpha == 0);

  effects.FadeOut(false, 1, 0.7f, 0);  // no level is there, nor its background
  effects.ZoomInBackground();
}

TEST_CASE("the sun shines over the garden until it has gone, or the player") {
  Garden garden;
  garden.app.Play(1);
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  const Camera& light = *Manager::Get<CameraManager>()->splendorCamera;
  int left = 0;
  const Action leftEarly(effects, [&left] { ++left; });

  effects.ShowSplendor(leftEarly);
  garden.app.Play(4);
  CHECK(light.Owner().IsActive());
  garden.app.Play(1);
  CHECK_FALSE(light.Owner().IsActive());
  CHECK(left == 0);

  effects.ShowSplendor(leftEarly);
  garden.app.Play(0.5);  // the light waits for the can
  Manager::Get<StateMachineManager>()->PushState("SettingsState");
  garden.app.Play(0.5);
  CHECK(left == 1);
  CHECK_FALSE(light.Owner().IsActive());
}

TEST_CASE("each piece that a won level gives tells when it has arrived") {
  Garden garden;
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  int arrived = 0;
  const Action arrives(effects, [&arrived] { ++arrived; });
  SceneObject& anchor = SceneObject::Create("Anchor");

  for (int i = 0; i < 3; ++i) effects.InstatniateStarEffect(anchor);
  effects.MoveWinWinEffects(Vec3(1), Vec3(2), arrives);  // no key and no trophy: they tell nothing
  for (const int stars : {1, 2, 3}) {
    garden.app.Play(stars == 1 ? 0.8 : 0.4);
    CHECK(arrived == stars);
  }

  effects.InstatniateKeyEffect(anchor);
  effects.InstatniateThrophyEffect(anchor);
  effects.InstatniateSpecialItemEffect(anchor, nullptr);
  effects.MoveWinWinEffects(Vec3(1), Vec3(2), arrives);
  garden.app.Play(2);
  CHECK(arrived == 6);
}
