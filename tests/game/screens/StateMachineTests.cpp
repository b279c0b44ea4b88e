/*
 * Checks the stack of screens, the queue of parked popups and the lookup of managers. Screens
 * derived from TellingState write each call they get into one shared story, so a case can compare
 * the exact order of starts, freezes and finishes. Requests such as PushState and PopState are
 * carried out in the next Step, which is why the cases ask first, step once and then look. Parker
 * stands for code that wants a popup opened when the hub is free, and notes what was really
 * opened.
 */
#include "TestApp.h"
#include "framework/GameEvent.h"
#include "framework/PlayerId.h"
#include "screens/StateMachineManager.h"

namespace {

// The story belongs to the running app, so each TestApp begins with an empty one.
std::string& Story() { return App::State<std::string>(); }

// Screens that tell what happens to them.
class TellingState : public State {
  COMPONENT(TellingState, State)

 public:
  void StartState(StartParameterPtr parameter) override {
    // It is told before the throw, so the story also shows the start of a screen that fails.
    // Passing a parameter of any kind is how a case makes a screen fail.
    Tell("start");
    if (parameter) throw std::runtime_error("no layout");
  }
  void UpdateState() override { Tell("update"); }
  void FreezeState() override { Tell("freeze"); }
  // A screen that is uncovered gives the popups parked for it their turn. StartState doesn't do
  // so, so a case that needs this after a start calls TryToDequeueState itself.
  void UnfreezeState() override {
    Tell("unfreeze");
    TheScreens().TryToDequeueState(GetType());
  }
  void FinishState() override { Tell("finish"); }

 private:
  void Tell(const std::string& what) { Story() += Owner().name + "." + what + " "; }
};
DESCRIBE(TellingState)

class HubScreen : public TellingState {
  COMPONENT(HubScreen, TellingState)
};
DESCRIBE(HubScreen)

class PopupScreen : public TellingState {
  COMPONENT(PopupScreen, TellingState)
};
DESCRIBE(PopupScreen)

// Parks popups, and notes which of them were opened.
class Parker : public Component {
  COMPONENT(Parker, Component)

 public:
  // The host is the hub, whatever is opened. The popup may open within this very call if the hub
  // is current and no other request is pending.
  void Park(void (Parker::*open)(), int priority) {
    TheScreens().EnqueueState(HubScreen::type, Do(open), priority);
  }
  void OpenX() { Open('x'); }
  void OpenY() { Open('y'); }
  // Opens no popup itself, but parks one while the queue is still running this action.
  void OpenZ() {
    opened += 'z';
    Park(&Parker::OpenX, 0);
  }

  std::string opened;

 private:
  void Open(char name) {
    opened += name;
    TheScreens().PushState<PopupScreen>();
  }
};
DESCRIBE(Parker)

// The manager tree with a hub and a popup.
struct Screens {
  explicit Screens(TestApp& app) {
    app.Add("templates/Managers", R"({ "name": "Managers", "ManagersContainer": {}, "children": [
      { "name": "Screens", "StateMachineManager": { "startingState": "hub", "homeState": "hub" }, "children": [
        { "name": "hub", "HubScreen": {} }, { "name": "popup", "PopupScreen": {} } ] } ] })");
    app.Make<ManagersContainer>("Managers");
    // The machine can be found once the manager tree has been made, so this comes last.
    machine = &TheScreens();
  }
  StateMachineManager* operator->() { return machine; }

  StateMachineManager* machine;
};

}  // namespace

TEST_CASE("screens open, freeze and close in one frame, in the order they were asked for") {
  TestApp app;
  Screens screens(app);
  // The hub has not even started when these two are asked for. One Step starts it, opens the popup
  // above it and closes that again, and the hub alone gets an update.
  screens->PushState<PopupScreen>();
  screens->PopState();
  app.Step(0.1);
  CHECK(Story() == "hub.start hub.freeze popup.start popup.finish hub.unfreeze hub.update ");
  CHECK(screens->IsCurrentStateA<HubScreen>());
  CHECK(!screens->IsStateInStack(PopupScreen::type));
}

TEST_CASE("the same screen twice on top of each other closes in turn") {
  TestApp app;
  Screens screens(app);
  // With the starting hub the stack becomes hub, hub, popup, popup. The upper popup can't share
  // the instance of the lower one, so it gets its own, which is destroyed when it closes and
  // leaves the reference empty.
  screens->PushState<HubScreen>();
  screens->PushState<PopupScreen>();
  screens->PushState<PopupScreen>();
  app.Step(0.1);
  const Ref<State> second = screens->currentState();
  CHECK(second.Get() != screens->GetStateInstance<PopupScreen>());
  screens->PopState();
  app.Step(0.1);
  CHECK(!second);
  CHECK(screens->currentState() == screens->GetStateInstance<PopupScreen>());
  screens->PopState();
  app.Step(0.1);
  CHECK(screens->IsCurrentStateA<HubScreen>());
}

TEST_CASE("a screen that can't open leaves the player where he was") {
  TestApp app;
  Screens screens(app);
  screens->PushState<PopupScreen>(std::make_shared<StartParameter>());
  app.Step(0.1);
  CHECK(screens->IsCurrentStateA<HubScreen>());
  // The failed popup is finished and the hub unfrozen within the same frame, so the hub doesn't
  // miss its update.
  CHECK(Story() == "hub.start hub.freeze popup.start popup.finish hub.unfreeze hub.update ");
  CHECK(app.logger->TakeErrors() ==
        std::vector<std::string>{"In Managers/Screens/popup:PopupScreen: no layout"});
}

TEST_CASE("a screen that can't open in the place of another leads back to the first one") {
  TestApp app;
  Screens screens(app);
  app.Step(0.1);
  // SetState puts the popup in the place of the hub, so no screen is left beneath it to fall back
  // on when it fails.
  screens->SetState<PopupScreen>(std::make_shared<StartParameter>());
  app.Step(0.1);
  CHECK(screens->IsCurrentStateA<HubScreen>());
  CHECK(app.logger->TakeErrors() ==
        std::vector<std::string>{"In Managers/Screens/popup:PopupScreen: no layout"});
}

TEST_CASE("a screen that closes takes nothing with it that has opened above it meanwhile") {
  TestApp app;
  Screens screens(app);
  screens->PushState<PopupScreen>();
  screens->PushState<PopupScreen>();
  app.Step(0.1);
  const Ref<State> news = screens->currentState();
  Story().clear();
  screens->Close(*screens->GetStateInstance<PopupScreen>());
  app.Step(0.1);
  // The lower popup finishes and the upper one just goes on updating. The hub isn't unfrozen,
  // since it is still covered.
  CHECK(Story() == "popup.finish popup.update ");
  CHECK(screens->currentState() == news.Get());
  screens->PopState();
  app.Step(0.1);
  CHECK(screens->IsCurrentStateA<HubScreen>());
}

TEST_CASE("parked popups wait for their host and open one at a time, the most urgent first") {
  TestApp app;
  Screens screens(app);
  Parker& parker = app.Make<Parker>();
  parker.Park(&Parker::OpenX, 0);
  parker.Park(&Parker::OpenY, 5);
  // The same action parked twice with the same priority counts once, so the story ends with one x,
  // though the three rounds below would leave time for another.
  parker.Park(&Parker::OpenX, 0);
  screens->PushState<HubScreen>();
  app.Step(0.1);
  CHECK(parker.opened.empty());

  screens->TryToDequeueState(HubScreen::type);  // as the hub does when it opens
  app.Step(0.1);
  CHECK(parker.opened == "y");
  // Each round closes the open popup, and the hub, being unfrozen, takes the next one from the
  // queue.
  for (int i = 0; i < 3; ++i) {
    screens->PopStatesUntil<HubScreen>();
    app.Step(0.1);
  }
  CHECK(parker.opened == "yx");
}

TEST_CASE("a popup that is parked while another screen is about to open waits until that closes") {
  TestApp app;
  Screens screens(app);
  Parker& parker = app.Make<Parker>();
  app.Step(0.1);
  screens->PushState<PopupScreen>();
  // The hub is still current here, but a push is pending. Opening x at once would put it in the
  // way of that popup, so it waits until the hub is uncovered.
  parker.Park(&Parker::OpenX, 0);
  app.Step(0.1);
  CHECK(parker.opened.empty());
  screens->PopState();
  app.Step(0.1);
  CHECK(parker.opened == "x");
}

TEST_CASE("a parked popup that parks another runs once, and the other one waits") {
  TestApp app;
  Screens screens(app);
  Parker& parker = app.Make<Parker>();
  screens->PushState<HubScreen>();
  app.Step(0.1);
  parker.Park(&Parker::OpenZ, 0);
  // No Step is needed, because the hub is current and nothing is pending. The x parked from within
  // z is not run inside it, but waits for the next dequeue, which in turn doesn't run z again.
  CHECK(parker.opened == "z");
  screens->TryToDequeueState(HubScreen::type);
  CHECK(parker.opened == "zx");
}

TEST_CASE("each start counts as a session, a restart too") {
  TemporaryFolder folder;
  // Both starts use the same folder, so the second app reads the count the first one stored. The
  // app of the first start is gone before the second begins.
  const auto start = [&] {
    App app(Files(folder.path, {}));
    SceneObject::Create("Managers").Add<ManagersContainer>();
    return PlayerSession::GetSessionNo();
  };
  CHECK(start() == 1);
  CHECK(start() == 2);
}

TEST_CASE("managers are found by type, by base and by interface, in tree order") {
  TestApp app;
  Screens screens(app);
  CHECK(Manager::Get<StateMachineManager>() == screens.machine);
  // The search by base type gives the first match in the tree; an interface that no manager has
  // gives nothing.
  CHECK(Manager::Get(Manager::type) == screens.machine);
  CHECK(!Manager::Get<IGameEventListener>());

  // The second manager is inactive and still counts as a duplicate.
  app.Add("templates/Double", R"({ "ManagersContainer": {}, "children": [
    { "name": "a", "StateMachineManager": {} },
    { "name": "b", "active": false, "StateMachineManager": {} } ] })");
  CHECK_THROWS_WITH(app.Make<ManagersContainer>("Double").Init(),
      "Duplicated manager type in managers tree! --> StateMachineManager");
}
