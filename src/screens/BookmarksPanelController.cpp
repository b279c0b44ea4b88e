/*
 * Builds a bar of tabs from a configuration and switches between them. Rebuild clears the old
 * objects and, for two tabs or more, spawns both looks of each; a button on the inactive one calls
 * Choose, which shows the active look and runs the tab's actions. A tab is known by its index,
 * which is the same in the configuration and in both lists of looks.
 */
#include "screens/BookmarksPanelController.h"

#include "engine/Button.h"
#include "engine/Text.h"
#include "model/TranslateText.h"

DESCRIBE_RECORD(BookmarksPanelController::BookmarkConfig, translationKey, defaultText, onChoose)
DESCRIBE(BookmarksPanelController, inactiveBookmarksParent, activeBookmarksParent,
    inactiveBookmarkTemplate, activeBookmarkTemplate, separatorTemplate, bookmarkConfig, Choose)

static void ShowChildren(const SceneObject& look, bool on) {
  for (const auto& child : look.Children()) child->SetActive(on);
}

static void Label(const SceneObject& look, const BookmarksPanelController::BookmarkConfig& tab) {
  if (const Ref text = look.FindBelow<TranslateText>()) {
    text->Show(tab.translationKey, tab.defaultText);
  } else if (const Ref plain = look.FindBelow<Text>()) {
    plain->SetText(tab.defaultText);
  }
}

void BookmarksPanelController::Rebuild(std::vector<BookmarkConfig> config) {
  Clear();
  // OnCreate passes this same field, which works because config is a copy, taken by value.
  bookmarkConfig = std::move(config);
  if (bookmarkConfig.size() < 2) return;
  for (size_t i = 0; i < bookmarkConfig.size(); ++i) SpawnBookmark(static_cast<int>(i));
}

void BookmarksPanelController::Clear() {
  for (auto* tabs : {&inactiveBookmarksInstances, &activeBookmarksInstances, &separators}) {
    for (const Ref<SceneObject>& tab : *tabs) {
      if (tab) tab->Destroy();
    }
    tabs->clear();
  }
}

void BookmarksPanelController::SpawnBookmark(int tab) {
  SceneObject& inactive = inactiveBookmarkTemplate->Instantiate(&*inactiveBookmarksParent);
  inactiveBookmarksInstances.push_back(inactive);
  inactive.FindBelow<Button>()->AddListener(Do([this, tab] { Choose(tab); }));
  Label(inactive, bookmarkConfig[tab]);

  const bool isLast = tab + 1 == static_cast<int>(bookmarkConfig.size());
  if (!isLast && separatorTemplate) {
    separators.push_back(separatorTemplate->Instantiate(&*inactiveBookmarksParent));
  }

  SceneObject& active = activeBookmarkTemplate->Instantiate(&*activeBookmarksParent);
  activeBookmarksInstances.push_back(active);
  Label(active, bookmarkConfig[tab]);
  // A new tab starts with its active look hidden, so none appears chosen until Choose is called.
  ShowChildren(active, false);
}

void BookmarksPanelController::Choose(int tab) {
  for (const Ref<SceneObject>& look : activeBookmarksInstances) ShowChildren(*look, false);
  // For a tab outside the bar, at throws before any action has run.
  ShowChildren(*activeBookmarksInstances.at(tab), true);
  // An action may call Rebuild and replace bookmarkConfig, so the loop runs over a copy.
  const std::vector<Binding> actions = bookmarkConfig[tab].onChoose;
  for (const Binding& action : actions) action();
}
