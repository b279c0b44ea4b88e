#include <ctime>

#include "TestApp.h"
#include "engine/Picture.h"
#include "game/TestModel.h"
#include "model/ModelManager.h"
#include "model/SplashScreenModule.h"
#include "screens/CanvasManager.h"
#include "screens/IEventSplash.h"

namespace {

class TestLoadingScreen : public Component, public IEventSplash {
  COMPONENT(TestLoadingScreen, Component)

 public:
  void TryToEnableEventBackground(Picture& background) override { shown = background.name; }

  std::string shown;
};
DESCRIBE(TestLoadingScreen)

// The model names this picture for today, and for tomorrow, should midnight pass meanwhile.
std::string SplashModel(const std::string& picture) {
  std::string model;
  for (const std::time_t day : {std::time(nullptr), std::time(nullptr) + 24 * 60 * 60}) {
    char key[64];
    std::strftime(key, sizeof key, "\"event.background.%m/%d/%Y\": ", std::localtime(&day));
    model += (model.empty() ? "{ " : ", ") + std::string(key) + '"' + picture + '"';
  }
  return model + " }";
}

// What the loading screen shows after the login.
std::string SplashAfterLogin(const std::string& model) {
  TestModel content(model);
  TestApp app({content.AddPicture("splashes/winter").path});
  app.Add("templates/Managers", R"({ "name": "Managers", "ManagersContainer": {}, "children": [
    { "name": "Model", "ModelManager": {} } ] })");
  app.Make<ManagersContainer>("Managers");

  CanvasManager& canvases = app.Make<CanvasManager>();
  canvases.OnLogin();  // without a loading screen nothing happens

  TestLoadingScreen& screen = app.Make<TestLoadingScreen>();
  canvases.OnLogin();

  // The next start has no model yet, and shows the same.
  ModelManager::GetModule<SplashScreenModule>()->AssignSettings(
      std::make_shared<rules::Settings>());
  const Ref<Picture> atOnce = CanvasManager::FindEventSplash();
  CHECK((atOnce ? atOnce->name : "") == screen.shown);
  return screen.shown;
}

}  // namespace

TEST_CASE("on special days the loading screen has a picture of its own") {
  CHECK(SplashAfterLogin(SplashModel("winter")) == "splashes/winter");
  CHECK(SplashAfterLogin(SplashModel("unpainted")).empty());
  CHECK(SplashAfterLogin("{}").empty());
}
