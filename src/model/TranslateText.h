#pragma once

#include <string>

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

  void Show(const std::string& key, const std::string& fallback);
  void OnEventRaised(GameEvent& sender) override;

 private:
  void OnEnable() override;
  void OnDisable() override;
  void RefreshText();
  std::string ApplyTransformation(const std::string& text) const;

  std::string translationKey;
  std::string defaultText;  // where the language lacks the key
  TransformationMode transformation = TransformationMode::UNTOUCHED;
};
NAMES(TranslateText::TransformationMode, UNTOUCHED, TO_UPPER, TO_LOWER, TO_TITLE_CASE,
    FIRST_LETTER_UPPER)
