#pragma once

#include <string>

#include "engine/WidgetGraphic.h"

// A picture on a canvas, stretched over its widget; the borders of a sliced one keep their size. A
// widget without a size takes that of its first picture.
class Image : public WidgetGraphic {
  COMPONENT(Image, WidgetGraphic)

 public:
  Image() { catchesTaps = true; }

  void SetPicture(Ref<Picture> to);  // null: a plain rectangle of its colour
  void SetPicture(const std::string& name);
  void SetNativeSize();  // the widget becomes as large as the picture
  void Draw(DrawList& list) override;

  Ref<Picture> picture;
  bool keepsAspect = false;  // the whole picture in the middle of the widget, not stretched

  // For bars: how much of the picture is seen, and where it begins.
  enum class FillFrom { Left, Right, Bottom, Top };
  float fill = 1;
  FillFrom fillFrom = FillFrom::Left;

 private:
  void OnAttach() override;
};
NAMES(Image::FillFrom, Left, Right, Bottom, Top)
