/*
 * Goes through the templates in order, compares names in lower case and copies the first that
 * fits, so of two that differ only in case the earlier wins.
 */
#include "story/dialogue/CopyByName.h"

#include "engine/Content.h"
#include "library/StringExtensions.h"

SceneObject* CopyByName(const std::vector<Ref<Template>>& templates, const std::string& name) {
  const std::string wanted = StringExtensions::ToLower(name);
  for (const Ref<Template>& one : templates) {
    if (StringExtensions::ToLower(one->tree->name) != wanted) continue;
    SceneObject& copy = one->Instantiate();
    copy.name = name;
    return &copy;
  }
  return nullptr;
}
