/*
 * Turns a tree of objects into nested JSON texts and builds it again. The SceneObjectSerialized
 * constructor walks down the living components and children; ObjectDeserializator parses one level
 * at a time and creates objects on its way down. Both directions go through snapshotKinds, which
 * ties a component type to the record that copies its values out and puts them back. A new kind
 * needs such a record, its description and a row there.
 */
#include "library/SceneObjectSerialized.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/AnimatorController.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Content.h"
#include "engine/Widget.h"

DESCRIBE_RECORD(SceneObjectSerialized, name, components, children)
DESCRIBE_RECORD(RectLayoutSerialized, position, sizeDelta, anchoredPosition3D, anchoredPosition,
    anchorMin, anchorMax, pivot, rotation, localScale)
DESCRIBE_RECORD(AnimatorSerialized, runtimeAnimatorControllerName)
DESCRIBE_RECORD(ButtonSerialized, interactable)
DESCRIBE_RECORD(UiGroupSerialized, alpha, interactable, blocksRaycast)
DESCRIBE(ObjectDeserializator, json)

namespace {

struct SnapshotKind {
  const Type& component;
  bool isRecorded;  // others are only made
  std::string (*record)(const Component& from);
  void (*rebuild)(const std::string& json, Component& to);
};

// The lambdas capture nothing, so they convert to the plain function pointers of SnapshotKind.
// Their static_casts check nothing: SerializeComponent has to ask Is first, and
// DeserializeComponent passes what it has just added by the same type.
template <class Snapshot, class Kind>
SnapshotKind KindOf(bool isRecorded) {
  return {Kind::type, isRecorded,
      [](const Component& from) { return ToJson(Snapshot(static_cast<const Kind&>(from))); },
      [](const std::string& json, Component& to) {
        Snapshot snapshot;
        FromJson(json, std::string(Kind::type.name), snapshot);
        snapshot.Deserialize(static_cast<Kind&>(to));
      }};
}

const SnapshotKind snapshotKinds[] = {
    KindOf<RectLayoutSerialized, Widget>(true),
    KindOf<AnimatorSerialized, Animator>(true),
    KindOf<ButtonSerialized, Button>(false),
    KindOf<UiGroupSerialized, CanvasGroup>(false),
};

template <class Record>
Record RecordOf(const std::string& json) {
  Record record;
  FromJson(json, "The snapshot", record);
  return record;
}

}  // namespace

// ---- Trees

void Read(Reader& reader, ComponentSerialized& component) {
  // Through the map the two members may come in either order, and one that is left out becomes an
  // empty string.
  std::map<std::string, std::string> parts;
  Read(reader, parts);
  component = {parts["type"], parts["json"]};
}

void Write(Writer& writer, const ComponentSerialized& component) {
  WriteMember(writer, "type", &component.kind, describe::kindOf<std::string>.write);
  WriteMember(writer, "json", &component.json, describe::kindOf<std::string>.write);
}

SceneObjectSerialized::SceneObjectSerialized(const SceneObject& object) : name(object.name) {
  for (const auto& component : object.Components()) {
    if (component->Alive()) SerializeComponent(*component);
  }
  for (const auto& child : object.Children()) {
    // Each level is a string within the one above, so a quote is escaped anew every time: it takes
    // 1 backslash, then 3, then 7. Deep trees make long texts.
    if (child->Alive()) children.push_back(ToJson(SceneObjectSerialized(*child)));
  }
}

void SceneObjectSerialized::SerializeComponent(const Component& component) {
  // The loop doesn't stop at a match, so a component that fits two recorded rows would get two
  // entries. One that fits none is left out without a word.
  for (const SnapshotKind& kind : snapshotKinds) {
    if (!kind.isRecorded || !component.GetType().Is(kind.component)) continue;
    components.push_back(
        ToJson(ComponentSerialized{std::string(kind.component.name), kind.record(component)}));
  }
}

// Works on the owner itself instead of a new object: it takes the root's name, and components and
// children are added to it.
void ObjectDeserializator::OnCreate() {
  DeserializeObject(RecordOf<SceneObjectSerialized>(json), Owner());
}

void ObjectDeserializator::DeserializeObject(
    const SceneObjectSerialized& snapshot, SceneObject& object) {
  object.name = snapshot.name;
  // The object's own components come before its children, because its layout sets scale and world
  // rotation. Turning it afterwards would turn the children that have already been set.
  for (const std::string& component : snapshot.components) DeserializeComponent(component, object);
  for (const std::string& text : snapshot.children) {
    const auto child = RecordOf<SceneObjectSerialized>(text);
    DeserializeObject(child, SceneObject::Create(child.name, &object));
  }
}

void ObjectDeserializator::DeserializeComponent(const std::string& json, SceneObject& object) {
  const auto snapshot = RecordOf<ComponentSerialized>(json);
  // Needs exactly the name that the type has in the program, so renaming a component type makes
  // older texts unreadable. Rows that aren't recorded are found too. An unknown kind throws, and
  // nothing here takes back what was built before it.
  const auto kind = std::ranges::find(
      snapshotKinds, snapshot.kind, [](const SnapshotKind& kind) { return kind.component.name; });
  if (kind == std::end(snapshotKinds)) {
    throw std::runtime_error(object.name + ": a " + snapshot.kind + " can't be made of JSON");
  }
  kind->rebuild(snapshot.json, object.Add(kind->component));
}

// ---- Components

RectLayoutSerialized::RectLayoutSerialized(const Widget& widget)
    : position(widget.Owner().WorldPosition()),
      sizeDelta(widget.SizeDelta()),
      anchoredPosition3D(widget.AnchoredPosition(), widget.Owner().position.z),
      anchoredPosition(widget.AnchoredPosition()),
      anchorMin(widget.GetAnchors().min),
      anchorMax(widget.GetAnchors().max),
      pivot(widget.Pivot()),
      localScale(widget.Owner().scale) {
  const Quat turn = widget.Owner().WorldRotation();
  rotation = {turn.x, turn.y, turn.z, turn.w};
}

void RectLayoutSerialized::Deserialize(Widget& widget) const {
  SceneObject& object = widget.Owner();
  widget.SetAnchors({anchorMin, anchorMax});
  widget.SetPivot(pivot);
  widget.SetSizeDelta(sizeDelta);
  object.scale = localScale;
  // Quat takes w first while the record keeps it last, hence the change of order.
  object.SetWorldRotation({rotation.w, rotation.x, rotation.y, rotation.z});
  // The widget's anchored position has only x and y; the depth travels as the z of
  // anchoredPosition3D and belongs to the object.
  object.position.z = anchoredPosition3D.z;
  widget.SetAnchoredPosition(anchoredPosition);
}

// The field of an animator that content sets.
static Ref<AnimatorController>& ControllerOf(const Animator& animator) {
  // The field is looked up by its described name and its address is cast without a check, so this
  // depends on both the name and the type of that field. The const_cast only serves to get the
  // address; the caller just reads.
  Object& object = const_cast<Animator&>(animator);
  return *static_cast<Ref<AnimatorController>*>(Animator::type.Find("controller")->at(&object));
}

AnimatorSerialized::AnimatorSerialized(const Animator& animator) {
  if (const auto& controller = ControllerOf(animator)) {
    runtimeAnimatorControllerName = controller->name;
  }
}

void AnimatorSerialized::Deserialize(Animator& animator) const {
  // An animator without a controller is recorded with an empty name, and then the new one is left
  // as it was made.
  if (runtimeAnimatorControllerName.empty()) return;
  animator.SetController(
      App::State<Content>().Get<AnimatorController>(runtimeAnimatorControllerName));
}

// Needed although buttons aren't recorded, since KindOf compiles both directions for each row.
ButtonSerialized::ButtonSerialized(const Button& button) : interactable(button.interactable) {}
void ButtonSerialized::Deserialize(Button& button) const { button.interactable = interactable; }

UiGroupSerialized::UiGroupSerialized(const CanvasGroup& group)
    : alpha(group.alpha), interactable(group.interactable), blocksRaycast(group.blocksTaps) {}

void UiGroupSerialized::Deserialize(CanvasGroup& group) const {
  group.alpha = alpha;
  group.interactable = interactable;
  // The record's blocksRaycast is the group's blocksTaps.
  group.blocksTaps = blocksRaycast;
}
