/*
 * Reports missing references by type, and redirects copied ones through the link in their target's
 * slot.
 */
#include "engine/Ref.h"

#include "engine/TypeName.h"

void ThrowMissing(const std::type_info& type) {
  throw MissingReference("The " + TypeName(type) + " referred to is missing");
}

void AnyRef::CopyTo(AnyRef& to) const {
  const LifeSlot* copy = GetObject() ? slot_->link : nullptr;
  to = *this;
  if (copy) to = AnyRef(*copy->object);
}
