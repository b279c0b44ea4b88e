#pragma once

#include <string>
#include <vector>

#include "engine/Control.h"
#include "engine/Widget.h"

class Text;

// One choice out of a list, which opens before everything else on the canvas. A tap beside the list
// closes it.
class Dropdown : public Control {
  COMPONENT(Dropdown, Control)

 public:
  void SetOptions(std::vector<std::string> to);  // the first one is chosen
  const std::vector<std::string>& Options() const { return options; }
  int Value() const { return value; }        // index of the choice
  void SetValue(int to);                     // tells its listener when it has changed
  void SetListener(Callback<int> listener);  // in place of the former one

  void Open();
  void Close();
  void OnPointerClick(const Pointer&) override;

 private:
  void Validate() const override;
  void OnCreate() override;
  void OnDisable() override;
  void OnDestroy() override;
  void Show();

  std::vector<std::string> options;
  int value = 0;
  Ref<Text> label;
  Ref<SceneObject> list;  // what opens
  Ref<SceneObject> row;   // in the list: a button with a text below it, copied for each option
  std::vector<Ref<SceneObject>> rows_;
  Anchors listAnchors_;  // while it is closed
  Vec2 listOffsetMin_{0}, listOffsetMax_{0};
  Callback<int> listener_;
};
