#pragma once

#include <string>

#include "engine/TextLayout.h"
#include "engine/WidgetGraphic.h"

// A text on a canvas. Its widget is the box in which lines wrap and are aligned. A widget without a
// size has room for any text: it stands in one line, with its own pivot at the widget's place.
class Text : public WidgetGraphic {
  COMPONENT(Text, WidgetGraphic)

 public:
  void SetText(const std::string& to);
  const std::string& GetText() const { return text; }
  const TextLayout& Layout() const;  // as it is set now
  Vec2 UpperLeft() const;            // of the layout, in the object's own space
  std::string WordAt(Vec2 screenPoint) const;
  void Draw(DrawList& list) override;

  TextStyle style;
  int visibleCharacters = INT32_MAX;  // for texts that appear letter by letter

  // Whether the widget follows the text, at once: in height, or on both sides.
  enum class Grows { No, Height, Both };
  Grows grows = Grows::No;

 private:
  void OnAttach() override;
  void LateUpdate() override;
  void Grow();

  std::string text;
  mutable KeptLayout layout_;
};
NAMES(Text::Grows, No, Height, Both)
