#pragma once

#include <string>
#include <vector>

class SceneObject;

// Reads dialogues like a player: with a finger, one tap at a time.
class StoryReader {
 public:
  // What the story waits for him to tap on: an answer, a look, a thing in the garden, or the stage.
  // Null while it goes on by itself, and when there is none.
  const SceneObject* Asked() const;
  void Tap(const SceneObject& object) const;  // heard in the next frame

  int choice = 0;  // the answer that he gives; the last one if there are fewer

  static std::vector<std::string> AllStories();  // in the order in which a player hears them
};
