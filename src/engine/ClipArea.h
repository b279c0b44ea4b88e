#pragma once

#include "engine/Graphic.h"

// Nothing below it is seen or tapped outside of its widget's rectangle.
class ClipArea : public DrawScope {
  COMPONENT(ClipArea, DrawScope)

 public:
  void BeginDraw(DrawList& list) override;
  void EndDraw(DrawList& list) override;
};

// What lies below is seen only through the opaque part of the RawImage beside it, which itself is
// not drawn. Its part can be moved, to uncover something little by little.
class PictureMask : public DrawScope {
  COMPONENT(PictureMask, DrawScope)

 public:
  void BeginDraw(DrawList& list) override;
  void EndDraw(DrawList& list) override;
};
