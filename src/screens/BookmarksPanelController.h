#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"

// A bar of tabs, each with two looks: all inactive ones lie in a row with their buttons, and the
// chosen one's active look is shown over them. One tab alone needs no bar. Layouts list them:
//   "bookmarkConfig": [
//     { "translationKey": "coins", "onChoose": "../Pages:Animator.Trigger(Coins)" }, … ]
class BookmarksPanelController : public Component {
  COMPONENT(BookmarksPanelController, Component)

 public:
  struct BookmarkConfig {
    RECORD(BookmarkConfig)

    std::string translationKey, defaultText;
    std::vector<Binding> onChoose;
  };

  void Rebuild(std::vector<BookmarkConfig> config);
  void Choose(int tab);

 private:
  void OnCreate() override { Rebuild(bookmarkConfig); }
  void Clear();
  void SpawnBookmark(int tab);

  Ref<SceneObject> inactiveBookmarksParent, activeBookmarksParent;
  Ref<Template> inactiveBookmarkTemplate, activeBookmarkTemplate;
  Ref<Template> separatorTemplate;  // between two tabs; none is needed

  std::vector<BookmarkConfig> bookmarkConfig;
  std::vector<Ref<SceneObject>> inactiveBookmarksInstances, activeBookmarksInstances;
  std::vector<Ref<SceneObject>> separators;
};
