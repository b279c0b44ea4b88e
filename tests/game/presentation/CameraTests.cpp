#include "TestApp.h"
#include "engine/Camera.h"
#include "presentation/CameraCache.h"
#include "presentation/PerlinCamShake.h"

TEST_CASE("a tagged camera is found again when the scene has another one") {
  TestApp app;
  CHECK(!CameraCache::GetTaggedCamera("Photo"));
  for (int scene = 0; scene < 2; ++scene) {
    SceneObject& object = SceneObject::Create("Camera");
    object.tag = "Photo";
    Camera& camera = object.Add<Camera>();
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
    CHECK(farthest > 0.05f);
    if (switchedOff) {
      shake.SetEnabled(false);
    } else {
      app.Play(3);
      CHECK(shake.Trauma() < 0.001f);
    }
    CHECK(camera.position == Vec3(1, 2, -10));
    CHECK(camera.rotation == Quat(1, 0, 0, 0));
  }
}
