/*
 * Checks how cameras turn points into pixels and back, choose layers, draw into textures and give
 * the same frame in a hidden and a shown window. Tests on a TestStage change the scene, draw a
 * frame and read single pixels. Its 180 rows show ten units of height, so a unit is 18 pixels and
 * the world's origin lies at column 160, row 90. The last test builds window, renderer and app by
 * hand, because a TestStage keeps its window hidden.
 */
#include "TestStage.h"
#include "engine/Pixels.h"

TEST_CASE("a point of the world comes back from the screen, for every camera and depth") {
  TestApp app;
  App::State<Screen>().size = {1600, 900};
  Camera& camera = SceneObject::Create("Camera").Add<Camera>();
  for (const bool orthographic : {true, false}) {
    CAPTURE(orthographic);
    camera.orthographic = orthographic;
    camera.Owner().position = {3, -2, -10};
    camera.Owner().SetAngles({10, 25, 40});
    for (const Vec3 point : {Vec3(0, 0, 0), Vec3(2, 1, 110), Vec3(-4, 3, 170)}) {
      // A screen point has lost its distance, so the depth has to be handed back along with it.
      const Vec3 back = camera.ScreenToWorld(camera.WorldToScreen(point), camera.DepthOf(point));
      CHECK(glm::distance(back, point) < 0.001f);
    }
  }

  camera.orthographic = true;
  camera.Owner().position = {0, 0, -10};
  camera.Owner().SetAngles({0, 0, 0});
  // The upper left corner of a view ten units high: half its width is 5 * 16 / 9. It lands on y =
  // 900, so screen points count upwards, while the rows of Pixels count downwards.
  const Vec2 corner = camera.WorldToScreen({-5 * 16.0f / 9, 5, 0});
  CHECK(corner.x == doctest::Approx(0));
  CHECK(corner.y == doctest::Approx(900));
}

TEST_CASE("a camera sees its own layers, over the cameras before it") {
  TestStage stage;
  stage.Show("ui/white", {0, 0, 0}).size = {4, 4};
  Sprite& coin = stage.Show("ui/white", {-4, 0, 0});
  coin.size = {2, 2};
  coin.color = {1, 0, 0};
  coin.Owner().layer = Layer::Coins;
  // White has a full red part too, so only a low green one tells the coin from the white sprite.
  const auto isRed = [&stage](int x) {
    const Pixels picture = stage.Draw();
    const uint8_t* pixel = picture.At(x, 90);
    return pixel[0] > 200 && pixel[1] < 50;
  };
  // The coin's middle would be at 160 - 4 * 18 = 88, but the stage's camera leaves out its layer.
  CHECK_FALSE(isRed(88));

  Camera& coins = SceneObject::Create("Coins").Add<Camera>();
  coins.layers = {Layer::Coins};
  coins.order = 1;
  coins.Owner().position = {0, 0, -10};
  CHECK(isRed(88));
  coins.Owner().position = {-4, 0, -10};  // now the coin covers the middle
  CHECK(isRed(160));
  CHECK_FALSE(isRed(88));
}

TEST_CASE("a debug line lies over everything, for as long as was asked") {
  TestStage stage;
  // Nearer to the camera than the line, which must show all the same.
  stage.Show("ui/white", {0, 0, -5}).size = {4, 4};
  DrawDebugLine({-1, 0, 0}, {1, 0, 0}, {1, 0, 0}, 0.5f);
  const auto isRed = [&stage] {
    const Pixels picture = stage.Draw();
    // The line runs at y = 0, on the border between rows 89 and 90, so either may hold it.
    return picture.At(160, 89)[1] < 50 || picture.At(160, 90)[1] < 50;
  };
  CHECK(isRed());
  stage.Play(0.4);
  CHECK(isRed());
  stage.Play(0.2);
  CHECK_FALSE(isRed());

  DrawDebugLine({-1, 0, 0}, {1, 0, 0}, {1, 0, 0});  // for one picture
  CHECK(isRed());
  stage.Play(0.01);
  CHECK_FALSE(isRed());

  // With nothing drawing, the line still has to grow old: 0.6 seconds pass, and it was to last
  // 0.5.
  const auto draw = std::exchange(stage.draw, nullptr);
  DrawDebugLine({-1, 0, 0}, {1, 0, 0}, {1, 0, 0}, 0.5f);
  stage.Play(0.6);  // that nobody sees
  stage.draw = draw;
  CHECK_FALSE(isRed());
}

TEST_CASE("a camera's picture can be had smaller, and drawn by another one") {
  TestStage stage;
  Sprite& left = stage.Show("ui/white", {-4.5f, 0, 0});
  left.size = {9, 10};
  left.color = {1, 0, 0};

  const Pixels small = stage.camera.Photograph(32, 18);
  CHECK(small.width == 32);
  CHECK(small.At(4, 9)[0] == 255);
  CHECK(small.At(4, 9)[2] == 0);
  // The right half shows the background, whose red part of 0.44 is about 112 of 255.
  CHECK(small.At(28, 9)[0] < 130);

  Camera& other = SceneObject::Create("Other").Add<Camera>();
  other.Owner().position = {0, 0, -10};
  // Draws before the stage's camera, so the target is filled by the time the sprite shows it.
  other.order = -1;
  other.target = Texture::Target(160, 90);
  const auto seen = Picture::Of(other.target);
  Sprite& screen = SceneObject::Create("Screen").Add<Sprite>();
  screen.picture = *seen;
  screen.size = {4, 2};
  screen.Owner().position = {5, 0, -1};
  screen.Owner().layer = Layer::Offscreen;  // or it would show itself
  stage.camera.layers = {Layer::Default, Layer::Offscreen};
  stage.CheckPicture("screen");
}

TEST_CASE("what is no picture gives none and a warning") {
  TestApp app;
  CHECK_FALSE(Picture::FromBytes("not a picture", "avatar"));
  CHECK_FALSE(Picture::FromBytes("", "avatar"));

  Pixels pixels(3, 2, {1, 0.5f, 0, 0.5f});
  const std::string png = EncodePng(pixels);
  // Half a PNG still begins like one, so the failure comes only while it is being read.
  CHECK_FALSE(Picture::FromBytes(std::string_view(png).substr(0, png.size() / 2), "avatar"));
  const auto decoded = DecodePixels(png, "avatar");
  REQUIRE(decoded);
  CHECK(decoded->bytes == pixels.bytes);

  const auto picture = Picture::FromBytes(png, "avatar");
  REQUIRE(picture);
  // A hundred pixels make a unit: 3 by 2 pixels are 0.03 by 0.02.
  CHECK(picture->WorldSize() == Vec2(0.03f, 0.02f));
}

TEST_CASE("a window on the screen shows the same as an unseen one, also through a pass") {
  std::vector<Pixels> pictures;
  for (const bool hidden : {true, false}) {
    // These three are destroyed in reverse: the app goes before the renderer attached to it, and
    // that before its window.
    Window window({.width = 320, .height = 180, .hidden = hidden});
    Renderer renderer(window);
    TestApp app({Folder(MADE_CONTENT_FOLDER)});
    renderer.Attach(app);
    SceneObject& object = SceneObject::Create("Camera");
    object.position = {0, 0, -10};
    object.Add<Camera>();
    TestPass& pass = object.Add<TestPass>();
    pass.look = Material::Of("Custom/Vignette TV");
    pass.look->SetVector("_Params", {25, 0.2f, 0, 0});
    SceneObject::Create("Garden").Add<Sprite>().picture =
        App::State<Content>().Get<Picture>("scenes/garden_back");
    for (const bool neutral : {false, true}) {
      pass.neutral = neutral;
      app.Step(0);
      pictures.push_back(renderer.Picture());
      window.Show();
    }
  }
  // Two pictures come from each window, first through the pass and then with it neutral, so 0 and
  // 1 are the hidden window's, 2 and 3 the shown one's.
  CHECK(pictures[0].bytes == pictures[2].bytes);
  CHECK(pictures[1].bytes == pictures[3].bytes);
}
