/*
 * Builds widget trees from JSON text, lets a stage draw them and checks the result as a whole
 * picture or by single pixels. The last case loads a complete sample screen instead and compares
 * sizes, without looking at pixels. In the first two cases the tree has to be added before the
 * canvas is made from it, and input has to be pushed before the stage plays or draws.
 */
#include "TestStage.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Input.h"
#include "engine/Scenes.h"
#include "engine/Text.h"

TEST_CASE("widgets are clipped, masked, faded and pressed") {
  TestStage stage(640, 360);
  stage.Add("templates/Canvas", R"({ "Canvas": { "referenceSize": [640, 360] }, "children": [
    { "position": [-210, 90], "Widget": { "size": [180, 100] }, "ClipArea": {}, "children": [
      { "position": [40, 0], "angles": [0, 0, 20], "Image": { "picture": "ui/panel" } } ] },
    { "position": [0, 90], "Widget": { "size": [140, 140] }, "PictureMask": {},
      "RawImage": { "picture": "icons/heart", "part": [-0.25, 0, 1, 1] }, "children": [
      { "Widget": { "anchors": "Fill" }, "Image": { "picture": "garden/ducks" } } ] },
    { "position": [210, 90], "Widget": { "size": [140, 140] }, "CanvasGroup": { "alpha": 0.5 },
      "children": [
        { "Widget": { "anchors": "Fill" }, "Image": { "picture": "ui/disc_rose" } },
        { "position": [0, -60], "Image": { "picture": "ui/bar_fill", "fill": 0.4 } } ] },
    { "name": "Held", "position": [-150, -90], "Widget": { "size": [200, 108] },
      "Button": { "pressedScale": 0.7 }, "children": [
        { "Widget": { "anchors": "Fill" }, "Image": { "picture": "ui/button_gold" } },
        { "Text": { "text": "Held", "style": { "font": "Title", "size": 40 } } } ] },
    { "position": [100, -90], "Widget": { "size": [200, 108] }, "Button": { "interactable": false },
      "children": [ { "Widget": { "anchors": "Fill" }, "Image": { "picture": "ui/button_gold" } },
        { "Text": { "text": "Off", "style": { "font": "Title", "size": 40 } } } ] } ] })");
  // The press goes to the place where the camera shows the button, so the layout above can change
  // without new numbers here.
  const SceneObject& held = *stage.Make<Canvas>("Canvas").Owner().At("Held");
  App::State<Input>().Push({.kind = InputEvent::Kind::Press,
      .pointer = 1,
      .position = stage.camera.WorldToScreen(held.WorldPosition())});
  // No release follows the press, so the picture shows the button while it is held, after a tenth
  // of a second for its scale to move towards 0.7.
  stage.Play(0.1);
  stage.CheckPicture("widgets");
}

TEST_CASE("behind a popup lies what fades in at that moment, not what leaves") {
  TestStage stage;
  stage.Add("templates/Canvas", R"({ "Canvas": {}, "children": [
    { "Widget": { "anchors": "Fill" }, "CanvasGroup": { "alpha": 0.1, "isGround": true },
      "Image": { "color": "#FF0000" } },
    { "Widget": { "anchors": "Fill" }, "CanvasGroup": { "isLeaving": true },
      "Image": { "color": "#0000FF" } },
    { "Widget": { "anchors": "Fill" }, "CanvasGroup": {}, "RawImage": {}, "BlurredView": {} } ] })");
  stage.Make<Canvas>("Canvas");
  const Pixels seen = stage.Draw();
  // The red ground must count as fully there although its alpha is only 0.1, and the blue group
  // must not count although it is drawn later and is opaque. Mixing by the alphas as they stand
  // would leave blue on top.
  CHECK(seen.At(160, 90)[0] > 250);
  CHECK(seen.At(160, 90)[2] < 5);
}

TEST_CASE("the sample screen has room for all its texts, on screens of any shape") {
  for (const Vec2 size : {Vec2(1024, 768), Vec2(1280, 720), Vec2(2400, 1080)}) {
    CAPTURE(size.x);
    TestApp app({Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
    App::State<Screen>().size = size;
    App::State<Scenes>().Load("samples/Widgets");
    const Canvas& canvas = *FindInWorld<Canvas>();
    int texts = 0;
    for (const Ref<Text>& text : FindAllInWorld<Text>()) {
      CAPTURE(text->GetText());
      // Half a unit of tolerance keeps rounding in the layout from failing a text that fits.
      const Vec2 room = text->Get<Widget>().Size(), needed = text->Layout().Size();
      CHECK(needed.x <= room.x + 0.5f);
      CHECK(needed.y <= room.y + 0.5f);
      ++texts;
    }
    // Without this count the loop would also pass on a screen where no text was found.
    CHECK(texts > 200);

    const Widget& panel = FindObject("Panel")->Get<Widget>();
    CHECK(panel.Size().x + 60 < canvas.Size().x);  // the sign and the cross hang over its edge
    CHECK(panel.Size().y + 100 < canvas.Size().y);
  }
}
