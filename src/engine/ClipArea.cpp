/*
 * Pushes a clip rectangle or mask before what lies below is drawn, and pops it afterwards.
 */
#include "engine/ClipArea.h"

#include "engine/DrawList.h"
#include "engine/RawImage.h"
#include "engine/Widget.h"

DESCRIBE(ClipArea)
DESCRIBE(PictureMask)

void ClipArea::BeginDraw(DrawList& list) { list.PushClip(Get<Widget>().LocalRect()); }
void ClipArea::EndDraw(DrawList& list) { list.PopClip(); }

void PictureMask::BeginDraw(DrawList& list) {
  const RawImage& shape = Get<RawImage>();
  if (shape.picture) list.PushMask(*shape.picture, shape.WholePlace());
}
void PictureMask::EndDraw(DrawList& list) {
  // The same condition as in BeginDraw: the picture mustn't come or go between the two.
  if (Get<RawImage>().picture) list.PopMask();
}
