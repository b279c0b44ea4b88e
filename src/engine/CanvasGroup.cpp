/*
 * Multiplies a group's tint and alpha into the list's tint, so groups within groups combine.
 */
#include "engine/CanvasGroup.h"

#include "engine/DrawList.h"

DESCRIBE(CanvasGroup, alpha, tint, interactable, blocksTaps, isLeaving, isGround)

void CanvasGroup::BeginDraw(DrawList& list) {
  const Color& above = list.tint;
  list.tint = {above.r * tint.r, above.g * tint.g, above.b * tint.b, above.a * tint.a * alpha};
}
