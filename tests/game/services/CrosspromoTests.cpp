/*
 * Checks the icon that advertises another program, from the server's answer to the tap. Promotion
 * is both the host that answers and the app that asks: it serves a picture and a definition, and
 * gives the controller their address. Requests travel over a real connection, so WaitFor mixes
 * frames with real time, while dragging, drifting and expiry are measured in played seconds.
 */
#include "TestApp.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Pixels.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/TestFinger.h"
#include "game/net/TestHost.h"
#include "services/CrosspromoController.h"
#include "services/CrosspromoIconDragger.h"

namespace {

// Both values go into the JSON as they are, so a caller who wants a string has to bring the quotes
// along.
std::string ResultText(const std::string& enabled, const std::string& duration) {
  return R"({"result": {"enabled": )" + enabled +
         R"(, "imageUrl": "u", "hrefUrl": "pond.example", "campaignId": 7, "bannerId": "b", )" +
         R"("duration": )" + duration + "}}";
}

// A canvas, and the server that says what its icon shows.
struct Promotion : TestHost {
  Promotion() {
    app.Add("scenes/Promotion", R"({ "children": [
      { "name": "Camera", "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} },
      { "name": "Canvas", "Canvas": {}, "children": [
        { "name": "Pivot", "Widget": { "anchors": "Right", "size": [20, 20] } } ] } ] })");
    App::State<Scenes>().Load("Promotion");
    // The width of 8 is how a case later recognises that this very picture was downloaded.
    Put("/frog.png", EncodePng(Pixels(8, 4, {0, 1, 0, 1})));
    Put("/jsonrpc", R"({"result": {"enabled": "true", "imageUrl": ")" + Url() +
                        R"(/frog.png", "hrefUrl": "pond.example", "campaignId": "c", )" +
                        R"("bannerId": "b", "duration": 15}})");
    controller = CrosspromoController::get();
    controller->devCrosspromoURL = Url() + "/jsonrpc";
    controller->gamename = "garden";
    controller->playerId = "17";
  }

  void Show() {
    controller->TryToShowIcon(
        FindObject("Pivot")->Get<Widget>(), "More", {}, Action(*controller, [this] { ++clicks; }));
  }
  template <class Condition>
  void WaitFor(Condition condition) {
    // The result is kept instead of asking again for the check, because a condition may take forms
    // from the host, and these are gone once taken.
    bool holds = condition();
    for (int frame = 0; frame < 4000 && !holds; ++frame) {
      app.Step(1 / 60.0);
      // Gives the connection real time to answer. In all, 4000 frames wait at least 8 s before the
      // check fails.
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
      holds = condition();
    }
    CHECK(holds);
  }
  Ref<SceneObject> ShownIcon() {
    WaitFor([&] { return controller->instanceWaitingToBeDisposed(); });
    // Lets the icon come to rest before its place is measured.
    app.Play(0.5);
    return FindInWorld<CrosspromoIconDragger>()->Owner();
  }

  TestApp app{{Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)}};
  Ref<CrosspromoController> controller;
  int clicks = 0;
};

}  // namespace

TEST_CASE("what the server wants to be shown is read, or nothing is") {
  TestApp app;
  int warnings = 0;
  const auto listening = app.logger->Listen(
      [&](const LogEntry& entry) { warnings += entry.level == LogLevel::Warning; });
  // A plain "false" in quotes is a valid answer that shows nothing and doesn't warn. An answer
  // that can't be used, such as a duration of "soon", missing fields or broken JSON, warns once.
  const struct {
    std::string json;
    float duration;  // 0: nothing
    int warnings;
  } cases[] = {
      {ResultText("\"true\"", "15"), 15, 0},
      {ResultText("false", "15.5"), 15.5f, 0},
      {ResultText("\"true\"", "\"20\""), 20, 0},
      {ResultText("\"false\"", "15"), 0, 0},
      {ResultText("\"true\"", "\"soon\""), 0, 1},
      {R"({"result": {"enabled": "true"}})", 0, 1},
      {R"({"error": {"code": 3}, "result": {}})", 0, 1},
      {"[", 0, 1},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.json);
    warnings = 0;
    const auto definition = CrosspromoDefinition::TryParseFromJSON(expected.json);
    // No definition counts as a duration of 0, to match the table.
    CHECK((definition ? definition->duration : 0) == expected.duration);
    CHECK(warnings == expected.warnings);
  }
}

TEST_CASE("the icon of another program is dragged, drifts home, and goes with a tap") {
  Promotion promotion;
  TestApp& app = promotion.app;
  promotion.Show();
  promotion.Show();  // the first one never comes
  const Ref<SceneObject> icon = promotion.ShownIcon();
  // Two calls of Show have led to a single request.
  CHECK(
      promotion.TakeForms() ==
      std::vector<std::string>{
          R"(/jsonrpc {"method":"view","id":"foo","params":{"app":"garden","platform":"android","playerId":"17"}})"});
  CHECK(icon->At("Body/Icon")->Get<Image>().picture->texture->Width() == 8);

  // It was asked for at the edge, and moved inwards until all of it was seen.
  const Vec2 home = TestFinger::PlaceOf(*icon);
  // The side is 217.6, so the middle has to lie left of 1280 - 108.8 = 1171.2 for the whole icon
  // to be seen, but no more than 13 further in.
  const float side = 0.17f * 1280;
  CHECK(home.x < 1280 - side / 2);
  CHECK(home.x > 1280 - side / 2 - 13);

  TestFinger finger{app};
  finger.Press(home).MoveTo(home - Vec2(300, 0));
  app.Play(1);
  CHECK(TestFinger::PlaceOf(*icon).x == doctest::Approx(home.x - 300).epsilon(0.01));
  finger.Lift();
  // After it is let go the icon stays where it is for at least 0.9 s, and is home again 2 s later.
  app.Play(0.9);
  CHECK(TestFinger::PlaceOf(*icon).x == doctest::Approx(home.x - 300).epsilon(0.01));
  app.Play(2);
  CHECK(TestFinger::PlaceOf(*icon).x == doctest::Approx(home.x).epsilon(0.01));
  CHECK(promotion.clicks == 0);

  finger.Tap(home);
  // The click is passed on between 0.4 and 0.6 s after the tap, and by then the icon has been
  // destroyed.
  app.Play(0.4);
  CHECK(promotion.clicks == 0);
  app.Play(0.2);
  CHECK(promotion.clicks == 1);
  CHECK_FALSE(icon);
  size_t forms = 0;  // that tell of the tap, and ask for the next icon
  promotion.WaitFor([&] {
    // The two forms may arrive in different frames, so they are added up.
    forms += promotion.TakeForms().size();
    return forms == 2 && promotion.controller->definitionDownloaded();
  });

  promotion.Show();
  const Ref<SceneObject> next = promotion.ShownIcon();
  // With the half second in ShownIcon this makes about 14.5 s, just under the duration of 15; one
  // more second goes past it.
  app.Play(14);
  CHECK(next);
  app.Play(1);
  CHECK_FALSE(next);
}

TEST_CASE("after a failed download the next one can bring the icon") {
  Promotion promotion;
  promotion.Put("/jsonrpc", "");
  promotion.Show();
  // The empty answer must have been fetched before the good one is put in its place, or no
  // download would fail.
  promotion.WaitFor([&] { return promotion.TakeForms().size() == 1; });
  promotion.app.Play(0.1);
  promotion.Put("/jsonrpc", ResultText("\"true\"", "15"));
  promotion.WaitFor([&] {
    // Asked anew in each frame, as it isn't known in which one the failed download is done with.
    promotion.controller->AskServerForDefinition();
    return promotion.TakeForms().size() == 1;
  });
}
