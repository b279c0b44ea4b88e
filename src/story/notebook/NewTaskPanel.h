#pragma once

#include "engine/Component.h"

class Image;
class QuestPanel;
class TaskConfig;
class Template;
class Text;

// A page out of the notebook that tells of a new task. It leaves by itself.
class NewTaskPanel : public Component {
  COMPONENT(NewTaskPanel, Component)

 public:
  // With a notebook, the drawing flies there afterwards.
  void Show(const TaskConfig& config, Ref<QuestPanel> notebook = nullptr);
  void Hide();
  void ShowIcon();  // called by its clip when the page leaves

 private:
  void OnCreate() override;
  void Update() override;

  Ref<Text> title, newTaskText;
  Ref<Image> image;
  Ref<Template> iconTemplate;
  Ref<QuestPanel> target;
  Ref<SceneObject> icon;  // while it flies
  bool isIconHidding = false;
};
