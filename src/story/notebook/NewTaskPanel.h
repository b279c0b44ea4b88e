#pragma once

#include "engine/Component.h"

class Image;
class TaskConfig;
class Text;

// A page out of the notebook that tells of a new task. It leaves by itself.
class NewTaskPanel : public Component {
  COMPONENT(NewTaskPanel, Component)

 public:
  void Show(const TaskConfig& config);
  void Hide();

 private:
  void OnCreate() override;

  Ref<Text> title, newTaskText;
  Ref<Image> image;
};
