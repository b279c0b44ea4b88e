/*
 * Checks how the managers take in a model and what they then offer: level names, frame rate,
 * translated texts, server settings and log output. The tests follow one path: a folder of content
 * is prepared or the packaged one is taken, a TestApp is opened on it, and MakeManagers builds a
 * tree of managers from JSON. The folders have to be filled before the managers are made, since
 * these read them while starting. After that the managers are reached through Manager::Get or
 * static helpers.
 */
#include "TestApp.h"
#include "game/Garden.h"
#include "game/TestModel.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "model/StreakModule.h"
#include "model/TranslationsManager.h"
#include "net/ConnectionInfoManager.h"
#include "net/ProductionSettings.h"
#include "rules/ModelDocuments.h"

namespace {

const Folder packagedContent{PROJECT_FOLDER "/content"};

// The children are pasted into the JSON array as they stand, so several have to be joined by
// commas. Their order there is their order in the tree, which the test with ModelListener depends
// on.
void MakeManagers(TestApp& app, const std::string& children) {
  app.Add("templates/Managers",
      R"({ "name": "Managers", "ManagersContainer": {}, "children": [)" + children + "] }");
  app.Make<ManagersContainer>("Managers");
}

constexpr const char* modelManager = R"({ "name": "Model", "ModelManager": {} })";

// Stands behind the ModelManager in the tree, and notes whether the model came too early.
class ModelListener : public Manager {
  COMPONENT(ModelListener, Manager)

 public:
  void Init() override {
    // The callback is hung up no earlier than here. Had the ModelManager announced the model from
    // its own Init, before its later siblings were ready, nobody would have listened and told
    // would stay false.
    ModelManager::GetModule<StreakModule>()->OnModelModuleDownloaded = Do([this] { told = true; });
  }
  bool told = false;
};
DESCRIBE(ModelListener)

}  // namespace

TEST_CASE("managers are told of the model when all are ready") {
  const TestModel model(R"({ "level.order.number.1": "pond", "targetFPS": 30 })");
  TestApp app({model.path});
  MakeManagers(app, std::string(modelManager) + R"(, { "name": "Later", "ModelListener": {} })");

  CHECK(Manager::Get<ModelManager>()->modelDownloaded());
  CHECK(Manager::Get<ModelListener>()->told);
  CHECK(ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(1) == "pond");
  CHECK(app.targetFrameRate == 30);
}

TEST_CASE("a model with a bad document is refused, and the log names it") {
  const TestModel model("", "talon");
  TestApp app({model.path, packagedContent});
  MakeManagers(app, modelManager);

  const std::vector<std::string> errors = app.logger->TakeErrors();
  REQUIRE(errors.size() == 1);
  CHECK(errors[0].find(R"(document "talon")") != std::string::npos);
  CHECK_FALSE(Manager::Get<ModelManager>()->modelDownloaded());
  // After a refusal the module can still be asked and answers with an empty name, so callers have
  // to reckon with that.
  CHECK(ModelManager::GetModule<LevelsModule>()->GetLevelNameAt(1).empty());
}

TEST_CASE("texts are found by key") {
  const TestModel model("{}");
  std::filesystem::create_directory(model.path / "texts");
  // The temporary stream is closed at the end of its statement, so the text is on disk before the
  // app reads it. The French file breaks off in the middle, and the Italian one is sound JSON but
  // a list instead of an object.
  std::ofstream(model.path / "texts/en.json")
      << R"({ "continue": "Continue", "lost": "{1} of {0}", "broken": "{2} coins {" })";
  std::ofstream(model.path / "texts/de.json") << R"({ "continue": "Weiter" })";
  std::ofstream(model.path / "texts/fr.json") << R"({ "continue": )";
  std::ofstream(model.path / "texts/it.json") << R"(["continue"])";
  TestApp app({model.path});
  MakeManagers(app, R"({ "name": "Texts", "TranslationsManager": {} })");
  TranslationsManager* texts = Manager::Get<TranslationsManager>();
  texts->UpdateCurrentLanguage(rules::LanguageId::English);
  CHECK(Translate("continue") == "Continue");
  CHECK(Translate("nowhere", "go on") == "go on");
  CHECK(texts->GetAndFillTheText("lost", {"5", "2"}) == "2 of 5");
  // With one value given, {2} has nothing to stand for and the last brace is never closed; both
  // are left in the text as they are.
  CHECK(texts->GetAndFillTheText("broken", {"5"}) == "{2} coins {");
  CHECK(texts->GetAndFillTheText("nowhere", {"5"}).empty());

  texts->UpdateCurrentLanguage(rules::LanguageId::German);
  CHECK(Translate("continue") == "Weiter");
  texts->UpdateCurrentLanguage(rules::LanguageId::Thai);  // nobody has translated it yet
  CHECK(Translate("continue") == "Continue");
  // A language without a file falls back to English, but one with a damaged file doesn't: here the
  // caller's own words are used.
  for (const auto damaged : {rules::LanguageId::French, rules::LanguageId::Italian}) {
    texts->UpdateCurrentLanguage(damaged);
    CHECK(Translate("continue", "Go on") == "Go on");
  }
}

TEST_CASE("a build knows its servers before anybody asks") {
  const struct {
    const char* flavour;
    bool showLog, localAssetBundles, botEnabled, useProductionServer, isProA;
  } cases[] = {
      {"Custom", true, true, true, true, false},
      {"ProductionA", false, false, false, true, true},
      {"ProductionB", false, false, false, true, false},
      {"Bot", true, true, true, false, false},
      {"Development", true, true, false, false, false},
  };
  for (const auto& expected : cases) {
    CAPTURE(expected.flavour);
    TestApp app({packagedContent});
    MakeManagers(app, std::string(R"({ "name": "Servers", "ConnectionInfoManager":
        { "gameInitType": ")") +
                          expected.flavour + "\" } }");

    const ProductionSettings& settings = ProductionSettings::Get();
    int lines = 0;
    const auto listener = app.logger->Listen([&lines](const LogEntry&) { ++lines; });
    Log("only developers want to know this");
    // The flag counts as 1 or 0, so one line is expected where the log is shown and none
    // elsewhere. The listener was added after the managers were made, so their own lines aren't
    // counted.
    CHECK(lines == expected.showLog);
    CHECK(settings.localAssetBundles == expected.localAssetBundles);
    CHECK(settings.botEnabled == expected.botEnabled);
    CHECK(settings.useProductionServer == expected.useProductionServer);
    CHECK(settings.isProA == expected.isProA);
    CHECK_FALSE(settings.validatModel);
    CHECK(Manager::Get<ConnectionInfoManager>()->homeURL().starts_with("https://"));
  }
}

TEST_CASE("players' terminals show errors alone") {
  const PlayersBuild players;
  TestApp app({packagedContent});
  MakeManagers(app, R"({ "name": "Servers", "ConnectionInfoManager": {} })");
  std::vector<std::string> lines;
  const auto listener =
      app.logger->Listen([&lines](const LogEntry& entry) { lines.push_back(entry.message); });
  Log("a bundle is ready");
  LogWarning("a host doesn't answer");
  LogError("a level is damaged");
  CHECK(lines == std::vector<std::string>{"a level is damaged"});
  CHECK(app.logger->TakeErrors() == lines);
}

TEST_CASE("web addresses are always encrypted") {
  CHECK(ConnectionInfoManager::HttpToHttps("http://a.example/x") == "https://a.example/x");
  // Here http stands in the path as well, and neither that nor the https in front may be changed.
  CHECK(ConnectionInfoManager::HttpToHttps("https://a.example/http") == "https://a.example/http");
}
