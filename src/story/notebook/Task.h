#pragma once

#include "engine/Component.h"

class AnimatorVariable;
class Button;
class Image;
class TaskConfig;
class Template;
class Text;

// A task in the notebook: it is offered for its price, or ticked off.
class Task : public Component {
  COMPONENT(Task, Component)

 public:
  void InitTask(const Ref<TaskConfig>& config, Action start);
  void MoveTo(float height);
  void DestroyObj() { Owner().Destroy(); }
  void ShowPayment(int price) const;

  Ref<TaskConfig> config;
  Ref<Button> startTaskButton;
  bool isDone = false;

 private:
  Ref<Image> taskIconImage;
  Ref<Text> titleText, descriptionText, costText, buttonTaskText;
  Ref<Template> priceLabel;                    // rises when it is paid for
  Ref<AnimatorVariable> taskAnimatorVariable;  // told of its button
};
