#pragma once

#include <string>

#include "engine/Graphic.h"
#include "engine/TextLayout.h"

// A text that stands in the world between sprites, like the number on a card. On canvases it is the
// widget Text. Its style is in art units, as everywhere, and it stands around its object's place.
class WorldText : public Graphic {
  COMPONENT(WorldText, Graphic)

 public:
  void SetText(const std::string& newText) { text = newText; }
  void Draw(DrawList& list) override;

  std::string text;
  TextStyle style;
  Vec2 box{0};  // art units; 0: as large as the text

 private:
  TextLayout layout_;
  std::string laidOut_;  // what layout_ shows
};
