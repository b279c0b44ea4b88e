#include "TestApp.h"
#include "engine/Scenes.h"
#include "framework/StateMachineManager.h"
#include "net/PlayerId.h"
#include "screens/MainHubState.h"

TEST_CASE("the game starts anew as often as it is asked to, and counts its sessions") {
  const TemporaryFolder data;
  AppLoop loop([&](Legacy legacy) {
    const Files files(data.path, {Folder(PROJECT_FOLDER "/content"), Folder(MADE_CONTENT_FOLDER)});
    auto app = std::make_unique<App>(files, std::move(legacy));
    App::State<Scenes>().Load("Initial");
    return app;
  });
  for (int session = 1; session <= 3; ++session) {
    CAPTURE(session);
    for (int i = 0; i < 60; ++i) loop.Advance(1 / 60.0);
    CHECK(PlayerSession::GetSessionNo() == session);
    CHECK(Manager::Get<StateMachineManager>()->IsCurrentStateA<MainHubState>());
    CHECK(loop.app().logger->TakeErrors().empty());
    loop.app().Restart();
  }
}
