/*
 * Finds out what a dialogue waits for and taps on it as a finger would, through the app's input.
 * Asked looks at the dialogue on the screen and returns an object, which the caller gives to Tap.
 * It also lists the dialogues of the episodes.
 */
#include "solo/StoryReader.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Content.h"
#include "engine/Input.h"
#include "engine/PointerEvents.h"
#include "engine/Screen.h"
#include "engine/Widget.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "story/EpisodeConfig.h"
#include "story/StoryManager.h"
#include "story/dialogue/DialogueState.h"

namespace {

// The middle of the widget if one is found, otherwise the object's own position.
Vec2 PlaceOf(const SceneObject& object) {
  const Widget* widget = object.Find<Widget>();
  return Camera::Main().WorldToScreen(widget ? widget->WorldCenter() : object.WorldPosition());
}

// The place has to lie on the screen, and what is in front there has to belong to the object:
// something that covers it puts it out of reach.
bool IsWithinReach(const SceneObject& object) {
  const Vec2 place = PlaceOf(object), size = App::State<Screen>().size;
  const SceneObject* front = Pointers::ObjectAt(place);
  return Rect{0, 0, size.x, size.y}.Contains(place) && front && front->IsBelow(object);
}

}  // namespace

const SceneObject* StoryReader::Asked() const {
  const auto* screen = dynamic_cast<const DialogueState*>(TheScreens().currentState());
  // The cast also gives null when there is no current state.
  if (!screen || !Manager::Get<StoryManager>()->isStoryPlaying) return nullptr;

  SceneObject& stage = *screen->instantiatedTemplate;
  SceneObject& answers = *stage.At("Choices/List");
  if (answers.IsActive() && answers.ChildCount() > 0) {
    // With two answers, a choice of 2 takes the one at index 1.
    return &answers.Child(std::min(choice, answers.ChildCount() - 1));
  }
  // The order matters from here on: the accept button goes before the stage, and the arrow counts
  // only while the main part is hidden.
  const SceneObject& accept = *stage.At("Decoration/Tray/Accept");
  if (IsWithinReach(accept)) return &accept;
  const SceneObject& main = *stage.At("Main");
  if (stage.At("Next")->IsActive()) return &main;
  const SceneObject& arrow = *stage.At("Arrow");  // points at a thing in the garden
  return !main.IsActive() && IsWithinReach(arrow) ? &arrow : nullptr;
}

void StoryReader::Tap(const SceneObject& object) const {
  // Press and release go in together at the same place, which makes a tap and no drag.
  Input& input = App::State<Input>();
  input.Push({.kind = InputEvent::Kind::Press, .position = PlaceOf(object)});
  input.Push({.kind = InputEvent::Kind::Release, .position = PlaceOf(object)});
}

std::vector<std::string> StoryReader::AllStories() {
  std::vector<std::string> stories;
  for (const std::string& file : App::Current().files.List("assets/episodes", ".json")) {
    // Takes off "assets/" (7 characters) and ".json" (5): "assets/episodes/one.json" becomes
    // "episodes/one".
    const std::string name = file.substr(7, file.size() - 12);
    const EpisodeConfig& episode = App::State<Content>().Get<EpisodeConfig>(name);
    for (const Ref<TaskConfig>& task : episode.tasks) stories.push_back(task->dialogueName);
    // The closing dialogue follows those of the episode's tasks, and is left out if it has no
    // name.
    if (!episode.afterEpisodeEndDialog.empty()) stories.push_back(episode.afterEpisodeEndDialog);
  }
  return stories;
}
