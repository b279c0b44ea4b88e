#pragma once

#include <string>

#include "engine/Graphic.h"
#include "engine/TextLayout.h"

// A text on a canvas. Its widget is the box in which lines wrap and are aligned; without a size the
// text stands around the widget's place in one line.
class Text : public Graphic {
  COMPONENT(Text, Graphic)

 public:
  void SetText(const std::string& to);
  const std::string& GetText() const { return text; }
  const TextLayout& Layout() const;  // as it is set now
  std::string WordAt(Vec2 screenPoint) const;
  void Draw(DrawList& list) override;

  TextStyle style;
  int visibleCharacters = INT32_MAX;  // for texts that appear letter by letter

  // Whether the widget follows the text, at once: in height, or on both sides.
  enum class Grows { No, Height, Both };
  Grows grows = Grows::No;
  bool catchesTaps = false;

 private:
  void OnAttach() override;
  void Update() override;

  std::string text;
  mutable TextLayout layout_;
  mutable std::string laidOut_;
  mutable TextStyle laidOutStyle_;
  mutable Vec2 laidOutBox_{-1};
};
NAMES(Text::Grows, No, Height, Both)
