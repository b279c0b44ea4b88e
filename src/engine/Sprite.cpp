/*
 * Draws a picture around its pivot, at its own size or a given one, mirrored if asked.
 */
#include "engine/Sprite.h"

#include "engine/DrawList.h"

DESCRIBE(Sprite, picture, flipX, flipY, size, masking)
OPTIONAL(Sprite, picture)

Rect Sprite::Bounds() const {
  if (!picture) return {};
  const Vec2 whole = size == Vec2(0) ? picture->WorldSize() : size;
  const Vec2 corner = -picture->pivot * whole;
  return {corner.x, corner.y, whole.x, whole.y};
}

void Sprite::Draw(DrawList& list) {
  if (!picture) return;
  Rect place = Bounds();
  // Both signs change, so it mirrors about the pivot: x -20 and width 100 become 20 and -100, from
  // 20 to -80.
  if (flipX) place = {-place.x, place.y, -place.width, place.height};
  if (flipY) place = {place.x, -place.y, place.width, -place.height};
  if (picture->slice && size != Vec2(0)) {
    list.AddSliced(*picture, place, {}, picture->pixelsPerArtUnit / picture->pixelsPerUnit);
  } else {
    list.Add(*picture, place);
  }
}
