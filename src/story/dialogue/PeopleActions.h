/*
 * Declares the nodes through which a story directs its people, each holding its settings as fields
 * with defaults. Speaking takes a completion through Preform, while the others only override Play.
 * Some also report the person they need or the text they contain, without being played.
 */
#pragma once

#include "engine/Math.h"
#include "story/dialogue/Action.h"

// Nodes about people: they come and go, speak, think and hold things.
namespace DialogueEngine {

class SpeakAction : public ClickedAction {
  COMPONENT(SpeakAction, ClickedAction)

 public:
  void Preform(Completion completion) override;
  std::string GetCharacterNeeded() const override { return who; }
  // Gives the line as written in the node, before Spoken is applied to it for the bubble.
  std::vector<std::string> ExportData() const override { return {say}; }

 private:
  std::string who = "Alice", say = "Hello there!", pose = "happy";
  float barsHeight = 0;
  Side side = Side::Left1;
};

class MoveAction : public QuickAction {
  COMPONENT(MoveAction, QuickAction)

 public:
  // Names the person even when move is Hide, though Play then uses only the side.
  std::string GetCharacterNeeded() const override { return who; }

 private:
  void Play() override;

  Movement move = Movement::Show;
  std::string pose;
  Side side = Side::Left1;
  std::string who = "Alice";
  float barsHeight = 0;
};

class PoseAction : public QuickAction {
  COMPONENT(PoseAction, QuickAction)

  void Play() override;

  // No side is needed, as the person is looked up by name.
  std::string pose, who = "Alice";
};

// Somebody holds something.
class CharacterObject : public QuickAction {
  COMPONENT(CharacterObject, QuickAction)

  void Play() override;

  // Showing and hiding go through the same stage call, with the same who and name.
  Movement action = Movement::Show;
  std::string who, name;
  Vec2 position{0};
};

// What somebody thinks of.
class CloudeNode : public QuickAction {
  COMPONENT(CloudeNode, QuickAction)

  void Play() override;

  Movement movement = Movement::Show;
  std::string cloudName = "ThinkingCloud", spriteName;
  Side side = Side::Left1;
  Vec3 scale{1};
  bool useCustomPosition = false;
  Vec2 position{0};
  bool isFlipped = true;
};

// Changes only the bubble; the people on the stage and their sides stay as they are.
class ControllSpeachBubble : public QuickAction {
  COMPONENT(ControllSpeachBubble, QuickAction)

  void Play() override;

  Movement move = Movement::Show;
};

}  // namespace DialogueEngine
