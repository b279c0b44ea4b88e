#pragma once

#include <string>

#include "engine/Control.h"

class Text;
class Widget;

// A line of text that the player writes. While it has the focus, all keys go to it and to nothing
// else.
class InputField : public Control {
  COMPONENT(InputField, Control)

 public:
  enum class Accepts { Text, WholeNumber, Number };

  const std::string& GetText() const { return text; }
  void SetText(const std::string& to);  // tells no listener

  void Focus();
  void EndEdit();  // the focus goes, and the end listener is told
  bool HasFocus() const { return Focused() == this; }
  static InputField* Focused();  // null: none
  Rect ScreenPlace() const;      // in pixels, so that keyboards and the like keep clear of it

  void SetEndListener(Callback<const std::string&> listener);  // told by Return or a tap elsewhere

  void OnPointerClick(const Pointer& pointer) override;

 private:
  friend class Input;

  void Validate() const override;
  void OnCreate() override;
  void LateUpdate() override;
  void OnDisable() override;

  void Insert(const std::string& given);
  void Compose(const std::string& soFar);
  void PressKey(int key, bool withControl, bool withShift);
  void MoveCursor(int to, bool selects);
  void ReplaceSelection(std::string by);
  std::string Selected() const;
  void Show();

  std::string text;
  int maxLength = 0;  // letters; 0: no limit
  Accepts accepts = Accepts::Text;
  Ref<Text> label;
  Ref<SceneObject> placeholder;   // shown while it is empty
  Ref<Widget> cursor, selection;  // hang on the label's left edge

  // What an input method makes of several keys, as in Japanese: shown at the cursor, and no part of
  // the text before it is done.
  std::string composed_;

  int cursor_ = 0, anchor_ = 0;  // letters before them; what lies between is selected
  double movedAt_ = 0;           // the cursor blinks from there on
  float restingAt_ = 0;          // the label, while the text is short
  Callback<const std::string&> ended_;
};
NAMES(InputField::Accepts, Text, WholeNumber, Number)
