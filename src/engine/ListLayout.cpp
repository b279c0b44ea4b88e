/*
 * Adds up the widgets' lengths and the gaps, then walks along the direction and puts each widget
 * behind the one before, aligned across it.
 */
#include "engine/ListLayout.h"

#include <algorithm>

#include "engine/Widget.h"

DESCRIBE(ListLayout, direction, spacing, align, alignAlong)

static float StartOf(ListLayout::Align align, float room, float length) {
  switch (align) {
    case ListLayout::Align::Start:
    case ListLayout::Align::Stretch: return 0;
    case ListLayout::Align::Center: return (room - length) / 2;
    case ListLayout::Align::End: return room - length;
  }
  return 0;
}

Vec2 ListLayout::Place(std::span<Widget* const> widgets) {
  const int along = direction == Direction::Down ? 1 : 0, across = 1 - along;
  const Vec2 room = InnerSize();

  float length = widgets.empty() ? 0 : spacing * (widgets.size() - 1);
  for (const Widget* widget : widgets) length += widget->Size()[along];

  // A list that grows takes its length from its widgets, so there is no spare room to share out.
  float at = grows ? 0 : StartOf(alignAlong, room[along], length);
  for (Widget* widget : widgets) {
    Vec2 size = widget->Size();
    if (align == Align::Stretch) size[across] = room[across];
    Vec2 place(0);
    place[along] = at;
    place[across] = StartOf(align, room[across], size[across]);
    Put(*widget, place);
    widget->SetSize(size);
    // Put reckons with the size, so it has to follow SetSize: stretching from 40 to 100 moves a
    // centred pivot from 20 to 50.
    Put(*widget, place);
    at += size[along] + spacing;
  }
  Vec2 needed(0);
  needed[along] = length;
  return needed;
}
