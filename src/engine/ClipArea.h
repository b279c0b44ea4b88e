#pragma once

#include "engine/Graphic.h"

// Nothing below it is seen or tapped outside of its widget's rectangle.
class ClipArea : public DrawScope {
  COMPONENT(ClipArea, DrawScope)

 public:
  void BeginDraw(DrawList& list) override;
  void EndDraw(DrawList& list) override;
};

// What lies below is seen only through the opaque part of the Image or RawImage beside it. That
// picture itself is not drawn.
class PictureMask : public DrawScope {
  COMPONENT(PictureMask, DrawScope)

 public:
  void BeginDraw(DrawList& list) override;
  void EndDraw(DrawList& list) override;
};
