#include "TestApp.h"
#include "engine/Fonts.h"
#include "engine/Text.h"
#include "game/TestModel.h"
#include "library/StringExtensions.h"
#include "model/TranslateText.h"
#include "model/TranslationsManager.h"

TEST_CASE("a label follows the language, also one that was hidden meanwhile") {
  const TestModel content("{}");
  std::filesystem::create_directory(content.path / "texts");
  std::ofstream(content.path / "texts/en.json") << R"({ "bye": "good bye. see you" })";
  std::ofstream(content.path / "texts/de.json") << R"({ "bye": "bis bald" })";
  TestApp app({content.path});
  app.Add("assets/events/LanguageUpdated", R"({ "GameEvent": {} })");
  app.Add("templates/Managers", R"({ "name": "Managers", "ManagersContainer": {}, "children": [
    { "name": "Texts", "TranslationsManager":
      { "languageUpdatedEvent": "events/LanguageUpdated" } } ] })");
  app.Make<ManagersContainer>("Managers");
  TranslationsManager& texts = *Manager::Get<TranslationsManager>();
  texts.UpdateCurrentLanguage(rules::LanguageId::English);

  app.Add("templates/Label", R"({ "name": "Label", "Text": {}, "TranslateText": {
    "translationKey": "bye", "defaultText": "?", "transformation": "FIRST_LETTER_UPPER" } })");
  Text& shown = app.Make<Text>("Label");
  Text& hidden = app.Make<Text>("Label");
  CHECK(shown.GetText() == "Good bye. See you");

  hidden.Owner().SetActive(false);
  texts.UpdateCurrentLanguage(rules::LanguageId::German);
  hidden.Owner().SetActive(true);
  CHECK(shown.GetText() == "Bis bald");
  CHECK(hidden.GetText() == "Bis bald");
  CHECK(App::State<Fonts>().Language() == "de");

  shown.Owner().Get<TranslateText>().Show("nowhere", "fallback");
  CHECK(shown.GetText() == "Fallback");
}

TEST_CASE("letters of all languages become large and small") {
  CHECK(StringExtensions::ToUpper("żółw straße i") == "ŻÓŁW STRASSE I");
  CHECK(StringExtensions::ToLower("ŻÓŁW I") == "żółw i");

  const std::pair<const char*, const char*> titles[] = {
      {"the gardener's NASA friends", "The Gardener's NASA Friends"},
      {"élan vital, wELL", "Élan Vital, Well"},
      {"", ""},
  };
  for (const auto& [text, title] : titles) CHECK(StringExtensions::ToTitleCase(text) == title);

  const std::pair<const char*, const char*> sentences[] = {
      {"WELCOME BACK. HAVE FUN", "Welcome back. Have fun"},
      {"who? ME! 3.5 ÉLAN", "Who? Me! 3.5 élan"},
      {"ok. ", "Ok. "},
      {"éCLAIR", "Éclair"},
      {"", ""},
  };
  for (const auto& [text, sentence] : sentences) {
    CHECK(StringExtensions::ToFirstLetterUpper(text) == sentence);
  }
}
