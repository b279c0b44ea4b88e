#pragma once

#include <string>

#include "engine/Component.h"
#include "story/AppearanceType.h"

class DecorationTray;
class GameEvent;
class RuntimeGardenElement;

// Places things in the garden during a dialogue. When one has several looks, the player chooses.
class DeccorationBubble : public Component {
  COMPONENT(DeccorationBubble, Component)

 public:
  // onFinish gets 0, when the player has chosen or needn't.
  void ShowDecoration(const std::string& id, const std::string& group, AppearanceType appearance,
      float time, bool isOnTop, Callback<int> onFinish);
  void HideDecoration(
      const std::string& id, AppearanceType appearance, float time, Callback<int> onFinish);
  void AcceptChoice();                         // nothing happens when there is none to accept
  void ActivatePartlyEventEater(bool active);  // for tutorials

 private:
  void OnCreate() override;

  Ref<DecorationTray> tray;
  Ref<SceneObject> partlyEventEater;
  Ref<GameEvent> decorationGameEvent;  // there is something to choose
  Ref<RuntimeGardenElement> runtimeElement;
  Callback<int> onFinish;
  bool isChoosing = false;
  bool isOnTop = false;  // it stands higher, since the thing is near the lower edge
};
