#pragma once

#include <string>

#include "engine/Ease.h"
#include "engine/Routine.h"
#include "engine/Timer.h"
#include "framework/Manager.h"
#include "story/AppearanceType.h"

class InitialData;
class Template;

// The gardens that the player has made, and the one that is seen behind the hub and the dialogues.
// It keeps what the server says; what stands in them is still to come.
class GardenManager : public Manager {
  COMPONENT(GardenManager, Manager)

 public:
  void Init() override {}

  // ---- At the start of the game
  void SetGarden(InitialData& data);
  void OnInit() {}

  // ---- The garden as it is seen
  void ShowGarden();   // made when it is first wanted
  void LeaveGarden();  // the way leads through the gate, into a level
  void HideGarden();   // at once: something covers it

  // ---- For dialogues. The callbacks get 0.
  void FocusOnElement(
      const std::string& id, TweenEaseType type, float time, float amount, Callback<int> onFinish);
  void Unfocus(TweenEaseType type, float time, Callback<int> onFinish);
  void Shake(float duration, float maxOffsetX, float maxOffsetY, float frequency, bool smoothing,
      bool fadeOut, TweenEaseType type, bool deviceVibrations, Callback<int> onFinish);
  void ChangeGarden(const std::string& gardenId) {}
  void ChangeBackground(const std::string& id, AppearanceType appearance, float time) {}
  void OnDialogueEnd();  // the view goes back, whatever the dialogue has left
  void TryToChangeGarden() {}
  void ActivateElements() {}  // so that they can be tapped
  void EnableAllButtons(bool enabled) {}
  SceneObject* GetRuntimeElement(const std::string& id) { return nullptr; }

  std::string GetGardensJson() const { return gardens; }

  std::string currentGarden;
  int currnetBackgroundIndex = 0;

 private:
  struct Shaking {
    float duration;
    Vec2 reach;
    float period;
    bool smoothing, fadeOut;
    TweenEaseType ease;
  };
  Routine ShakeRoutine(Shaking shaking, Callback<int> onFinish);
  SceneObject& View() const;  // what moves when the view does

  std::string gardens;
  Ref<Template> gardenTemplate;
  Ref<SceneObject> garden;
  Timer hiding;
  std::shared_ptr<RoutineLife> shake;
};
