#pragma once

#include <string>

#include "engine/Control.h"

class Text;

// A line of text that the player writes. While it has the focus, all keys go to it and to nothing
// else.
class InputField : public Control, public DragEvents {
  COMPONENT(InputField, Control)

 public:
  enum class Accepts { Text, WholeNumber, Number, Password };

  const std::string& GetText() const { return text; }
  void SetText(const std::string& to);  // tells no listener

  void Focus();
  void EndEdit();  // the focus goes, and the end listener is told
  bool HasFocus() const;
  static InputField* Focused();  // null: none

  void SetChangeListener(Callback<const std::string&> listener);  // with each letter
  void SetEndListener(Callback<const std::string&> listener);     // Return, or a tap elsewhere

  void OnPointerClick(const Pointer& pointer) override;
  void OnDrag(const Pointer& pointer) override;

 private:
  friend class Input;

  void OnCreate() override;
  void LateUpdate() override;
  void OnDisable() override;
  void Type(const std::string& typed);
  void PressKey(int key, bool withControl, bool withShift);
  void Show();

  std::string text;
  int maxLength = 0;  // letters; 0: no limit
  Accepts accepts = Accepts::Text;
  Ref<Text> label;
  Ref<SceneObject> placeholder;  // shown while it is empty
  Ref<Widget> cursor, selection;

  int cursor_ = 0, anchor_ = 0;  // letters before them; between them lies the selection
  double focusedAt_ = 0;
  Callback<const std::string&> changed_, ended_;
};
NAMES(InputField::Accepts, Text, WholeNumber, Number, Password)
