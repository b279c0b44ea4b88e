/*
 * Tests how screens and their layouts live together: opening, covering, closing, failing, and what
 * the server is told of it; then clicks, canvas scaling, fades, tabs and waiting for the ground.
 * Gallery starts a local server, builds managers and two screens from templates, waits for the
 * login and empties heard, so that a test finds there what it caused itself. Open pushes a state
 * and steps once, and OnCanvas names the children of a canvas in their order. Layouts and messages
 * come and go with time, so checks on them follow a Step or a Play.
 */
#include <algorithm>

#include "TestApp.h"
#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Collider.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "net/NetworkManager.h"
#include "screens/BookmarksPanelController.h"
#include "screens/ButtonExtension.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "screens/WaitForWorldLoad.h"
#include "solo/SoloServer.h"

namespace {

class PosterConnector : public UIConnector {
  COMPONENT(PosterConnector, UIConnector)
};
DESCRIBE(PosterConnector)

class PosterState : public SolitaireState<PosterConnector>, public IClosableUIState {
  COMPONENT(PosterState, SolitaireState<PosterConnector>)

 public:
  void CloseStateOnSystemButton() override { Close(); }
  // Throws on demand while the state is being finished, so a test can see whether the layout goes
  // all the same.
  void FinishState() override {
    if (isBroken) throw std::runtime_error("torn");
  }
  // Called while a PosterState is current, this opens a second one with a state object of its own.
  void OpenAnother() { TheScreens().PushState<PosterState>(); }

  bool isBroken = false;
};
DESCRIBE(PosterState, OpenAnother)

// A layout that lies under others of its canvas, and stays visible.
class FloorState : public UIConnectedState<PosterConnector> {
  COMPONENT(FloorState, UIConnectedState<PosterConnector>)

  bool hideUiOnPause() const override { return false; }
};
DESCRIBE(FloorState)

// What the server hears: "PopupStartedNotification {…}".
struct ListeningServer {
  // Keeps what follows the first " > " of a line, which is 3 characters long, and drops lines
  // without it. The lambda holds this, so the object has to stay where it was built.
  ListeningServer() {
    server.log = [this](const std::string& line) {
      const size_t from = line.find(" > ");
      if (from != line.npos) heard.push_back(line.substr(from + 3));
    };
  }

  SoloServer server{PROJECT_FOLDER "/content"};
  std::vector<std::string> heard;
};

// The managers that screens with a layout need, and two such screens.
struct Gallery : ListeningServer, TestApp {
  // The ListeningServer base is built before TestApp and destroyed after it, so the server
  // outlives its client. It has to serve before the managers exist, because the loop at the end
  // waits for a login.
  Gallery() {
    server.Serve();
    // The tests count on these lengths: a poster that hides needs half a second.
    Add("assets/Moves", R"({ "AnimatorController": { "states": {
      "Idle": { "seconds": 1 }, "Show": { "seconds": 0.2 }, "Hide": { "seconds": 0.5 } } } })");
    Add("assets/RuntimePlayerSettings", R"({ "RuntimePlayerSettingsInstance": {} })");
    // clicks maps an operation to the name of a button, so a press on More calls OpenAnother.
    Add("templates/Poster", R"({ "name": "Poster", "children": [
      { "name": "Root", "Animator": { "controller": "Moves" },
        "PosterConnector": { "clicks": { "Close": "Close", "OpenAnother": "More" } }, "children": [
          { "name": "Close", "Button": {} }, { "name": "More", "Button": {} } ] } ] })");
    Add("templates/Floor", R"({ "name": "Floor", "children": [
      { "name": "Root", "PosterConnector": {} } ] })");
    // Has no connector, for the case of a layout that can't be used.
    Add("templates/Blank", R"({ "name": "Blank" })");
    // The children first and last show where a layout is put among its neighbours. The poster's
    // resource name has a blank before it and a line break after it, which must not keep the
    // template from being found.
    Add("templates/Game", R"({ "name": "Game", "children": [
      { "name": "Camera", "tag": "MainCamera", "Camera": {} },
      { "name": "Canvas", "Canvas": {}, "children": [ { "name": "first" }, { "name": "last" } ] },
      { "name": "Overlay Canvas", "Canvas": {} },
      { "name": "Blend", "Image": {} },
      { "name": "Managers", "ManagersContainer": {}, "children": [
        { "name": "Connection", "ConnectionInfoManager": {} },
        { "name": "Network", "NetworkManager": {} },
        { "name": "Canvases", "CanvasManager": { "overlayBlend": "../../Blend" } },
        { "name": "Screens", "StateMachineManager": {}, "children": [
          { "name": "poster", "PosterState": { "uiTemplateResource": " Poster\n" } },
          { "name": "floor", "FloorState": { "uiTemplateResource": "Floor" } } ] } ] } ] })");
    State<Content>().Get<Template>("Game").Instantiate();
    network = Manager::Get<NetworkManager>();
    while (!network->isLogged) Step(0.01);
    heard.clear();
  }

  // Without a parameter the state chooses its canvas itself. One short step is enough for the
  // layout to be there, but not for its clips to end.
  template <class T>
  T& Open(StartParameterPtr parameter = nullptr) {
    TheScreens().PushState<T>(std::move(parameter));
    Step(0.01);
    return *TheScreens().GetStateInstance<T>();
  }

  // "first Poster last"
  static std::string OnCanvas(const std::string& name) {
    std::string names;
    for (const auto& child : Canvas::Named(name).Owner().Children()) {
      names += (names.empty() ? "" : " ") + child->name;
    }
    return names;
  }

  Ref<NetworkManager> network;
};

}  // namespace

TEST_CASE("a layout opens on the canvas it was asked for last") {
  Gallery app;
  app.Open<PosterState>();
  CHECK(app.OnCanvas("Overlay Canvas") == "Poster");

  // The first round passes a default StartParameter, which leads to Canvas; the second passes null
  // and must land on the same one.
  for (const auto& parameter : {std::make_shared<StartParameter>(), StartParameterPtr()}) {
    TheScreens().PopState();
    app.Open<PosterState>(parameter);
    CHECK(app.OnCanvas("Canvas") == "first last Poster");
  }
  TheScreens().PopState();
  app.Step(0.01);
  app.Open<FloorState>(std::make_shared<StartParameter>());
  // The poster was put behind last, at the end; the floor goes in before it, and so lies lower.
  CHECK(app.OnCanvas("Canvas") == "first Floor last");
}

TEST_CASE("a covered layout is hidden, unless it is to be seen below") {
  Gallery app;
  const Ref<SceneObject> floor = app.Open<FloorState>().instantiatedTemplate;
  const Ref<SceneObject> poster = app.Open<PosterState>().instantiatedTemplate;
  CHECK(floor->IsActive());
  // A second floor covers the poster, which, unlike the floor, hides when something lies above it.
  TheScreens().PushState<FloorState>();
  app.Step(0.01);
  CHECK_FALSE(poster->IsActive());
  TheScreens().PopState();
  app.Step(0.01);
  CHECK(poster->IsActive());
}

TEST_CASE("what belongs to one screen goes when another one opens") {
  Gallery app;
  app.Add("templates/Rug",
      R"({ "name": "Rug", "StateDependentBehaviour": { "screens": "FloorState" } })");
  app.Open<FloorState>();
  // The Ref turns false when its object is destroyed, and that is what the last check asks.
  const Ref<SceneObject> rug = App::State<Content>().Get<Template>("Rug").Instantiate();
  app.Step(0.01);
  CHECK(rug);
  app.Open<PosterState>();
  CHECK_FALSE(rug);
}

TEST_CASE("the server hears of a screen's opening and closing under one id") {
  Gallery app;
  // The true comes out as "automatic":true in the message.
  app.Open<PosterState>(std::make_shared<StartParameter>(UIStateCanvas::OverlayCanvas, true));
  app.Play(0.1);
  TheScreens().PopState();
  app.Step(0.01);

  app.Step(0.01);

  REQUIRE(app.heard.size() == 2);
  const std::string opened = app.heard[0], closed = app.heard[1];
  CHECK(opened.starts_with(R"(PopupStartedNotification {"popupId":"0.poster.1)"));
  CHECK(opened.ends_with(R"(","popupName":"poster","automatic":true})"));
  // Cuts out the part from the blank up to the first comma, which is the opening bracket with the
  // popupId, so that the closing message can be compared as a whole and must carry the same id.
  const std::string id = opened.substr(0, opened.find(',')).substr(opened.find(' '));
  CHECK(closed == "PopupFinishedNotification" + id + R"(,"popupName":"poster"})");
}

TEST_CASE(
    "the back key hides a screen, which takes the time of its clip also while the game stands "
    "still") {
  Gallery app;
  PosterState& poster = app.Open<PosterState>();
  app.Play(0.3);
  app.timeScale = 0;
  // With timeScale 0 the game's own time stands still, so the clip has to run on real time. It
  // lasts 0.5 seconds: the connector is still there after 0.45 and gone after 0.55.
  poster.connector()->Get<Animator>().realTime = true;
  App::State<Input>().Push({.kind = InputEvent::Kind::KeyDown, .key = 27});
  app.Play(0.45);
  CHECK(poster.connector());
  app.Play(0.1);
  CHECK_FALSE(poster.connector());
  // The callback fails the test if it runs at all, and the second played after it gives it time to
  // do so.
  poster.Hide(poster.Do([] { FAIL("a closed screen can't hide"); }));
  app.Play(1);
}

TEST_CASE("a screen takes one tap at a time, and none when another lies above it or it leaves") {
  Gallery app;
  PosterState& poster = app.Open<PosterState>();
  const auto press = [&](const char* operation) {
    poster.connector()->clicks.at(operation).front()->Press();
  };
  press("OpenAnother");
  press("OpenAnother");  // by a second finger
  app.Play(0.1);
  const Ref<State> another = TheScreens().currentState();
  CHECK(another.Get() != &poster);
  // The poster is covered, so this press must do nothing. A full second is longer than the Hide
  // clip, and the connector is still there after it.
  press("Close");
  app.Play(1);
  CHECK(poster.connector());

  TheScreens().PopState();
  app.Play(0.1);
  // A single pop leads back to the poster, so the two presses opened one screen between them.
  CHECK(TheScreens().currentState() == &poster);
  press("Close");
  // The poster is already leaving, so this press opens nothing and no state is left at the end.
  press("OpenAnother");
  app.Play(1);
  CHECK(TheScreens().currentState() == nullptr);
}

TEST_CASE("a layout goes with its screen, whatever the screen's code did") {
  Gallery app;
  PosterState& poster = app.Open<PosterState>();
  poster.isBroken = true;
  TheScreens().PopState();
  app.Step(0.01);
  // The exception ends in the log, with the path of the object and the name of the component
  // before its text.
  CHECK(app.logger->TakeErrors() ==
        std::vector<std::string>{"In Game/Managers/Screens/poster:PosterState: torn"});
  CHECK(app.OnCanvas("Overlay Canvas") == "");
  app.Step(0.01);
  // The opening and the closing: the server hears of both in spite of the exception.
  CHECK(app.heard.size() == 2);
}

TEST_CASE("a layout leaves softly in real time, and at once when nobody sees it") {
  Gallery app;
  app.timeScale = 0;
  PosterState& poster = app.Open<PosterState>();
  // The layout is still there after 0.4 seconds and gone after 0.6, though the game's time stands
  // still.
  poster.connector()->secondsToLeave = 0.5f;
  TheScreens().PopState();
  app.Play(0.4);
  CHECK(app.OnCanvas("Overlay Canvas") == "Poster");
  app.Play(0.2);
  CHECK(app.OnCanvas("Overlay Canvas") == "");

  app.Open<PosterState>();
  // The state object is the same as before, but its connector came with the new layout, so the
  // time has to be set again.
  poster.connector()->secondsToLeave = 0.5f;
  app.Open<FloorState>();
  // Closes a state that is not the current one. The floor covers it, so its layout goes within one
  // step instead of half a second.
  TheScreens().Close(poster);
  app.Step(0.01);
  CHECK(app.OnCanvas("Overlay Canvas") == "Floor");
}

TEST_CASE("a layout that can't be used is thrown away again, and nobody hears of it") {
  const std::pair<const char*, const char*> cases[] = {
      {"Blank", "PosterConnector connector found in FloorState UIState!"},
      {"Missing", "No layout template was provided for FloorState"},
  };
  for (const auto& [layout, error] : cases) {
    CAPTURE(layout);
    Gallery app;
    PosterState& poster = app.Open<PosterState>();
    // The name has to be changed before the state opens, as that is when the layout is made from
    // it.
    TheScreens().GetStateInstance<FloorState>()->ChangeTemplateResourceName(layout);
    app.Open<FloorState>();
    CHECK(app.logger->TakeErrors().at(0).ends_with(error));
    CHECK(app.OnCanvas("Overlay Canvas") == "Poster");
    CHECK(TheScreens().currentState() == &poster);
    CHECK(poster.instantiatedTemplate->IsActive());
    app.Step(0.01);
    // The one message is the opening of the poster; the floor that failed sent none.
    CHECK(app.heard.size() == 1);
  }
}

TEST_CASE("clicks go to the server by tens, and the rest at the end") {
  Gallery app;
  Button& play = app.Make<Button>();
  play.Owner().name = "play";
  int clicks = 0;
  const auto count = [&] { return play.Do([&clicks] { ++clicks; }); };
  ButtonExtension::AddClickListener(play, count());
  // With true this listener takes the place of the one before: 12 presses count 12, not 24.
  ButtonExtension::AddClickListener(play, count(), true);
  // A missing button is accepted and changes nothing.
  ButtonExtension::AddClickListener(nullptr, count());
  for (int i = 0; i < 9; ++i) play.Press();
  app.Step(0.01);
  CHECK(app.heard.empty());
  for (int i = 0; i < 3; ++i) play.Press();
  app.Step(0.01);
  CHECK(clicks == 12);
  REQUIRE(app.heard.size() == 1);
  // Quotes are counted instead of names: 2 around data and 2 around each of the 10 names make 22.
  // Two of the 12 presses are still waiting.
  CHECK(std::ranges::count(app.heard[0], '"') == 2 + 2 * 10);

  // A button without a name still runs its listener, but its press isn't noted: what is sent below
  // holds just the two left over from before.
  play.Owner().name = "";
  play.Press();
  CHECK(clicks == 13);
  ButtonExtension::SendButtons(*app.network, false);
  app.Step(0.01);
  CHECK(app.heard.at(1) == R"(UIClicksNotification {"data":["play","play"]})");
}

TEST_CASE("screens scale with the height of a wide window, and with the width of any other") {
  Gallery app;
  const Canvas& canvas = Canvas::Named("Canvas");
  // The change lies between 1.75 and 1.76 times the height. At 1750 the canvas is 1280 wide and
  // about 731 high, at 1760 it is 720 high and about 1267 wide.
  for (const float width : {1750.0f, 1760.0f, 1000.0f}) {
    CAPTURE(width);
    App::State<Screen>().size = {width, 1000};
    app.Step(0.01);
    if (width > 1750) {
      CHECK(canvas.Size().y == doctest::Approx(720));
    } else {
      CHECK(canvas.Size().x == doctest::Approx(1280));
    }
  }
}

TEST_CASE("a fade takes the place of the one before") {
  Gallery app;
  CanvasManager& canvases = *Manager::Get<CanvasManager>();
  const Image& blend = FindObject("Blend")->Get<Image>();
  canvases.FadeOutOverlayBlend(0.5f, 0.2f);
  // Begins at 0 and is halfway after half a second, whatever the fade begun just before was about
  // to do.
  canvases.FadeInOverlayBlend(1, 1);
  CHECK(blend.color.a == 0);
  app.Play(0.5);
  CHECK(blend.color.a == doctest::Approx(0.5).epsilon(0.05));
  CHECK(blend.Owner().IsActive());
  canvases.FadeOutOverlayBlend(0, 0.2f);
  // A blend that has faded out is switched off, not just transparent.
  app.Play(0.3);
  CHECK_FALSE(blend.Owner().IsActive());
}

TEST_CASE("one tab of a bar is shown as chosen, and a bar of one tab is none") {
  TestApp app;
  app.Add("templates/Tab", R"({ "name": "Tab", "Widget": {}, "Button": {},
    "children": [ { "name": "Label", "Text": {} } ] })");
  app.Add("templates/Line", R"({ "name": "Line", "Widget": {} })");
  // As the handlers contain a bracket followed by a quote, the raw string needs a delimiter. The
  // third tab has no handler.
  app.Add("templates/Bar", R"json({ "name": "Bar", "BookmarksPanelController": {
      "inactiveBookmarksParent": "Row", "activeBookmarksParent": "Chosen", "separatorTemplate": "Line",
      "inactiveBookmarkTemplate": "Tab", "activeBookmarkTemplate": "Tab", "bookmarkConfig": [
        { "defaultText": "A", "onChoose": "Page:Text.SetText(first)" },
        { "defaultText": "B", "onChoose": "Page:Text.SetText(second)" }, { "defaultText": "C" } ] },
    "children": [ { "name": "Row", "Widget": {} }, { "name": "Chosen", "Widget": {} },
      { "name": "Page", "Text": {} } ] })json");
  BookmarksPanelController& bar = app.Make<BookmarksPanelController>("Bar");
  const SceneObject& row = *bar.Owner().At("Row");
  const SceneObject& chosen = *bar.Owner().At("Chosen");
  const Text& page = bar.Owner().At("Page")->Get<Text>();
  // Joins the labels of whatever lies below Chosen, so two chosen tabs at once would show as two
  // letters.
  const auto shown = [&] {
    std::string labels;
    for (const Ref<Text>& label : chosen.FindAllBelow<Text>()) labels += label->GetText();
    return labels;
  };
  CHECK(row.ChildCount() == 5);  // with two separators
  CHECK(shown() == "");
  row.Child(0).Get<Button>().Press();
  CHECK(page.GetText() == "first");
  // Tabs and separators take turns in the row: 0 is A, 2 is B and 4 is C. Choosing A has not moved
  // the others.
  row.Child(2).Get<Button>().Press();
  CHECK(page.GetText() == "second");
  CHECK(shown() == "B");

  // With one tab there is nothing to choose, so the old row goes and no new one is made.
  bar.Rebuild({{.defaultText = "A"}});
  app.Play(0.1);
  CHECK(row.ChildCount() == 0);
}

TEST_CASE("who waits for the ground stands on it as soon as it is there") {
  TestApp app;
  // The collider of Feet starts disabled, and its being enabled is the sign that the wait is over.
  app.Add("templates/Walker", R"({ "name": "Walker", "position": [0, 2, 0],
    "WaitForWorldLoad": { "character": "Feet" },
    "children": [ { "name": "Feet", "Collider": { "enabled": false } } ] })");
  WaitForWorldLoad& walker = app.Make<WaitForWorldLoad>("Walker");
  app.Play(2.5);
  // The ground comes after 2.5 seconds and the collider is on by 3.1, while times stays at 2. That
  // is in keeping with one look a second, of which the fruitless ones are counted.
  SceneObject::Create("Ground").Add<Collider>();
  CHECK(!walker.FindBelow<Collider>()->IsEnabled());
  app.Play(0.6);
  CHECK(walker.FindBelow<Collider>()->IsEnabled());
  CHECK(walker.times == 2);
}
