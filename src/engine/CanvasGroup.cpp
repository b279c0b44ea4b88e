#include "engine/CanvasGroup.h"

#include "engine/DrawList.h"

DESCRIBE(CanvasGroup, alpha, interactable, blocksTaps)

void CanvasGroup::BeginDraw(DrawList& list) { list.tint.a *= alpha; }
