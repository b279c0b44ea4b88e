/*
 * Gives the nodes of a dialogue what they share: the way to the stage, a readable name and the
 * lookup of their text. All of it goes through the traverser that Init stores; only Name can do
 * without.
 */
#include "story/dialogue/Action.h"

#include <fmt/format.h>

#include "model/TranslationsManager.h"
#include "story/StoryManager.h"
#include "story/dialogue/DialogTraverser.h"
#include "story/dialogue/DialogueKeeper.h"
#include "story/dialogue/DialogueStateConnector.h"

DESCRIBE(DialogueEngine::Action)
DESCRIBE(DialogueEngine::QuickAction)
DESCRIBE(DialogueEngine::ClickedAction)

namespace DialogueEngine {

void Action::Init(DialogTraverser& traverser) { dialog = traverser; }

std::string Action::Name() const {
  // "DialogueEngine::SpeakAction" gives "SpeakAction"; without a colon, npos + 1 is 0 and the
  // whole name stays.
  const std::string kind(GetType().name.substr(GetType().name.rfind(':') + 1));
  if (!dialog) return kind;
  for (const ActionNode& node : dialog->dialogGraph->nodes) {
    if (node.action.get() != this) continue;
    return fmt::format("{}, node {} ({})", dialog->dialog->dialogName, node.nodeIndex, kind);
  }
  return kind;
}

DialogueStateConnector& Action::Stage() const { return *dialog->dialog->dialogCanvas; }

std::string Action::Translated(const std::string& fallback) const {
  // The key is made from the current node, as in "play.3", so it fits this action only while its
  // own node is the current one.
  const std::string key =
      fmt::format("{}.{}", dialog->dialog->dialogName, dialog->currentNode->nodeIndex);
  return Translate(key, fallback);
}

std::string Action::Spoken(const std::string& fallback) const {
  return Manager::Get<StoryManager>()->useTranslationsForDialogues ? Translated(fallback)
                                                                   : fallback;
}

}  // namespace DialogueEngine
