#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

class Animator;
class Button;
class CanvasGroup;
class Widget;

// A tree of objects as JSON texts, one within the other, for programs that don't share our
// templates. It holds names, places on a canvas and animators; buttons and groups that others have
// written into it are made as well.
struct SceneObjectSerialized {
  RECORD(SceneObjectSerialized)

  SceneObjectSerialized() = default;
  explicit SceneObjectSerialized(const SceneObject& object);
  void SerializeComponent(const Component& component);

  std::string name;
  std::vector<std::string> components;  // each a ComponentSerialized
  std::vector<std::string> children;    // each a SceneObjectSerialized
};

struct ComponentSerialized {
  std::string kind;  // "Widget"; it is written as "type"
  std::string json;  // one of the records below
};
void Read(Reader&, ComponentSerialized&);
void Write(Writer&, const ComponentSerialized&);

// Builds such a tree on its own object when it is created.
class ObjectDeserializator : public Component {
  COMPONENT(ObjectDeserializator, Component)

 public:
  static void DeserializeObject(const SceneObjectSerialized& snapshot, SceneObject& object);
  static void DeserializeComponent(const std::string& json, SceneObject& object);

 private:
  void OnCreate() override;

  std::string json;
};

// ---- What is kept of a component

struct RectLayoutSerialized {
  RECORD(RectLayoutSerialized)
  RectLayoutSerialized() = default;
  explicit RectLayoutSerialized(const Widget& widget);
  void Deserialize(Widget& widget) const;

  Vec3 position{0};  // in the world
  Vec2 sizeDelta{0};
  Vec3 anchoredPosition3D{0};
  Vec2 anchoredPosition{0}, anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f};
  Vec4 rotation{0, 0, 0, 1};  // a quaternion, in the world; w is the last
  Vec3 localScale{1};
};

struct AnimatorSerialized {
  RECORD(AnimatorSerialized)
  AnimatorSerialized() = default;
  explicit AnimatorSerialized(const Animator& animator);
  void Deserialize(Animator& animator) const;

  std::string runtimeAnimatorControllerName;
};

struct ButtonSerialized {
  RECORD(ButtonSerialized)
  ButtonSerialized() = default;
  explicit ButtonSerialized(const Button& button);
  void Deserialize(Button& button) const;

  bool interactable = true;
};

struct UiGroupSerialized {
  RECORD(UiGroupSerialized)
  UiGroupSerialized() = default;
  explicit UiGroupSerialized(const CanvasGroup& group);
  void Deserialize(CanvasGroup& group) const;

  float alpha = 1;
  bool interactable = true, blocksRaycast = true;
};
