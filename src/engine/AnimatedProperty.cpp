/*
 * Reads and writes what clips can change on an object, with numbers of each kind carried in a
 * Vec4. Has tells whether the object can take a property at all; GetValue and SetValue then go to
 * the object itself or to the component that holds the value. Pictures don't fit into numbers and
 * are set through SetPicture. There turns a value that isn't found into an exception.
 */
#include "engine/AnimatedProperty.h"

#include <stdexcept>

#include "engine/CanvasGroup.h"
#include "engine/Picture.h"
#include "engine/Widget.h"

// The picture of whatever shows one there.
static Ref<Picture>* FindPicture(const SceneObject& object) {
  for (const auto& component : object.Components()) {
    // Components are matched by a described field called picture of just this type, so a new class
    // that shows one needs no change here. The first live match wins.
    const Entry* field = component->Alive() ? component->GetType().Find("picture") : nullptr;
    if (!field || field->kind != &describe::kindOf<Ref<Picture>>) continue;
    return static_cast<Ref<Picture>*>(field->at(static_cast<Object*>(component.get())));
  }
  return nullptr;
}

static float* FindAlpha(const SceneObject& object) {
  // A group goes before the object's own graphic, so a clip on an object with both fades the
  // group.
  if (CanvasGroup* group = object.Find<CanvasGroup>()) return &group->alpha;
  Graphic* graphic = object.Find<Graphic>();
  return graphic ? &graphic->color.a : nullptr;
}

template <class T>
static T& There(T* found, const SceneObject& object) {
  if (!found) throw std::logic_error("Nothing on " + object.name + " is drawn as its clip wants");
  return *found;
}

bool Has(const SceneObject& object, AnimatedProperty property) {
  switch (property) {
    case AnimatedProperty::color: return object.Find<Graphic>();
    case AnimatedProperty::alpha: return FindAlpha(object);
    case AnimatedProperty::picture: return FindPicture(object);
    default: return true;
  }
}

Vec4 GetValue(const SceneObject& object, AnimatedProperty property) {
  switch (property) {
    case AnimatedProperty::position:
    case AnimatedProperty::shift:
      // For a widget x and y are its anchored position, while z still comes from the object.
      if (const Widget* widget = object.Find<Widget>()) {
        return {widget->AnchoredPosition(), object.position.z, 0};
      }
      return Vec4(object.position, 0);
    case AnimatedProperty::angles:
    case AnimatedProperty::turn: return Vec4(object.Angles(), 0);
    case AnimatedProperty::scale:
    case AnimatedProperty::zoom: return Vec4(object.scale, 0);
    case AnimatedProperty::color: {
      const Color color = object.Get<Graphic>().color;
      return {color.r, color.g, color.b, color.a};
    }
    case AnimatedProperty::alpha: return Vec4(There(FindAlpha(object), object));
    case AnimatedProperty::active: return Vec4(object.IsActiveSelf());
    case AnimatedProperty::picture: break;
  }
  return Vec4(0);
}

void SetValue(SceneObject& object, AnimatedProperty property, Vec4 value) {
  switch (property) {
    case AnimatedProperty::position:
    case AnimatedProperty::shift:
      // This also stores z, which GetValue reads here even for widgets; their x and y then go
      // through the anchor.
      object.position = Vec3(value);
      if (Widget* widget = object.Find<Widget>()) widget->SetAnchoredPosition(Vec2(value));
      break;
    case AnimatedProperty::angles:
    case AnimatedProperty::turn: object.SetAngles(Vec3(value)); break;
    case AnimatedProperty::scale:
    case AnimatedProperty::zoom: object.scale = Vec3(value); break;
    case AnimatedProperty::color:
      object.Get<Graphic>().color = {value.r, value.g, value.b, value.a};
      break;
    case AnimatedProperty::alpha: There(FindAlpha(object), object) = value.x; break;
    case AnimatedProperty::active: object.SetActive(value.x != 0); break;
    case AnimatedProperty::picture: break;
  }
}

void SetPicture(SceneObject& object, Ref<Picture> picture) {
  There(FindPicture(object), object) = picture;
}
