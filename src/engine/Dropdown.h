#pragma once

#include <string>
#include <vector>

#include "engine/Control.h"

class Text;
class Template;

// One choice of a list that opens below it. A tap elsewhere closes the list.
class Dropdown : public Control {
  COMPONENT(Dropdown, Control)

 public:
  void SetOptions(std::vector<std::string> to);  // the first one is chosen
  const std::vector<std::string>& Options() const { return options; }
  int Value() const { return value; }  // index of the choice
  void SetValue(int to);
  void SetListener(Callback<int> listener);  // in place of the former one

  void Open();
  void Close();
  void OnPointerClick(const Pointer&) override;

 private:
  void OnCreate() override;
  void OnDisable() override;
  void Choose(int option);

  std::vector<std::string> options;
  int value = 0;
  Ref<Text> label;
  Ref<Template> list;  // a scroll view whose content holds one row with a button and a text
  Ref<SceneObject> open_;
  Callback<int> listener_;
};
