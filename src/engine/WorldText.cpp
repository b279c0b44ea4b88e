/*
 * Draws a text centred on its object: half the layout's box, scaled from art units, leads to its
 * upper left corner.
 */
#include "engine/WorldText.h"

#include "engine/DrawList.h"

DESCRIBE(WorldText, text, style, box, SetText)

const TextLayout& WorldText::Layout() const { return layout_.Of(text, style, box); }

void WorldText::Draw(DrawList& list) {
  const Vec2 size = Layout().Box();
  constexpr float scale = 1 / artUnitsPerUnit;
  list.AddText(Layout(), Vec2(-size.x, size.y) * 0.5f * scale, {}, scale);
}
