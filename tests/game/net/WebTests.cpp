/*
 * Lets the game's web clients talk to a small HTTP server on this machine and checks the forms,
 * the addresses and what stays stored on the device. Web joins that server with an app and the
 * manager that callbacks are bound to. The server answers on a thread of its own, while the game
 * notices answers only as its frames are stepped. So a test starts a request, steps until it has
 * ended and then takes what the server has heard, which also empties the list for the next round.
 */
#include <regex>

#include "TestApp.h"
#include "engine/Preferences.h"
#include "framework/Manager.h"
#include "game/net/TestHost.h"
#include "net/ConnectionInfoManager.h"
#include "net/web/Datapile.h"
#include "net/web/Feedback.h"
#include "net/web/ModelDownloader.h"
#include "net/web/Stats.h"

namespace {

// A game, and the web server that it talks to.
struct Web : TestHost {
  // The manager exists only once its template is instantiated, so this has to come before the
  // lookup. Its gameName is the "garden" that basicForm expects.
  Web() {
    app.Add("templates/Managers", R"({ "name": "Managers", "ManagersContainer": {}, "children": [
        { "name": "Connection", "ConnectionInfoManager": { "gameName": "garden" } } ] })");
    App::State<Content>().Get<Template>("Managers").Instantiate();
    host = Manager::Get<ConnectionInfoManager>();
  }

  // Starts something that calls back when it has ended, and waits for that.
  template <class Start>
  void Await(Start start) {
    // The callback only sets a flag, and the frames are stepped here until it is set. A request
    // that never ends fails the check after 4000 frames, at least 8 seconds, instead of blocking
    // the run.
    bool hasEnded = false;
    start(Action(*host, [&hasEnded] { hasEnded = true; }));
    for (int frame = 0; frame < 4000 && !hasEnded; ++frame) Step();
    CHECK(hasEnded);
  }

  // The game's clock moves by a frame, but the server needs real time to answer, hence the short
  // sleep.
  void Step() {
    app.Step(1 / 60.0);
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }

  Preferences& Stored() { return app.preferences(); }

  TestApp app{{Folder(PROJECT_FOLDER "/content")}};
  Ref<ConnectionInfoManager> host;
  // The base class is built before the members, so the port is already bound when this address is
  // put together.
  const std::string url = Url() + "/";
  // The beginning that the longer forms share. What follows package_id is left open.
  const std::string basicForm = "playerId=0&platform=android&gamename=garden&package_id=";
};

}  // namespace

TEST_CASE("a transaction keeps its rows, their columns in order, and who refers to whom") {
  TestApp app;
  Datapile pile("http://localhost");
  DatapileTransaction login = pile.transaction();
  // Rows are numbered from 0 within their transaction. This one is row 0, which the next row names
  // as "ref":0, and the insert below is the third, so its number is 2.
  const DatapileIdRef system = login.ensure("mobile", "os", {{"name", "A \"B\""}, {"a", nullptr}});
  login.lookup("mobile", "os_version", {{"os", system}, {"part", 0.5}, {"beta", false}});
  CHECK(login.insert("mobile", "login", {}).getIdRef() == 2);
  login.commit();
  // A transaction without rows is stored too: it takes the next key, 2, with the text "null".
  pile.transaction().commit();

  const std::string rows = app.preferences().GetString("stats.datapile.1");
  // The time differs with each run, so its ten digits are replaced before the comparison.
  CHECK(std::regex_replace(rows, std::regex(R"("ts":\d{10})"), "TS") ==
        R"([{TS,"sch":"mobile","tbl":"os","op":"ensure","col":[{"n":"name","v":"A \"B\""},)"
        R"({"n":"a","v":null}]},{TS,"sch":"mobile","tbl":"os_version","op":"lookup","col":)"
        R"([{"n":"os","ref":0},{"n":"part","v":0.5},{"n":"beta","v":false}]},)"
        R"({TS,"sch":"mobile","tbl":"login","op":"insert","col":[]}])");
  CHECK(app.preferences().GetString("stats.datapile.2") == "null");
}

TEST_CASE("the data pile is sent in order, and only what has arrived leaves the device") {
  Web web;
  web.Stored().SetString("stats.datapile.1", "[1]");
  web.Stored().SetString("stats.datapile.2", "[2]");
  // This address has no slash at its end, while web.url below has one. Both must lead to
  // /event/track.
  Datapile pile(web.Url());
  CHECK(pile.nextId() == 3);

  web.Await([&](const Action& then) { pile.send(then); });
  CHECK(web.TakeForms() == std::vector<std::string>{R"(/event/track data=["[1]","[2]"])"});
  CHECK(web.app.logger->TakeErrors().size() == 1);  // the server has no such page yet
  // A new pile reads the same preferences and still finds both entries, so the failed attempt has
  // removed nothing.
  CHECK(Datapile(web.url).nextId() == 3);

  web.Put("/event/track", "ok");
  web.Await([&](const Action& then) {
    pile.send(then);
    pile.add("[3]");  // it comes too late for this time
    pile.send();      // and this does nothing
  });
  CHECK(web.TakeForms() == std::vector<std::string>{R"(/event/track data=["[1]","[2]"])"});
  // The entries 1 and 2 have arrived and are gone. "[3]" was added meanwhile, so it must survive,
  // and it moves up to key 1, which makes 2 the next id.
  CHECK(web.Stored().GetString("stats.datapile.1") == "[3]");
  CHECK(pile.nextId() == 2);

  // The first round sends the entry that was left. The second shows that it was removed, as an
  // empty list goes out.
  for (const std::string left : {R"(["[3]"])", "[]"}) {
    web.Await([&](const Action& then) { Datapile(web.url).send(then); });
    CHECK(web.TakeForms() == std::vector<std::string>{"/event/track data=" + left});
  }
  CHECK_FALSE(web.Stored().HasKey("stats.datapile.1"));
}

TEST_CASE("the first start on a device is registered once, before the login") {
  Web web;
  const KrwCommon::Stats stats("pond", web.url, "17");
  web.Await([&](const Action& then) { stats.OnInit(then); });
  // The time of registration is written during OnInit, so it can be read only now. The login must
  // carry the same value.
  const std::string since = std::to_string(web.Stored().GetInt("registrationTs"));
  const std::string login = "/stats/login app=pond&registrationTs=" + since + "&playerId=17";
  CHECK(web.TakeForms() == std::vector<std::string>{"/stats/registration app=pond", login});

  // The stored registration now keeps a second one from being sent, and only the login is
  // repeated.
  web.Await([&](const Action& then) { stats.OnInit(then); });
  CHECK(web.TakeForms() == std::vector<std::string>{login});

  // The Stats object is gone before the answer comes, and so is the Feedback below. A request
  // under way must not depend on the object that started it.
  web.Await([&](const Action& then) { Stats("garden", web.url).TrackStatsQueue("[7]", then); });
  web.Await([&](const Action& then) {
    Feedback{"garden", web.url}.SendFeedbackWithMail("me@home", "More frogs & ponds", then);
  });
  const std::vector<std::string> forms = web.TakeForms();
  REQUIRE(forms.size() == 2);
  CHECK(forms[0].starts_with("/stats/trackMultipleStats " + web.basicForm));
  CHECK(forms[0].ends_with("&graphic_model=&stats=[7]"));
  CHECK(forms[1].starts_with("/feedback/sendFeedbackWithMail " + web.basicForm));
  CHECK(forms[1].ends_with("&mail=me@home&mail_content=More frogs & ponds"));
}

TEST_CASE("the game can ask whether its web server answers") {
  Web web;
  // An address with "https" anywhere in it stays as it is.
  web.app.Add("assets/ServerURL", R"({ "ServerURL": { "productionServer": "/", "devServer": ")" +
                                      web.url + R"(https/{0}/" } })");
  // The missing page has to be tried first, since the host can't forget a page once it has it.
  for (const bool isThere : {false, true}) {
    if (isThere) web.Put("/https/dev/", "Hello");
    // It stays empty until the callback comes, so no answer at all differs from the answer "no"
    // and fails the check for both cases.
    std::optional<bool> answers;
    web.host->Ping({*web.host, [&answers](bool does) { answers = does; }});
    for (int frame = 0; frame < 4000 && !answers; ++frame) web.Step();
    CHECK(answers == isThere);
  }
}

TEST_CASE("models are fetched where the game's web server has them") {
  Web web;
  OneStepModelDownloader::languageToDownload() = rules::LanguageId::German;
  const std::string texts = "/game/getTranslations/platform/android/language/German/gamename/pond";
  const std::string settings = "/game/getSettings/platform/android/gamename/pond/playerId/0";
  TwoStepsModelDownloader twoSteps("pond", web.url, TwoStepsModelDownloader::Mode::SETTINGS);
  twoSteps.copyFolder.clear();
  CHECK(twoSteps.GetAskServerForModelURL() == web.url + "game/getSettingsURL");

  using Mode = OneStepModelDownloader::Mode;
  const ModelDownloader model("pond", web.url);
  const OneStepModelDownloader oneStepSettings("pond", web.url, Mode::SETTINGS);
  const OneStepModelDownloader oneStepTexts("pond", web.url, Mode::TRANSLATIONS);
  // The result is the first value of the JSON, "nothing" if the callback got an empty object, or
  // "no call" if it was never called. An empty answer tells the downloaders apart: the plain one
  // still calls back, the one for texts doesn't.
  const struct {
    const AbstractModelDownloader& downloader;
    std::string path, answer, result;
  } cases[] = {
      {model, "/game/content", R"({"frogs": 3})", "3"},
      {model, "/game/content", "", "nothing"},
      {oneStepSettings, settings, R"({"frogs": 4})", "4"},
      {oneStepTexts, texts, R"({"frogs": "Frösche"})", "Frösche"},
      {oneStepTexts, texts, "", "no call"},
      {oneStepTexts, texts, "{", "no call"},
      {twoSteps, "/there.json", R"({"frogs": 5})", "5"},
      {twoSteps, "/nowhere.json", "", "no call"},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.path);
    CAPTURE(expected.answer);
    // Putting a path again replaces its content, so a path can serve several cases. Only
    // /nowhere.json is left out, to be answered with 404.
    if (expected.path != "/nowhere.json") web.Put(expected.path, expected.answer);
    std::string result = "no call";
    expected.downloader.Download(
        [&](const rules::Json& json) {
          result = json.members.empty() ? "nothing" : json.members[0].text;
        },
        web.Url() + expected.path);

    // Some cases never call back, so the end is recognised by the request's object disappearing
    // from the scene.
    const auto isUnderWay = [] { return FindObject("Request:") != nullptr; };
    CHECK(isUnderWay());
    for (int frame = 0; frame < 4000 && isUnderWay(); ++frame) web.Step();
    CHECK(result == expected.result);
    // One request, straight to the address that was passed in: even the downloader with two steps
    // doesn't ask for an address first.
    CHECK(web.TakeRequests() == std::vector<std::string>{expected.path});
  }
}
