/*
 * Copies described fields between components, matching them through the type descriptions. Copying
 * an object runs CopyComponent for each living component that passes the filter; that finds or
 * adds the target and leaves the values to CopyFields.
 */
#include "library/CopyComponents.h"

namespace {

void CopyEntry(const Entry& from, const Component& source, const Entry& to, Component& target) {
  // Entries look for their field in an object, whatever its type.
  Object& sourceObject = const_cast<Component&>(source);
  // The offsets apply to the Object part, so both sides are converted to it first.
  Object& targetObject = target;
  from.kind->copy(from.at(&sourceObject), to.at(&targetObject));
}

}  // namespace

void CopyComponents::CopySceneObjectComponents(
    const SceneObject& copyFrom, SceneObject& copyTo, const Filter& filter) {
  for (size_t i = 0; i < copyFrom.Components().size(); ++i) {  // what is added may add more
    const Component& component = *copyFrom.Components()[i];
    if (component.Alive() && (!filter || filter(component))) CopyComponent(component, copyTo);
  }
}

Component& CopyComponents::CopyComponent(const Component& source, SceneObject& destination) {
  Component* target = nullptr;
  for (const auto& component : destination.Components()) {
    // The last living match wins. Two source components of one type therefore end in the same
    // target, the later overwriting the earlier.
    if (component->Alive() && &component->GetType() == &source.GetType()) target = component.get();
  }
  if (!target) target = &destination.Add(source.GetType());
  CopyFields(source, *target);
  return *target;
}

void CopyComponents::CopyFields(const Component& copyFrom, Component& copyTo) {
  // Walks up the bases, because each type lists just its own entries.
  for (const Type* part = &copyTo.GetType(); part; part = part->base) {
    for (const Entry& field : part->entries) {
      const Entry* namesake = copyFrom.GetType().Find(field.name);
      // Equal names aren't enough: the kind's copy function must fit both sides.
      if (!field.kind || !namesake || namesake->kind != field.kind) continue;
      CopyEntry(*namesake, copyFrom, field, copyTo);
    }
  }
}

bool CopyComponents::CopyOwnFields(const Component& from, Component& to) {
  if (&from.GetType() != &to.GetType()) return false;
  for (const Entry& field : to.GetType().entries) {
    if (field.kind) CopyEntry(field, from, field, to);
  }
  return true;
}
