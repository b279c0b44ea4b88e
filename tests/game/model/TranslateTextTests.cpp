/*
 * Checks that labels follow the chosen language, that a whole garden screen switches at once, that
 * developers can step through the languages, and that letter case works beyond ASCII. The label
 * test writes its own small text files, while the screen test runs the full game. A label's words
 * pass through three stages: the translation or its default is looked up, visitors may change it,
 * and the letter case is set last.
 */
#include "TestApp.h"
#include "engine/Fonts.h"
#include "engine/Input.h"
#include "engine/Text.h"
#include "game/Garden.h"
#include "game/TestModel.h"
#include "library/StringExtensions.h"
#include "model/TranslateText.h"
#include "model/TranslationsManager.h"
#include "screens/GenericPopupState.h"

TEST_CASE("a label follows the language, also one that was hidden meanwhile") {
  const TestModel content("{}");
  std::filesystem::create_directory(content.path / "texts");
  std::ofstream(content.path / "texts/en.json") << R"({ "bye": "good bye. see you" })";
  // "later" is there but empty, which must count as missing, just like a key that isn't in the
  // file.
  std::ofstream(content.path / "texts/de.json") << R"({ "bye": "bis bald", "later": "" })";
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

  // While it is inactive the label misses the change of language, so it has to catch up when it
  // becomes active again.
  hidden.Owner().SetActive(false);
  texts.UpdateCurrentLanguage(rules::LanguageId::German);
  hidden.Owner().SetActive(true);
  CHECK(shown.GetText() == "Bis bald");
  CHECK(hidden.GetText() == "Bis bald");
  CHECK(App::State<Fonts>().Language() == "de");

  TranslateText& label = shown.Owner().Get<TranslateText>();
  // The default text goes through the transformation as well, so "fallback" is shown as
  // "Fallback".
  for (const char* key : {"nowhere", "later"}) {
    label.Show(key, "fallback");
    CHECK(shown.GetText() == "Fallback");
  }

  // The visitor is kept in a variable because RemoveVisitor needs the same one again. It works
  // before the letter case is set: "fallback" becomes "fallback! NOW", and then "Fallback! Now".
  const TranslateText::OnVisitText addSign = label.Do([](std::string& text) { text += "! NOW"; });
  label.AddVisitor(addSign);
  app.Play(0.1);
  CHECK(shown.GetText() == "Fallback! Now");
  label.RemoveVisitor(addSign);
  app.Play(0.1);
  CHECK(shown.GetText() == "Fallback");
}

TEST_CASE("what is on the screen speaks the new language at once") {
  Garden garden;
  TranslationsManager& texts = *Manager::Get<TranslationsManager>();
  GenericPopupStateParameter::Builder("low.credits.title", "low.credits.info")
      .SetAcceptButton("ok")
      .Push();
  garden.app.Play(1);

  const auto shownIn = [&](rules::LanguageId language) {
    texts.SetLanguage(language);
    garden.app.Play(0.1);  // the server answers
    std::vector<std::string> all;
    for (const Ref<Text>& text : FindAllInWorld<Text>()) {
      const std::string& words = text->GetText();
      // Texts made only of digits, signs and "x", such as "1,200" or "x3", look alike in both
      // languages and would fail the comparison below. Empty texts are left out here, too.
      if (words.find_first_not_of("0123456789,.%x ") != words.npos) all.push_back(words);
    }
    return all;
  };
  const std::vector<std::string> english = shownIn(rules::LanguageId::English);
  const std::vector<std::string> polish = shownIn(rules::LanguageId::Polish);
  // The texts are compared by their place in the lists, which makes sense only if both languages
  // show equally many.
  REQUIRE(english.size() == polish.size());
  for (size_t i = 0; i < english.size(); ++i) {
    CAPTURE(english[i]);
    // "OK" is the one text that may be the same in both languages. Any other match means that a
    // text wasn't translated or its label didn't follow.
    CHECK((english[i] == "OK" || english[i] != polish[i]));
  }
}

TEST_CASE("developers step through the languages that the game can show") {
  TestApp app;
  app.Add("templates/Managers", R"({ "name": "Managers", "ManagersContainer": {}, "children": [
    { "name": "Texts", "TranslationsManager": {}, "TranslationsSwapperController": {} } ] })");
  app.Make<ManagersContainer>("Managers");
  TranslationsManager& texts = *Manager::Get<TranslationsManager>();

  using enum rules::LanguageId;
  // Each pair is tried both ways: the next language after the left one is the right one, and the
  // previous one leads back. Unknown, too, can be left and reached again.
  constexpr std::pair<rules::LanguageId, rules::LanguageId> neighbours[] = {
      {Unknown, Afrikaans}, {Bulgarian, Catalan}, {Afrikaans, Basque}, {Greek, Hungarian}};
  for (const auto& [left, right] : neighbours) {
    texts.currentLanguage = left;
    texts.DownloadNextLanguage();
    CHECK(texts.currentLanguage == right);
    texts.DownloadPreviousLanguage();
    CHECK(texts.currentLanguage == left);
  }

  // A quick swipe of a third finger switches once.
  texts.currentLanguage = English;
  Input& input = App::State<Input>();
  for (const int finger : {1, 2, 3}) {
    input.Push({.kind = InputEvent::Kind::Press, .pointer = finger, .position = {100, 100}});
  }
  app.Play(0.1);
  // The finger moves from 100 to 200 within three frames. If each move switched, the language
  // would end up beyond Estonian, the one after English.
  for (const float height : {110.0f, 150.0f, 200.0f}) {
    input.Push({.kind = InputEvent::Kind::Move, .pointer = 3, .position = {100, height}});
    app.Step(1 / 60.0);
  }
  CHECK(texts.currentLanguage == Estonian);
}

TEST_CASE("letters of all languages become large and small") {
  // "ß" becomes "SS", so the result can have more letters than the text that was given.
  CHECK(StringExtensions::ToUpper("żółw straße i") == "ŻÓŁW STRASSE I");
  CHECK(StringExtensions::ToLower("ŻÓŁW I") == "żółw i");

  // A word in capitals such as "NASA" stays as it is, while the mixed "wELL" becomes "Well". The
  // "s" after an apostrophe doesn't begin a word.
  const std::pair<const char*, const char*> titles[] = {
      {"the gardener's NASA friends", "The Gardener's NASA Friends"},
      {"élan vital, wELL", "Élan Vital, Well"},
      {"", ""},
  };
  for (const auto& [text, title] : titles) CHECK(StringExtensions::ToTitleCase(text) == title);

  // Here capitals aren't kept: all is made small but the first letter of each sentence. The dot in
  // "3.5" ends no sentence, so "ÉLAN" after it becomes "élan".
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
