#include "engine/WorldText.h"

#include "engine/DrawList.h"

DESCRIBE(WorldText, text, style, box, SetText)

const TextLayout& WorldText::Layout() const {
  if (text != laidOutText_ || style != laidOutStyle_ || box != laidOutBox_) {
    layout_ = TextLayout(text, style, box);
    laidOutText_ = text;
    laidOutStyle_ = style;
    laidOutBox_ = box;
  }
  return layout_;
}

void WorldText::Draw(DrawList& list) {
  const Vec2 size = Layout().Box();
  constexpr float scale = 1 / artUnitsPerUnit;
  list.AddText(Layout(), Vec2(-size.x, size.y) * 0.5f * scale, {}, scale);
}
