/*
 * Draws small scenes and judges their pixels, from sprites, masks and texts to passes and shaders.
 * Some scenes go to CheckPicture, which holds them against a stored image. Where two ways must
 * give the same result, two frames are compared byte by byte, often a Draw with a Photograph of
 * the same size. Paint puts a function into the scene as a Painting, which runs it when the scene
 * is drawn. Where single pixels are read, the stage's background has a red part of about 112, so
 * 255 means that something white covers it.
 */
#include <functional>
#include <thread>

#include "TestStage.h"
#include "developer/FrameLatencyStats.h"
#include "engine/DrawList.h"
#include "engine/SpriteMask.h"
#include "engine/TextLayout.h"
#include "engine/WorldText.h"
#include "presentation/TextureBlur.h"

namespace {

// Draws what a test wants to see, in art units about the middle of the screen.
class Painting : public Graphic {
  COMPONENT(Painting, Graphic)

 public:
  void Draw(DrawList& list) override {
    if (paint) paint(list);
  }
  // Runs again with each Draw, so whatever it captures must live as long as the component does.
  std::function<void(DrawList&)> paint;
};

void Paint(std::function<void(DrawList&)> paint) {
  Painting& painting = SceneObject::Create("Painting").Add<Painting>();
  // Shrinks the whole painting, so that one art unit in the list becomes 1 / artUnitsPerUnit of a
  // world unit.
  painting.Owner().scale = Vec3(1 / artUnitsPerUnit);
  painting.paint = std::move(paint);
}

const Picture& PictureOf(const std::string& name) {
  return App::State<Content>().Get<Picture>(name);
}

constexpr Color cream{1, 0.984f, 0.937f}, ink{0.243f, 0.165f, 0.271f},
    deepBlue{0.122f, 0.333f, 0.502f};

}  // namespace

DESCRIBE(Painting)

TEST_CASE("sprites lie by layer, then order, then distance, then their place in the tree") {
  TestStage stage;
  stage.camera.orthographicSize = 1.25f;
  // Each card differs from its right neighbour in the one rule that should decide between them.
  // The first wins by layer, though it is farther away and has the lower order; the second by
  // order at the same distance; the third by distance. The last two are equal in all three, so
  // their place in the tree decides.
  stage.Show("cards/sA", {-1.5f, 0, 0}).sortingLayer = SortingLayer::Front;
  stage.Show("cards/hK", {-0.75f, 0, -5}).order = 1;
  stage.Show("cards/dQ", {0, 0, -5});
  stage.Show("cards/cJ", {0.75f, 0, 0});
  stage.Show("cards/h2", {1.5f, 0, 0});
  stage.CheckPicture("order");
}

TEST_CASE("what moves, goes or comes to the front leaves no trace of how it was") {
  TestStage stage;
  stage.Show("cards/sA", {-2, 0, 0});
  Sprite& moving = stage.Show("cards/hK", {-1.5f, 0, 0});
  Sprite& going = stage.Show("cards/dQ", {3, 0, 0});
  Sprite& rising = stage.Show("cards/cJ", {1, 0, 0});
  stage.Show("cards/h2", {1.5f, 0.5f, 0});
  // Without this first frame there would be nothing old that could shine through in the next.
  stage.Draw();

  moving.Owner().position.x = -0.5f;
  going.Owner().Destroy();
  rising.order = 1;
  // The photograph has the frame's own size, so anything left over from the first frame shows up
  // as a different byte.
  CHECK(stage.Draw().bytes == stage.camera.Photograph(320, 180).bytes);
}

TEST_CASE("a frame looks the same with a material in it, which only OpenGL knows") {
  TestStage stage;
  stage.Show("scenes/level_back", {0, 0, 5});
  const float angles[] = {0, 4, 90, -37, 180};
  for (int i = 0; i < 5; ++i) {
    // Turned, mirrored by none, scaled and tinted more with each step: the last card stands at x =
    // 6, upside down, 2.6 times as large, with 0.2 of green and an alpha of 0.6.
    Sprite& card = stage.Show("cards/hK", {-6.0f + 3 * i, 1, -0.1f * i});
    card.Owner().SetAngles({0, i == 3 ? 60.0f : 0.0f, angles[i]});
    card.Owner().scale *= 1 + 0.4f * i;
    card.color = {1, 1 - 0.2f * i, 1, i == 4 ? 0.6f : 1};
  }
  WorldText& label = SceneObject::Create("Label").Add<WorldText>();
  label.Owner().position = {0, -3, -1};
  label.style.outline = {0.1f, 0.3f, 0.5f};
  label.SetText("Garden 1250");
  Sprite& last = stage.Show("cards/sA", {6.3f, -2.7f, -1});

  const Pixels plain = stage.camera.Photograph(320, 180);
  // The one change between the two photographs: this sprite now has a material of its own, so the
  // frame has to be drawn the way that can handle one.
  last.OwnMaterial();
  const Pixels worn = stage.camera.Photograph(320, 180);
  int most = 0;
  for (size_t i = 0; i < plain.bytes.size(); ++i) {
    // The largest difference in any one colour part counts, not the sum, so a single wrong pixel
    // is enough to fail.
    most = std::max(most, std::abs(plain.bytes[i] - worn.bytes[i]));
  }
  CHECK(most <= 3);  // of 255
}

TEST_CASE("what lies behind the camera isn't seen, also when the rest of it lies before") {
  TestStage stage;
  stage.camera.orthographic = false;
  Paint([](DrawList& list) {
    // The camera stands at z = -10, so z = -20 lies ten units behind it, as far as the first
    // triangle lies in front.
    constexpr float behind = -20 * artUnitsPerUnit;
    const Vertex corners[] = {{{-50, -50, 0}}, {{50, -50, 0}}, {{0, 50, 0}}, {{-900, -900, behind}},
        {{900, -900, behind}}, {{0, 900, behind}}};
    // The second triangle is wholly behind the camera. Projected without being cut, its negative
    // depth would turn it over and show it eighteen times as large as the first, 900 against 50,
    // also where the background is expected.
    constexpr uint16_t indices[] = {0, 1, 2, 3, 4, 5};
    list.AddMesh(nullptr, corners, indices);
  });
  const Pixels picture = stage.Draw();
  CHECK(picture.At(160, 90)[0] == 255);
  CHECK(picture.At(120, 90)[0] < 255);
}

TEST_CASE("a colour that reaches far beyond the screen fills its part of it") {
  TestStage stage;
  // The rectangle starts at y = 0 and goes up, so its lower edge falls between rows 89 and 90. Its
  // sides lie so far out that coordinates must be limited before they become pixels.
  Paint([](DrawList& list) { list.Add({-1e12f, 0, 2e12f, 1e12f}, {1, 1, 1}); });
  const Pixels picture = stage.Draw();
  for (const int x : {0, 160, 319}) {
    CHECK(picture.At(x, 89)[0] == 255);
    CHECK(picture.At(x, 90)[0] < 255);
  }
}

TEST_CASE("what lies behind a picture over the whole screen is there when that goes") {
  TestStage stage;
  Sprite& card = stage.Show("cards/sA", {0, 0, 0});
  const Pixels before = stage.Draw();
  Sprite& hedge = stage.Show("scenes/loading#still", {0, 0, -1});
  // The comma draws the frame first and reads its count after that. A single call means that the
  // card behind was left out.
  const int alone = (stage.Draw(), stage.figures.drawCalls);
  CHECK(alone == 1);

  // Changed while the card is hidden, so the next frame has to notice both this and that the hedge
  // no longer covers everything.
  card.color.a = 0.5f;
  hedge.Owner().SetAngles({0, 0, 30});  // its corners let the background through
  stage.Draw();
  // One call more than before: the card is drawn again, under the hedge.
  CHECK(stage.figures.drawCalls == 2);
  card.color.a = 1;
  hedge.Owner().Destroy();
  // Equal bytes also show that nothing stays of the time when the card was half transparent.
  CHECK(stage.Draw().bytes == before.bytes);
}

TEST_CASE("a card that turns over shows its back, then its face") {
  TestStage stage;
  stage.camera.orthographicSize = 1.25f;
  int turn = 0;
  for (const float angle : {0.0f, 60.0f, 120.0f, 180.0f}) {
    SceneObject& card = SceneObject::Create("Card");
    card.position = {-1.6f + turn++, 0, 0};
    card.SetAngles({0, angle, 0});
    // The back lies nearer to the camera until the card turns. At 180 degrees the two change
    // places, and the face's z of 0.01 becomes -0.01.
    stage.Show("cards/back", {0, 0, -0.01f}, &card);
    Sprite& face = stage.Show("cards/h7", {0, 0, 0.01f}, &card);
    // Turned once itself and once by its card, the face comes to 360 degrees at the end and is not
    // mirrored.
    face.Owner().SetAngles({0, 180, 0});
  }
  stage.CheckPicture("turn");
}

TEST_CASE("what tumbles through the near end of the camera's view is seen as a whole") {
  TestStage stage;
  Sprite& petal = stage.Show("cards/h7", {0, 0, 0});
  petal.Owner().SetAngles({60, 0, 0});
  const Pixels whole = stage.Draw();
  // Puts the near end of the view right through the middle of the tilted card, so one half lies
  // before it. The view is orthographic, so the move alone changes no size.
  petal.Owner().position.z = stage.camera.Owner().position.z + stage.camera.nearest;
  CHECK(stage.camera.Photograph(320, 180).bytes == whole.bytes);
  // Three units behind the camera the card must be gone, or the check above would prove little.
  petal.Owner().position.z = stage.camera.Owner().position.z - 3;
  CHECK(stage.Draw().bytes != whole.bytes);
}

TEST_CASE("two halves of a cut card each have a mask of their own") {
  TestStage stage;
  stage.camera.orthographicSize = 1.25f;
  stage.Show("cards/c9", {-1.2f, 0, 0});
  for (int half = 0; half < 2; ++half) {
    Sprite& sprite = stage.Show("cards/d9", {half * 1.2f, half * -0.2f, 0});
    sprite.masking = Sprite::Masking::VisibleInside;
    sprite.order = half * 5;

    SpriteMask& mask = SceneObject::Create("Mask").Add<SpriteMask>();
    mask.picture = const_cast<Picture&>(PictureOf("ui/white"));
    mask.customRange = true;
    // The ranges do not meet: the first mask covers orders -1 to 1 and the second 4 to 6, around
    // sprites of order 0 and 5.
    mask.backOrder = half * 5 - 1;
    mask.frontOrder = half * 5 + 1;
    mask.Owner().SetAngles({0, 0, 30});
    // One mask is moved up and the other down by half its height, so its tilted edge runs close to
    // the card's middle and leaves the upper part of one, the lower part of the other.
    mask.Owner().position = Vec3(half * 1.2f, half * -0.2f, 0) + Vec3(0, half == 0 ? 1 : -1, 0);
    // Divided by the picture's own size, the scale makes the mask 4 by 2 units, however many
    // pixels the picture has.
    mask.Owner().scale = Vec3(Vec2(4, 2) / mask.picture->WorldSize(), 1);
  }
  stage.CheckPicture("cut");
}

TEST_CASE("a stretched panel keeps its corners, and a button its round ends") {
  TestStage stage(640, 360);
  Paint([](DrawList& list) {
    list.AddSliced(PictureOf("ui/panel"), {-620, -340, 700, 680});
    list.AddSliced(PictureOf("ui/button_gold"), {120, 100, 480, 108});
    list.AddSliced(PictureOf("ui/button_blue"), {120, -40, 160, 60});
    list.AddSliced(
        PictureOf("ui/button_leaf"), {120, -300, 40, 108});  // less than its borders need
  });
  stage.CheckPicture("sliced");
}

TEST_CASE("a bar that is hardly longer than its ends has no line in its middle") {
  TestStage stage;
  stage.camera.orthographicSize = 90 / artUnitsPerUnit;  // a pixel an art unit
  // The bar goes from -23.9 to 24.9, so its ends meet near 0.5, in column 160. The columns 158 to
  // 162 look at both sides of that seam.
  Paint([](DrawList& list) { list.AddSliced(PictureOf("ui/bar_fill"), {-23.9f, -21, 48.8f, 42}); });
  const Pixels picture = stage.Draw();
  for (const int y : {76, 77}) {  // just above it
    for (int x = 158; x < 163; ++x) {
      CAPTURE(x);
      // Pixel 10, 10 is plain background, and the seam must not differ from it.
      CHECK(std::abs(picture.At(x, y)[0] - picture.At(10, 10)[0]) < 3);
    }
  }
}

TEST_CASE(
    "texts stand in all scripts, with outline, shadow, colours and letters that are yet to come") {
  TestStage stage(640, 360);
  Paint([](DrawList& list) {
    const TextStyle title{.font = Font::Title, .size = 64, .outline = deepBlue, .shadow = deepBlue};
    const std::pair<const char*, TextStyle> lines[] = {
        {"Ducks Wanted", title},
        {"Утки прилетели", title},
        {"البط مطلوب 12", title},
        {"ต้องการเป็ดน้อย", title},
        {"アヒル 募集中", title},
        {"בַּרְוָזִים कितने?", title},
        {"a <color=#F2705F>red</color> <size=80>L</size> <i>lean</i> & <unknown>", {.size = 48}},
    };
    float top = 350;
    for (const auto& [text, style] : lines) {
      list.AddText(TextLayout(text, style, {1200, 90}), {-600, top}, cream);
      // Boxes 90 high stand 92 apart: the seventh begins at 350 - 6 * 92 = -202 and ends at -292,
      // above the last text at -310.
      top -= 92;
    }
    TextLayout partly("only this and no more", {.size = 40});
    // Spaces count as well, so nine characters are "only this".
    partly.visibleCharacters = 9;
    list.AddText(partly, {200, -310}, cream);
  });
  stage.CheckPicture("scripts");
}

TEST_CASE("clips and masks leave out what lies beyond them, also when they are turned") {
  TestStage stage;
  SceneObject& turned = SceneObject::Create("Turned");
  Painting& painting = turned.Add<Painting>();
  turned.scale = Vec3(1 / artUnitsPerUnit);
  turned.SetAngles({0, 0, 20});
  painting.paint = [](DrawList& list) {
    list.PushClip({-500, -200, 400, 400});
    list.Add(PictureOf("scenes/level_back"), {-800, -480, 1600, 960});
    list.PopClip();
    list.PushMask(PictureOf("icons/heart"), {0, -250, 500, 500});
    list.Add(PictureOf("scenes/level_back"), {-800, -480, 1600, 960});
    // Masks add up: ink appears only where the star and the heart overlap.
    list.PushMask(PictureOf("icons/star"), {100, -150, 300, 300});
    list.Add({-800, -480, 1600, 960}, ink);
    list.PopMask();
    list.PopMask();
    // Higher than the clip was and drawn after the last pop, this strip is cut off if a clip or
    // mask stays in force.
    list.Add({-40, -300, 20, 600}, cream);
  };
  stage.CheckPicture("clips");
}

TEST_CASE("a shader sees the picture and the textures of its material") {
  TestStage stage;
  stage.Show("scenes/garden_back", {0, 0, 0});
  Pixels rule(2, 1, {0, 0, 0, 1});
  // Sets all four parts of the second pixel, so the rule is black on the left and white on the
  // right.
  std::fill_n(rule.At(1, 0), 4, 255);  // covers the left half first
  TestPass& transition = stage.camera.Owner().Add<TestPass>();
  transition.look = Material::Of("Custom/CustomTransitions");
  transition.look->SetTexture("_TransitionTex", Texture::FromPixels(rule));
  transition.look->SetColor("_Color", ink);
  // Lies between the rule's two values, 0 and 1, so the two halves must come out differently.
  transition.look->SetFloat("_Cutoff", 0.5f);
  transition.look->SetFloat("_Fade", 0.8f);
  stage.CheckPicture("transition");
}

TEST_CASE("passes change the picture of their camera, and neutral ones leave it") {
  TestStage stage;
  stage.Show("scenes/garden_back", {0, 0, 0});
  auto& television = stage.camera.Owner().Add<TestPass>();
  television.look = Material::Of("Custom/TV");
  television.look->pass = 1;
  television.look->SetVector("_Params1", {0, 2, 200, 0});
  television.look->SetVector("_Params2", {0.5f, 0.2f, 0.6f, 0.9f});
  auto& vignette = stage.camera.Owner().Add<TestPass>();
  vignette.look = Material::Of("Custom/Vignette TV");
  vignette.look->SetVector("_Params", {25, 0.2f, 0, 0});
  stage.CheckPicture("passes");

  // Meanwhile something moves.
  Sprite& card = stage.Show("cards/sA", {-2, 0, -1});
  Pixels before = stage.Draw();
  // Passes go from working to neutral and back, to catch a frame that reuses what an earlier one
  // left in either state.
  for (const bool neutral : {false, true, false}) {
    CAPTURE(neutral);
    television.neutral = vignette.neutral = neutral;
    // The card moves in each turn, so a frame that was merely kept would equal the one before.
    card.Owner().position.x += 1;
    const Pixels now = stage.Draw();
    CHECK(now.bytes != before.bytes);
    CHECK(now.bytes == stage.camera.Photograph(320, 180).bytes);
    before = now;
  }
}

TEST_CASE("developers see which part of a picture takes its time") {
  TestStage stage;
  // A sleep lasts at least as long as asked, which makes 5 a sure lower limit. It counts as
  // culling, because painting happens while the draw list is gathered.
  Paint([](DrawList&) { std::this_thread::sleep_for(std::chrono::milliseconds(5)); });
  stage.camera.Owner().Add<TestPass>().look = Material::Of("Custom/Vignette TV");
  using Counter = FrameLatencyStats::Counter;
  FrameLatencyStats& measured = *FrameLatencyStats::get();
  // Has to come before the step, whose parts are to be measured.
  measured.SetActiveCounters({Counter::CULLING, Counter::RENDER, Counter::POST_PROCESS});
  stage.Step(0.1);
  CHECK(measured.GetCounter(Counter::CULLING).lastDuration >= 5);
  CHECK(measured.GetCounter(Counter::RENDER).lastDuration > 0);
  CHECK(measured.GetCounter(Counter::POST_PROCESS).lastDuration > 0);
}

TEST_CASE("every shader can be used") {
  TestStage stage;
  const auto dot = Picture::Of(Texture::FromPixels(Pixels(4, 4, {1, 1, 1, 1})));
  for (const std::string name :
      {"Sprite", "Custom/CharacterShader", "Additive", "Flare", "Tiled", "Glow", "Scrolling",
          "Splendor", "Custom/TV", "Custom/Vignette TV", "Custom/CustomTransitions"}) {
    CAPTURE(name);
    const auto material = Material::Of(name);
    Sprite& sprite = SceneObject::Create("Dot").Add<Sprite>();
    sprite.picture = *dot;
    sprite.SetMaterial(*material);
    stage.Draw();  // a shader that does not compile is logged, which fails the test
    // Leaves the next shader alone in the scene.
    sprite.Owner().Destroy();
  }
  CHECK_THROWS_WITH(Material::Of("Nothing"), "There is no shader Nothing");
}

TEST_CASE(
    "a picture that nobody draws leaves the graphics memory, and comes back when it is drawn") {
  TestStage stage;
  Sprite& card = stage.Show("cards/h7", {0, 0, 0});
  const Pixels before = stage.Draw();
  // Both times two seconds go by before the unloading. Here the card is drawn meanwhile and keeps
  // its texture; switched off, it loses it.
  stage.Play(2);
  Picture::UnloadUnused(1);
  CHECK(card.picture->texture->IsLoaded());

  card.SetEnabled(false);
  stage.Play(2);
  Picture::UnloadUnused(1);
  CHECK_FALSE(card.picture->texture->IsLoaded());

  card.SetEnabled(true);
  CHECK(stage.Draw().bytes == before.bytes);
}

TEST_CASE("a blur takes its time, and softens a picture to all sides") {
  constexpr int around = 20, middle = 24;  // of an edge
  // The samples lie at 20, four pixels outside the red part that begins at 24. A radius of 1 does
  // not reach that far, one of 6 does.
  for (const auto& [radius, isSoft] : {std::pair(1, false), std::pair(6, true)}) {
    CAPTURE(radius);
    TestStage stage;
    Pixels image(64, 120, {0, 0, 0, 1});
    for (int y = middle; y < 120; ++y) {
      for (int x = middle; x < 64; ++x) image.At(x, y)[0] = 255;
    }
    TextureBlur& blur = stage.Make<TextureBlur>();
    blur.FastBlur(std::move(image), radius, 1);
    CHECK_FALSE(blur.isBackgroundReady);
    stage.Play(1.2);
    REQUIRE(blur.isBackgroundReady);

    const std::unique_ptr<Picture> picture = Picture::Of(blur.GetBluredTexture());
    Sprite& sprite = stage.Show("ui/white", {0, 0, 0});
    sprite.picture = picture.get();
    sprite.size = Vec2(64, 120) / 18.0f;  // a pixel each
    const Pixels seen = stage.Draw();
    // The sprite is in the middle of the screen, so its upper left pixel is at 160 - 64 / 2 = 128
    // and 90 - 120 / 2 = 30.
    const auto redAt = [&](int x, int y) { return seen.At(128 + x, 30 + y)[0]; };
    CHECK((redAt(around, 80) > 20) == isSoft);
    // The first check looks across the left edge, this one across the upper edge.
    CHECK((redAt(50, around) > 20) == isSoft);
    // Well inside the red part nothing may fade, whatever the radius.
    CHECK(redAt(50, 80) > 250);
  }
}
