#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Tween.h"
#include "story/dialogue/Action.h"

class Text;

// What somebody says, with a corner that points at him and his name.
class SpeechBubble : public Component {
  COMPONENT(SpeechBubble, Component)

 public:
  void Show();
  void Hide();
  void ShowText(const std::string& who, DialogueEngine::Side side, const std::string& what);

 private:
  // What belongs to one side.
  struct CharacterReferences {
    RECORD(CharacterReferences)
    Ref<SceneObject> corner, nameObj;
    Ref<Text> nameText;
  };

  void OnCreate() override;
  void Validate() const override;
  CharacterReferences& ReferencesOf(DialogueEngine::Side side);
  void AnimateText(const std::string& text);

  CharacterReferences charLeft1, charLeft2, charRight1, charRight2;
  float textSpeed = 0.5f;  // seconds until all of a text is there
  Ref<Text> mainText;
  Tween reveal;
  bool isShown = false;
  bool firstText = true;  // nobody has spoken in it since it came
};
