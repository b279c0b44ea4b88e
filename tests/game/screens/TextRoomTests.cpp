/*
 * Looks for texts that don't fit their widgets. Each sample scene is loaded in an app of its own,
 * then laid out in three languages and three screen shapes, and what is too long is gathered in
 * one set that is reported at the end. The set keeps a text that fails in several shapes from
 * being listed more than once.
 */
#include <set>

#include "TestApp.h"
#include "engine/Bundle.h"
#include "engine/Canvas.h"
#include "engine/Scenes.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "model/TranslationsManager.h"

namespace {

// The texts that are larger than their widgets, as the player would see them now.
void CollectTooLong(
    const std::string& scene, const std::string& language, std::set<std::string>& all) {
  for (const Ref<Text>& text : FindAllInWorld<Text>()) {
    // A widget of size zero sets no limit. Half a unit is allowed for rounding: in a width of 100
    // a text of 100.5 fits, one of 100.6 doesn't.
    const Vec2 room = text->Get<Widget>().Size(), needed = text->Layout().Size();
    const bool hasRoom =
        room == Vec2(0) || (needed.x <= room.x + 0.5f && needed.y <= room.y + 0.5f);
    if (!hasRoom) all.insert(scene + ", " + language + ": " + text->GetText());
  }
}

}  // namespace

TEST_CASE("every screen has room for its texts, in all languages and on screens of any shape") {
  const Folder content(PROJECT_FOLDER "/content");
  std::set<std::string> tooLong;
  for (const std::string& file : content.List("scenes/samples", ".json")) {
    TestApp app({content, Folder(MADE_CONTENT_FOLDER)});
    Bundle::AddAll(MADE_CONTENT_FOLDER "/Bundles", app.files);
    // Cuts off "scenes/" (7) and ".json" (5): "scenes/samples/a.json" becomes "samples/a".
    const std::string scene = file.substr(7, file.size() - 12);
    App::State<Scenes>().Load(scene);
    TranslationsManager* texts = Manager::Get<TranslationsManager>();
    for (const auto language :
        {rules::LanguageId::English, rules::LanguageId::German, rules::LanguageId::Polish}) {
      if (texts) texts->UpdateCurrentLanguage(language);
      for (const Vec2 size : {Vec2(960, 720), Vec2(1280, 720), Vec2(1600, 720)}) {
        App::State<Screen>().size = size;
        // The layout follows the new size and language in this step, so measuring has to come
        // after it.
        app.Step(1 / 60.0);
        CollectTooLong(scene, std::string(rules::NameOf(language)), tooLong);
      }
      // Without translations the other languages would show the same texts again.
      if (!texts) break;
    }
  }
  for (const std::string& text : tooLong) FAIL_CHECK(text);
}
