/*
 * Sets a string in its widget's box, or sizes the widget by the string. Drawing, growing and
 * finding words go through Layout(), which compares text, style and box at each call, so a change
 * needs no notice.
 */
#include "engine/Text.h"

#include "engine/Canvas.h"
#include "engine/DrawList.h"
#include "engine/Widget.h"

DESCRIBE(Text, text, style, visibleCharacters, grows, SetText)

void Text::OnAttach() {
  WidgetGraphic::OnAttach();
  Grow();
}

void Text::SetText(const std::string& to) {
  text = to;
  Grow();
}

void Text::LateUpdate() {
  if (grows == Grows::No) return WidgetGraphic::LateUpdate();
  Grow();  // its style may have changed
}

void Text::Grow() {
  if (grows == Grows::No) return;
  Widget& widget = GetWidget();
  const Vec2 needed = Layout().Size();
  widget.SetSize(grows == Grows::Both ? needed : Vec2(widget.Size().x, needed.y));
}

const TextLayout& Text::Layout() const {
  Vec2 box = GetWidget().Size();
  // A growing side is passed as 0, without limit; otherwise the widget's former size would hold
  // the text in.
  if (grows == Grows::Height) box.y = 0;
  if (grows == Grows::Both) box = {0, 0};
  TextLayout& layout = layout_.Of(text, style, box);
  layout.visibleCharacters = visibleCharacters;
  return layout;
}

Vec2 Text::UpperLeft() const {
  const Widget& widget = GetWidget();
  const Vec2 size = glm::max(widget.Size(), Layout().Box());
  // Seen from the pivot: a size of (200, 50) with its pivot in the middle gives (-100, 25).
  return Vec2(0, 1) * size - widget.Pivot() * size;
}

void Text::Draw(DrawList& list) { list.AddText(Layout(), UpperLeft()); }

std::string Text::WordAt(Vec2 screenPoint) const {
  const Ref canvas = FindAbove<Canvas>();
  if (!canvas) return {};
  return Layout().WordAt(Vec2(Owner().ToLocal(canvas->ToWorld(screenPoint))) - UpperLeft());
}
