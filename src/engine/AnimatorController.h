#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/AnimatedProperty.h"
#include "engine/Animator.h"
#include "engine/Curve.h"

// "Body/Label.alpha": [[0, 0], [0.2, 1]]
struct AnimatorTrack {
  std::string name;
  std::string path;  // from the animator's object; "" is itself
  AnimatedProperty property = AnimatedProperty::position;
  std::vector<Curve> parts;            // x, y, z or r, g, b, a
  std::vector<Ref<Picture>> pictures;  // the curve's value is one's number
};

// [0.3, "Sound.Play(card_flip)"]: an operation of a component beside the animator. Without a type
// it is the only one of that name there.
struct AnimatorEvent {
  float time = 0;
  std::string type, operation, constant;

  std::string Text() const;
};
void Read(Reader&, AnimatorEvent&);
void Write(Writer&, const AnimatorEvent&);

// One thing that must hold for a change: "Show", "!pressed", "Stars = 3", "Stars > 1" or "end",
// which is the end of the clip.
struct AnimatorCondition {
  enum class Test { IsSet, IsNotSet, Equals, IsAbove, IsBelow, HasEnded };

  static std::vector<AnimatorCondition> Parse(const std::string& text);  // several, after commas

  std::string name;
  Test test = Test::IsSet;
  int number = 0;
};

struct AnimatorState {
  RECORD(AnimatorState)

  std::string name;
  std::vector<AnimatorTrack> tracks;
  std::vector<AnimatorEvent> events;  // in the order of their times
  bool loop = false;
  float seconds = 0;  // the clip's length; if not given, the time of its last key or event
  float speed = 1;

  // The ways here and on. A state is entered from everywhere by `on`, which is its own name if not
  // given; `from` names the only states from which that works.
  std::string on;
  std::vector<std::string> from;
  std::string next;                       // at the end of the clip
  std::map<std::string, std::string> go;  // from here to others: { "Closing": "!open, end" }

  std::vector<std::unique_ptr<StateBehaviour>> behaviours;

  // The same, ready for use.
  struct Change {
    const AnimatorState* to = nullptr;
    std::vector<AnimatorCondition> conditions;
  };
  std::vector<AnimatorCondition> entry;
  std::vector<Change> changes;
};

// The states of one layer, in the order of the file; the first one is there from the start.
struct AnimatorStates {
  std::vector<std::shared_ptr<AnimatorState>> list;

  AnimatorState* Find(std::string_view name) const;
};
void Read(Reader&, AnimatorStates&);
void Write(Writer&, const AnimatorStates&);

// What an animator can play, and what leads from one clip to the next.
class AnimatorController : public Asset {
  COMPONENT(AnimatorController, Asset)

 public:
  void OnLoad() override;

  std::vector<const AnimatorStates*> Layers() const;
  bool Asks(std::string_view parameter) const;  // some change hangs on that trigger or flag
  bool Calls(std::string_view operation) const;
  bool HasState(std::string_view name) const;

 private:
  AnimatorStates states;               // layer 0
  std::vector<AnimatorStates> layers;  // the further ones, which play above it
};
