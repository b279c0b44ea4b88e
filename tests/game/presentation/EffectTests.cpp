/*
 * Runs the game's screen effects and checks what is left on the picture, where things stand and
 * how often callbacks came. Simple effects are made alone in a TestApp; those that go through
 * ScreenEffectsManager get a scene with the managers or a whole Garden. The tests start an effect,
 * play or step the app to a chosen moment, and then check.
 */
#include <cmath>

#include "engine/Camera.h"
#include "engine/Image.h"
#include "engine/Scenes.h"
#include "engine/Sprite.h"
#include "framework/PositionVariables.h"
#include "game/Garden.h"
#include "presentation/CameraManager.h"
#include "presentation/CurlEf.h"
#include "presentation/CustomTransiton.h"
#include "presentation/ScreenEffectsManager.h"
#include "presentation/ScrollingTextureMaterialController.h"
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
    // Runs past the 0.5 seconds first; the draw that follows gives the transition its last picture
    // before the result is looked at.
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
  // Both effects change the picture from the moment they are made, so fading out needs no start
  // before it.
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
  // A reference into the living image, so the checks below read the current value each time.
  const float& alpha = FindObject("Fade")->Get<Image>().color.a;

  // The picture is not dark yet, so the start value 0.7 must not be set; otherwise it would flash
  // dark.
  effects.FadeIn(true, 1, 0, 0.7f);
  CHECK(alpha == 0);
  // The second round breaks into the running fade at 0.5 and must jump back to 0.2. Half of the
  // second gives 0.2 + (0.8 - 0.2) / 2 = 0.5 both times.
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
  // Comes when the player leaves during the show; a show that runs out leaves the count at 0.
  const Action leftEarly(effects, [&left] { ++left; });

  effects.ShowSplendor(leftEarly);
  garden.app.Play(4);
  CHECK(light.Owner().IsActive());
  garden.app.Play(1);
  CHECK_FALSE(light.Owner().IsActive());
  CHECK(left == 0);

  effects.ShowSplendor(leftEarly);
  garden.app.Play(0.5);  // the light waits for the can
  TheScreens().PushState("SettingsState");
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
  // The stars arrive one after the other: at 0.8, 1.2 and 1.6 seconds the count is exactly 1, 2
  // and 3.
  for (const int stars : {1, 2, 3}) {
    garden.app.Play(stars == 1 ? 0.8 : 0.4);
    CHECK(arrived == stars);
  }

  effects.InstatniateKeyEffect(anchor);
  effects.InstatniateThrophyEffect(anchor);
  effects.InstatniateSpecialItemEffect(anchor, nullptr);
  // The stars from before are not counted again: 3 and the key, the trophy and the special item
  // make 6.
  effects.MoveWinWinEffects(Vec3(1), Vec3(2), arrives);
  garden.app.Play(2);
  CHECK(arrived == 6);
}

TEST_CASE("a level's new stars fly behind those that the map had, and shine where they arrive") {
  Garden garden;
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  SceneObject& anchor = SceneObject::Create("Anchor");
  App::State<Content>().Get<Vector3ArrayVariable>("positions/SagaStars").value = {
      Vec3(1), Vec3(2), Vec3(3)};
  std::vector<int> shining;
  const Callback<int> shine(effects, [&shining](int star) { shining.push_back(star); });

  for (const bool hidden : {false, true}) {
    CAPTURE(hidden);
    shining.clear();
    for (int i = 0; i < 2; ++i) effects.InstatniateSagaStarEffect(anchor);
    // One star was there before, with index 0, so the two new ones land at 1 and 2, for both
    // values of `hidden`.
    effects.MoveSagaStars(hidden, 1, shine);
    garden.app.Play(3);
    CHECK(shining == std::vector<int>{1, 2});
  }
}

TEST_CASE("a transition in a colour that is none still ends") {
  Garden garden;
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  effects.RegisterDialgoueCamera(*effects.mainCamera);
  // -1 differs from the expected 0, so a callback that never comes is noticed.
  int result = -1;
  effects.CustomTransitionEffect(0.2f, "iris", "#green", 0, 1, 0, 1, false, TweenEaseType::linear,
      Callback<int>(effects, [&result](int value) { result = value; }));
  garden.app.Play(0.3);
  CHECK(result == 0);
  // The unreadable colour costs one logged error, not the transition.
  CHECK(garden.app.logger->TakeErrors().size() == 1);
}

TEST_CASE("a page folds half way between its corner and where that lay") {
  TestApp app;
  app.Add("templates/Page", R"({ "name": "Page", "CurlEf": { "_Front": "Front", "_Mask": "Mask",
    "_GradOutter": "Shade", "_Pos": [2, 1, 0] },
    "children": [ { "name": "Front", "position": [1, 1, 0] }, { "name": "Mask" }, { "name": "Shade" } ] })");
  SceneObject& page = app.Make<CurlEf>("Page").Owner();
  const auto turnOf = [&page](const char* part) { return std::lround(page.At(part)->Angles().z); };

  app.Step(1 / 60.0);
  // _Pos (2, 1) moved by Front's place (1, 1) gives (3, 2); the middle between the two is (2.5,
  // 1.5), and the shift points at 45 degrees.
  CHECK(glm::distance(page.At("Mask")->WorldPosition(), Vec3(2.5f, 1.5f, 0)) < 1e-3f);
  // The angle may be told as -90 or as 270; adding 360 and taking the remainder makes them equal.
  CHECK((turnOf("Front") + 360) % 360 == 270);
  CHECK((turnOf("Mask") + 360) % 360 == 315);
  CHECK(turnOf("Shade") == 45);

  page.At("Front")->position = {-1, 1, 0};  // further than a page can be turned
  app.Step(1 / 60.0);
  // A shift of (-1, 1) would point at 135 degrees, but the turn is held at 45.
  CHECK(turnOf("Shade") == 45);
}

TEST_CASE("light runs once over what changes, and is not seen before or after") {
  TestApp app;
  app.Add("templates/Card", R"({ "name": "Card", "Sprite": { "material": "materials/Shine" },
    "ScrollingTextureMaterialController": { "scrollSpeed": 2, "scrollFromTop": false } })");
  app.Add("assets/materials/Shine", R"({ "Material": { "shader": "Scrolling" } })");
  auto& light = app.Make<ScrollingTextureMaterialController>("Card");
  const Sprite& sprite = light.Get<Sprite>();
  CHECK_FALSE(sprite.IsEnabled());
  light.ScrollTexture();
  app.Play(0.25);
  CHECK(sprite.IsEnabled());
  // Speed 2 makes 0.25 seconds count as 0.5, with some tolerance for whole frames; 0.6 seconds
  // count as 1.2, by which the light has run through.
  CHECK(sprite.material->GetFloat("_time") == doctest::Approx(0.5).epsilon(0.1));
  app.Play(0.35);
  CHECK_FALSE(sprite.IsEnabled());
}
