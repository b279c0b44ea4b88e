/*
 * Drives the first loading screen from its bar to the opened scene. Start builds a small game out
 * of JSON: managers, an empty target scene and a scene whose SceneOpener is wired to a slider, a
 * text and a fade panel. The cases then set the download progress and the login by hand on the
 * shared ResourcesManager, play the app forward, and look at the percentage, the active scene and
 * the splash picture.
 */
#include "screens/SceneOpener.h"

#include <ctime>

#include "TestApp.h"
#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "game/TestModel.h"
#include "net/ResourcesManager.h"
#include "net/downloads/AssetBundleManager.h"

namespace {

// A loading screen whose bar fills in a second, in a game whose content host never answers.
struct Start {
  // The members are built in the order of their declaration, so content exists, and its picture
  // has a path, before app is given that path.
  Start() : app({content.AddPicture("splashes/winter").path}) {
    App::State<OwnContentHost>().url = "http://127.0.0.1:1";
    app.Add("assets/events/Ready", R"({ "GameEvent": {} })");
    app.Add("templates/Managers", R"({ "name": "Managers", "ManagersContainer": {}, "children": [
        { "name": "Connection", "ConnectionInfoManager": {} }, { "name": "Texts", "TranslationsManager": {} }, { "name": "Model", "ModelManager": {} },
        { "name": "Resources", "ResourcesManager": { "resourcesReadyEvent": "events/Ready" } } ] })");
    app.Add("scenes/MainHub", "{}");
    app.Add("scenes/Initial", R"({ "children": [ { "name": "Screen", "Canvas": {},
      "SceneOpener": { "sceneName": "MainHub", "initialCanavas": "", "loadingBG": "Splash",
        "m_loadingSlider": "Bar", "m_loadingText": "Percent", "m_fadePanel": "Fade",
        "m_fadeColor": "#FFFFFF", "m_fadeInSpeed": 2, "m_backgroundfadeOutSpeed": 10 },
      "children": [
        { "name": "Splash", "Image": {}, "children": [ { "name": "Logo", "Image": {} } ] },
        { "name": "Bar", "Widget": {}, "Slider": {} }, { "name": "Percent", "Text": {} },
        { "name": "Fade", "Image": {} } ] } ] })");
    // The managers have to exist before the next line can look one up, and they are there when the
    // scene with the opener loads.
    app.Make<ManagersContainer>("Managers");
    resources = Manager::Get<ResourcesManager>();
    App::State<Scenes>().Load("Initial");
  }

  std::string Percent() const { return FindObject("Percent")->Get<Text>().GetText(); }

  TestModel content{R"({ "progress.to.change.splash.background": 0.6 })"};
  TestApp app;
  Ref<ResourcesManager> resources;
};

}  // namespace

TEST_CASE("the loading bar shows the scene, then what is downloaded, and opens when all is here") {
  Start start;
  start.app.Play(3);
  // The scene makes up the first half of the bar and the download the second: with a progress of
  // 0.5 the text is 50 + 0.5 * 50 = 75%.
  CHECK(start.Percent() == "50%");
  start.resources->currentDownloadProgress = 0.5f;
  start.app.Play(1);
  CHECK(start.Percent() == "75%");
  start.resources->currentDownloadProgress = 1;
  start.app.Play(1);
  CHECK(start.Percent() == "100%");
  // A full bar alone doesn't open the scene; that takes the login below.
  CHECK(App::State<Scenes>().ActiveName() == "Initial");

  start.resources->isInFirstEpisode = true;
  start.resources->OnLogin();
  // The scene changes between 0.4 and 0.7 s after the login, which fits a fade that takes half a
  // second at a speed of 2.
  start.app.Play(0.4);
  CHECK(App::State<Scenes>().ActiveName() == "Initial");
  start.app.Play(0.3);
  CHECK(App::State<Scenes>().ActiveName() == "MainHub");
  CHECK_FALSE(FindObject("Screen"));
  start.app.logger->TakeErrors();  // no backgrounds could be fetched
}

TEST_CASE("a special day's picture comes when the bar is far enough") {
  Start start;
  const auto winter = std::make_unique<Picture>();
  Image& splash = FindObject("Splash")->Get<Image>();
  FindInWorld<SceneOpener>()->TryToEnableEventBackground(*winter);
  // The bar stops at 50% here, short of the 0.6 that the model sets for changing the background,
  // so the picture is held back until local bundles let the bar go on.
  start.app.Play(2);
  CHECK_FALSE(splash.picture);

  start.resources->useLocalBundles = true;
  start.app.Play(0.5);
  CHECK(splash.picture.Get() == winter.get());
  CHECK(splash.color.a == 1);
  CHECK(FindObject("Logo")->Get<Image>().color.a == 0);
}

TEST_CASE("a special day's picture that is known already is there from the beginning") {
  Start start;
  // The keys hold the local date. Tomorrow gets one too, so the case still passes if midnight
  // comes between here and the loading of the scene.
  for (const std::time_t day : {std::time(nullptr), std::time(nullptr) + 24 * 60 * 60}) {
    char key[64];
    std::strftime(key, sizeof key, "event.background.%m/%d/%Y", std::localtime(&day));
    App::Current().preferences().SetString(key, "winter");
  }
  // Start has loaded the scene before these keys were stored, so it is loaded anew for the opener
  // to find them as it begins.
  App::State<Scenes>().Unload("Initial");
  App::State<Scenes>().Load("Initial");
  SceneObject& splash = *FindObject("Splash");
  REQUIRE(splash.Get<Image>().picture);
  CHECK(splash.Get<Image>().picture->name == "splashes/winter");
  // Here the logo is switched off from the start, while in the case above it stays active and is
  // faded out.
  CHECK_FALSE(splash.At("Logo")->IsActive());
}
