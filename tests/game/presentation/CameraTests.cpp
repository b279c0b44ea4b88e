/*
 * Checks that cameras are found by tag, come back from a shake, and can be moved to a card and
 * returned. The first two tests use a bare TestApp; the others build a Board, which sets the
 * screen's shape before it loads a scene with the main camera and the managers.
 */
#include "TestApp.h"
#include "engine/Camera.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "presentation/CameraCache.h"
#include "presentation/CameraManager.h"
#include "presentation/PerlinCamShake.h"

TEST_CASE("a tagged camera is found again when the scene has another one") {
  TestApp app;
  CHECK(!CameraCache::GetTaggedCamera("Photo"));
  for (int scene = 0; scene < 2; ++scene) {
    SceneObject& object = SceneObject::Create("Camera");
    object.tag = "Photo";
    Camera& camera = object.Add<Camera>();
    // In the second round the first camera is gone, so a remembered one must not be handed out.
    CHECK(CameraCache::GetTaggedCamera("Photo").Get() == &camera);
    object.Destroy();
    app.Step(0.01);
  }
}

TEST_CASE("a shaken camera comes to rest exactly where it was, also when it is switched off") {
  TestApp app;
  SceneObject& camera = SceneObject::Create("Camera");
  camera.position = {1, 2, -10};
  PerlinCamShake& shake = camera.Add<PerlinCamShake>();
  for (const bool switchedOff : {false, true}) {
    CAPTURE(switchedOff);
    shake.SetTrauma(0.8f);
    float farthest = 0;
    for (int frame = 0; frame < 20; ++frame) {
      app.Step(1 / 60.0);
      farthest = std::max(farthest, glm::distance(camera.position, Vec3(1, 2, -10)));
    }
    // Without this, a shake that moves nothing would pass the checks below.
    CHECK(farthest > 0.05f);
    if (switchedOff) {
      // No frame is played after this, so switching off has to put the camera back at once.
      shake.SetEnabled(false);
    } else {
      app.Play(3);
      CHECK(shake.Trauma() < 0.001f);
    }
    CHECK(camera.position == Vec3(1, 2, -10));
    CHECK(camera.rotation == Quat(1, 0, 0, 0));
  }
}

namespace {

// A board seen by the main camera, with the game's own flights.
struct Board : TestApp {
  explicit Board(float aspect) : TestApp({Folder(PROJECT_FOLDER "/content")}) {
    State<Screen>().size = {aspect * 1000, 1000};
    Add("scenes/Board", R"({ "children": [
      { "name": "Main Camera", "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} },
      { "name": "Managers", "ManagersContainer": {}, "children": [
        { "name": "TweeningManager", "template": "managers/TweeningManager" },
        { "name": "CameraManager", "template": "managers/CameraManager" } ] } ] })");
    State<Scenes>().Load("Board");
  }
};

}  // namespace

TEST_CASE("the camera comes near a card without showing more than the board, and goes back") {
  // At factor 1.2 the size is 4 instead of 5, so a screen of 1.6 to 1 shows 6.4 to each side, on a
  // board that reaches 8 by 5 from its centre. The middle can move by 8 - 6.4 = 1.6 and 5 - 4 = 1,
  // which holds it back from (3, 2), while (-0.5, 0.5) is within reach. At factor 1 there is no
  // room to move.
  const struct {
    Vec3 card;
    float factor;
    Vec2 middle;
    float size;
  } cases[] = {{{3, 2, 0}, 1.2f, {1.6f, 1}, 4}, {{-0.5f, 0.5f, 0}, 1.2f, {-0.5f, 0.5f}, 4},
      {{3, 2, 0}, 1, {0, 0}, 5}};
  Board board(1.6f);
  CameraManager& cameras = *Manager::Get<CameraManager>();
  const Camera& camera = *cameras.mainCamera;
  for (const auto& [place, factor, middle, size] : cases) {
    CAPTURE(factor);
    SceneObject& card = SceneObject::Create("Card");
    card.position = place;
    int ends = 0;
    cameras.FocusOnElement(card, factor, Action(card, [&] { ++ends; }));
    board.Play(2);
    CHECK(glm::distance(Vec2(camera.Owner().position), middle) < 1e-3f);
    CHECK(camera.Owner().position.z == -10);
    CHECK(camera.orthographicSize == doctest::Approx(size));
    cameras.ReturnCamera(Action(card, [&] { ++ends; }));
    board.Play(2);
    // Compared exactly, since the next case starts from here.
    CHECK(camera.Owner().position == Vec3(0, 0, -10));
    CHECK(camera.orthographicSize == 5);
    CHECK(ends == 2);
  }
}

TEST_CASE("the board shrinks on screens that are narrower than 16 to 9") {
  // 4:3 against 16:9 is 0.75; a wider screen, such as 2.2, stays at 1 and is not enlarged.
  for (const auto& [aspect, scale] :
      {std::pair{4 / 3.0f, 0.75f}, {16 / 9.0f, 1.0f}, {2.2f, 1.0f}}) {
    Board board(aspect);
    CHECK(CameraManager::GetAdjustedScale() == doctest::Approx(scale));
  }
}
