/*
 * Stretches a part of a picture over its widget, and sizes the widget to the picture on attaching
 * or when a texture is set.
 */
#include "engine/RawImage.h"

#include "engine/ClipArea.h"
#include "engine/DrawList.h"
#include "engine/Widget.h"

DESCRIBE(RawImage, picture, part)
OPTIONAL(RawImage, picture)

void RawImage::OnAttach() {
  WidgetGraphic::OnAttach();
  if (picture) SizeWidget(picture->Size());
}

void RawImage::SetTexture(std::shared_ptr<Texture> to) {
  own_ = to ? Picture::Of(std::move(to)) : nullptr;
  picture = own_.get();
  if (own_) SizeWidget(own_->Size());
}

void RawImage::SetNativeSize() { GetWidget().SetSize(picture->Size()); }

Rect RawImage::WholePlace() const {
  const Rect place = GetWidget().LocalRect();
  // With a widget from 0 to 100 and a part from 0.25 to 0.75, the whole is 200 wide and begins at
  // -50.
  const Vec2 size = place.Size() / part.Size();
  return {place.x - part.x * size.x, place.y - part.y * size.y, size.x, size.y};
}

void RawImage::Draw(DrawList& list) {
  if (picture && !Find<PictureMask>()) list.AddPart(*picture, GetWidget().LocalRect(), part);
}
