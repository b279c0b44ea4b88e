#pragma once

#include <string>

#include "engine/Graphic.h"
#include "engine/TextLayout.h"

// A text that stands in the world between sprites, like the number on a card. On canvases it is the
// widget Text. Lengths are art units, as everywhere; the middle of the box is the object's place.
class WorldText : public Graphic {
  COMPONENT(WorldText, Graphic)

 public:
  void SetText(const std::string& newText) { text = newText; }
  const TextLayout& Layout() const;  // as it is set now
  void Draw(DrawList& list) override;

  std::string text;
  TextStyle style;
  Vec2 box{0};  // 0: as large as the text

 private:
  mutable KeptLayout layout_;
};
