#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Ease.h"
#include "engine/Hold.h"
#include "engine/Routine.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "framework/Manager.h"
#include "story/AppearanceType.h"
#include "story/garden/GardenData.h"

namespace DialogueEngine {
class Character;
}
class GardenConfig;
class GardenScene;
class InitialData;
class RuntimeGardenElement;
class Template;

// The gardens that the player has made, and the one that is seen behind the hub and the dialogues.
// The server keeps what stands in them.
class GardenManager : public Manager {
  COMPONENT(GardenManager, Manager)

 public:
  void Init() override {}

  GardenConfig* FindConfig(const std::string& id) const;  // null when there is no such garden

  // ---- At the start of the game
  void SetGarden(InitialData& data);
  void OnInit();

  // ---- The garden as it is seen
  // Made when it is first wanted. One that comes in a bundle may be seen later; a story that can't
  // have it doesn't go on, and the game has to start anew.
  void ShowGarden(Action shown = {});
  void LeaveGarden();  // the way leads through the gate, into a level
  void HideGarden();   // at once: something covers it
  RuntimeGardenElement* GetRuntimeElement(const std::string& id);  // null, and logged
  void EnableAllButtons(bool enabled);

  static bool IsOnTop();      // the player sees it, with nothing over it
  bool TakesPresses() const;  // then its buttons react, one at a time
  bool IsBusy() const;        // they don't: a story plays, or something else comes next
  HoldCounter comingNext;     // for who opens or brings that in a moment

  // ---- What stands in it
  GardenElement* GetElement(const std::string& id);  // null when it isn't placed
  void SetDecoration(const std::string& id, int look, bool sendStat);
  void DeactivateDecoration(const std::string& id);
  void Save() const;
  std::string GetGardensJson() const;  // empty when the server's text must stay as it is

  // ---- Who lives there. These are templates, not people on a stage.
  Ref<DialogueEngine::Character> GetCharacter(const std::string& name) const;  // null, and logged
  std::vector<Ref<DialogueEngine::Character>> GetAllCharacters() const;        // from Z to A

  // ---- For dialogues. The callbacks get 0.
  void FocusOnElement(
      const std::string& id, TweenEaseType type, float time, float amount, Callback<int> onFinish);
  void Unfocus(TweenEaseType type, float time, Callback<int> onFinish);
  void Shake(float duration, float maxOffsetX, float maxOffsetY, float frequency, bool smoothing,
      bool fadeOut, TweenEaseType type, bool deviceVibrations, Callback<int> onFinish);
  void ChangeGarden(const std::string& gardenId, Callback<int> onFinish);
  void ChangeBackground(const std::string& id, AppearanceType appearance, float time);
  void OnDialogueEnd();      // the view goes back, whatever the dialogue has left
  void TryToChangeGarden();  // tells the server which garden the dialogue has left

  std::string firstGarden;  // of a new player
  std::string currentGarden;
  int currnetBackgroundIndex = 0;  // of the garden's setups
  Ref<GardenConfig> gardenConfig;  // of the current garden

 private:
  struct Shaking {
    float duration;
    Vec2 reach;
    float period;
    bool smoothing, fadeOut;
    TweenEaseType ease;
  };

  void Validate() const override;
  void InitGarden(const Template& layout);
  void FetchGarden(const Action& shown);
  void DownloadPoses() const;
  std::vector<Ref<DialogueEngine::Character>> Inhabitants() const;  // of all gardens
  std::vector<GardenElement>& ActiveElements() {
    return (*gardensToId)[currentGarden].gardenElements;
  }
  void MoveView(Vec2 place, float scale, TweenEaseType type, float time, Callback<int> onFinish);
  Routine ShakeRoutine(Shaking shaking, Callback<int> onFinish);

  std::vector<Ref<GardenConfig>> allGardens;
  std::vector<Ref<Template>> defaultCharacters;  // at home in every garden
  std::optional<RuntimeGardenDataDictionary> gardensToId;
  bool isUnreadable = false;  // what the server has; so it is never replaced
  bool shouldChangeGarden = false;
  bool isWanted = false;  // to be seen; it may still be on its way

  Ref<GardenScene> garden;
  Timer hiding;
  Tween moving, scaling;
  std::shared_ptr<RoutineLife> shake;
};
