/*
 * Draws a picture over its widget in one of three ways: a plain rectangle if there is none, a
 * cut-out part while the fill is below 1, and otherwise sliced over the whole place. Attaching
 * with a picture or setting one also hands its size to SizeWidget.
 */
#include "engine/Image.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/DrawList.h"
#include "engine/Widget.h"

DESCRIBE(Image, picture, keepsAspect, fill, fillFrom)
OPTIONAL(Image, picture)

namespace {

// The largest rectangle of that shape in the middle of another one.
Rect FitInto(Rect place, Vec2 shape) {
  // The smaller scale makes both sides fit: a shape of 200 x 100 in a place of 100 x 100 at the
  // origin is halved to 100 x 50, with its corner at (0, 25).
  const float scale = std::min(place.width / shape.x, place.height / shape.y);
  const Vec2 size = shape * scale;
  const Vec2 corner = place.Center() - size * 0.5f;
  return {corner.x, corner.y, size.x, size.y};
}

// The part of a rectangle that is filled, in the same units.
Rect FilledPart(Rect whole, float fill, Image::FillFrom from) {
  fill = std::clamp(fill, 0.0f, 1.0f);
  Rect part = whole;
  switch (from) {
    case Image::FillFrom::Left: part.width *= fill; break;
    case Image::FillFrom::Right:
      part.width *= fill;
      // Keeps the right edge where it was: a width of 200 from x = 0, filled to 0.25, becomes 50
      // from x = 150.
      part.x = whole.Right() - part.width;
      break;
    case Image::FillFrom::Bottom: part.height *= fill; break;
    case Image::FillFrom::Top:
      part.height *= fill;
      part.y = whole.Top() - part.height;
      break;
  }
  return part;
}

}  // namespace

void Image::OnAttach() {
  WidgetGraphic::OnAttach();
  if (picture) SizeWidget(picture->Size());
}

void Image::SetPicture(Ref<Picture> to) {
  picture = to;
  if (picture) SizeWidget(picture->Size());
}

void Image::SetPicture(const std::string& name) {
  SetPicture(App::State<Content>().Get<Picture>(name));
}

void Image::SetNativeSize() { GetWidget().SetSize(picture->Size()); }

void Image::Draw(DrawList& list) {
  Rect place = GetWidget().LocalRect();
  if (picture && keepsAspect) place = FitInto(place, picture->Size());
  if (!picture) {
    list.Add(FilledPart(place, fill, fillFrom), Color{});
  } else if (fill < 1) {
    // Place and picture are cut by the same fraction from the same side, so the picture is
    // uncovered and not squeezed.
    list.AddPart(
        *picture, FilledPart(place, fill, fillFrom), FilledPart({0, 0, 1, 1}, fill, fillFrom));
  } else {
    list.AddSliced(*picture, place);
  }
}
