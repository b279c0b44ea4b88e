/*
 * Builds the stage that picture tests draw on, and compares its frames with stored images.
 * CheckPicture draws a frame, keeps it as a PNG, reads the expected one and lets CountWrong count
 * the pixels that differ too much.
 */
#include "TestStage.h"

#include <algorithm>
#include <cstdlib>

DESCRIBE(TestPass)

namespace {

// Letters and edges may fall a little differently on another machine: a pixel is wrong when none
// around it is like the expected one.
constexpr int tolerance = 24;
// Comes to 11 pixels of a 320 by 180 frame, and 46 of a 640 by 360 one.
constexpr double mostWrong = 0.0002;  // of all pixels

bool IsLike(const uint8_t* a, const uint8_t* b) {
  for (int part = 0; part < 3; ++part) {
    if (std::abs(a[part] - b[part]) > tolerance) return false;
  }
  return true;
}

// Both pictures must have the same size, which CheckPicture makes sure of first.
int CountWrong(const Pixels& drawn, const Pixels& expected) {
  int wrong = 0;
  for (int y = 0; y < drawn.height; ++y) {
    for (int x = 0; x < drawn.width; ++x) {
      bool found = false;
      for (int near = 0; near < 9 && !found; ++near) {
        // Counts 0 to 8 through the 3 by 3 pixels around x, y; 4 is the pixel itself.
        const int nearX = std::clamp(x + near % 3 - 1, 0, drawn.width - 1);
        const int nearY = std::clamp(y + near / 3 - 1, 0, drawn.height - 1);
        found = IsLike(drawn.At(nearX, nearY), expected.At(x, y));
      }
      wrong += !found;
    }
  }
  return wrong;
}

Camera& MainCamera() {
  SceneObject& object = SceneObject::Create("Camera");
  object.tag = "MainCamera";
  object.position = {0, 0, -10};
  Camera& camera = object.Add<Camera>();
  camera.background = {0.44f, 0.75f, 0.82f};
  return camera;
}

}  // namespace

// The bases are built before the camera, which needs a running app to be created in.
TestStage::TestStage(int width, int height)
    : Window({.width = width, .height = height, .hidden = true}),
      Renderer(static_cast<Window&>(*this)),
      TestApp({Folder(MADE_CONTENT_FOLDER)}),
      camera(MainCamera()) {
  Attach(*this);
}

Sprite& TestStage::Show(const std::string& picture, Vec3 position, SceneObject* parent) {
  SceneObject& object = SceneObject::Create(picture, parent);
  object.position = position;
  Sprite& sprite = object.Add<Sprite>();
  // The :: is needed because Renderer has a Picture of its own.
  sprite.picture = State<Content>().Get<::Picture>(picture);
  return sprite;
}

Pixels TestStage::Draw() {
  Step(0);
  return Renderer::Picture();
}

void TestStage::CheckPicture(const std::string& name) {
  const Pixels drawn = Draw();
  const Folder expectedFolder(PROJECT_FOLDER "/tests/pictures/expected");
  const Folder drawnFolder(DRAWN_FOLDER);
  // Written before the checks, since a failing REQUIRE ends the test.
  drawnFolder.WriteWhole(name + ".png", EncodePng(drawn));

  const auto bytes = expectedFolder.Read(name + ".png");
  REQUIRE_MESSAGE(bytes, "There is no expected picture " << name);
  const auto expected = DecodePixels(*bytes, name);
  REQUIRE(expected);
  REQUIRE(expected->width == drawn.width);
  REQUIRE(expected->height == drawn.height);
  CHECK(CountWrong(drawn, *expected) <= mostWrong * drawn.width * drawn.height);
}
