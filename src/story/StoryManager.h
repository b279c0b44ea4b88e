#pragma once

#include <map>
#include <memory>
#include <string>

#include "framework/Manager.h"

class Camera;
class DialogueStateConnector;
class DialogueTransitions;
class PropsRepository;
class StoryEnded;
namespace DialogueEngine {
class Character;
class CharacterRepository;
class DialogTraverser;
class DialogueKeeper;
}  // namespace DialogueEngine

// Plays the dialogues of the story. Each runs on the stage of the DialogueState; when it has ended,
// the server hears of the finished task, and its answer brings the player back.
class StoryManager : public Manager {
  COMPONENT(StoryManager, Manager)

 public:
  StoryManager();
  ~StoryManager() override;
  void Init() override {}

  // ---- For the DialogueState
  void InitializeCanvas(DialogueStateConnector& connector);
  void StartDialog(const std::string& dialog, Ref<Camera> toBlur);
  void OnClick();     // the player taps on the stage
  void SkipAction();  // and skips the rest

  void OnServerResponse();      // the finished task is saved: back to the garden
  int GetLastTaskTime() const;  // whole seconds that the last dialogue took

  static void ShowMainHub(bool on);  // its controls; they make room for what lies over the garden

  // ---- For tutorials
  void SetActiveEventEater(bool active);            // whether the stage takes taps
  void SetDecorationEventEaterActive(bool active);  // whether a look can't be chosen

  bool isStoryPlaying = false;
  bool isEpisodeEnded = false;              // by the dialogue that plays or played last
  bool useTranslationsForDialogues = true;  // if not, people say what stands in the files

  Ref<DialogueEngine::CharacterRepository> charactersRepo;
  Ref<PropsRepository> probsRepo;
  Ref<DialogueTransitions> transitions;

 private:
  void Update() override;
  void Validate() const override;
  void RealStartDialog(Ref<Camera> toBlur);  // the garden is there
  void OnDialogFinish();
  void Return();
  static void SendDialogueFunnelEvent(const std::string& currentTask);

  Ref<StoryEnded> dialogFinishedEvent;
  std::map<std::string, Ref<DialogueEngine::Character>> preparedCharacters;
  std::string dialogName, DebugDialogueName;
  std::unique_ptr<DialogueEngine::DialogueKeeper> currentDialog;
  std::unique_ptr<DialogueEngine::DialogTraverser> traverser;
  Ref<DialogueStateConnector> currentCanvas;
  double dialogStartTime = 0, lastDialogueDuration = 0;  // seconds of real time
};
