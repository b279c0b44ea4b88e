#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "framework/GameEvent.h"

// Shows the text of a key in the player's language on the Text of its object, and follows when the
// language changes:
//
//   "Text": {}, "TranslateText": { "translationKey": "continue", "defaultText": "Continue" }
class TranslateText : public Component, public IGameEventListener {
  COMPONENT(TranslateText, Component)

 public:
  enum class TransformationMode {
    UNTOUCHED,
    TO_UPPER,
    TO_LOWER,
    TO_TITLE_CASE,
    FIRST_LETTER_UPPER
  };

  // Changes a text before it is shown, and before its letters become large or small.
  using OnVisitText = Callback<std::string&>;

  // Values take the places of {0}, {1}, …
  void Show(const std::string& key, const std::string& fallback,
      const std::vector<std::string>& values = {});
  void OnEventRaised(GameEvent& sender) override;

  void AddVisitor(OnVisitText visitor);
  void RemoveVisitor(const OnVisitText& visitor);
  void ClearVisitors();
  void ForceRefresh() { textDirty = true; }  // in the next frame

 protected:
  virtual void SetText(const std::string& text);

 private:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;
  void RefreshText();
  std::string ApplyTransformation(const std::string& text) const;

  std::string translationKey;
  std::string defaultText;  // where the language lacks the key
  TransformationMode transformation = TransformationMode::UNTOUCHED;
  std::vector<std::string> values;
  std::vector<OnVisitText> onVisitTexts;
  bool textDirty = false;
};
NAMES(TranslateText::TransformationMode, UNTOUCHED, TO_UPPER, TO_LOWER, TO_TITLE_CASE,
    FIRST_LETTER_UPPER)
