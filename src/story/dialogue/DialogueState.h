#pragma once

#include <string>

#include "screens/UIConnectedState.h"
#include "story/dialogue/DialogueStateConnector.h"

class Camera;

struct DialogueStateParameter : StartParameter {
  DialogueStateParameter() : StartParameter(UIStateCanvas::DialogueCanvas) {}
  explicit DialogueStateParameter(std::string dialogue, Ref<Camera> toBlur = {})
      : StartParameter(UIStateCanvas::DialogueCanvas),
        dialogue(std::move(dialogue)),
        toBlur(toBlur) {}

  std::string dialogue;  // its name: content/Dialogues/Files/NAME.json
  Ref<Camera> toBlur;    // whose picture may lie behind the people, out of focus
};

// A story is told over the garden. The StoryManager plays it.
class DialogueState : public SolitaireState<DialogueStateConnector, DialogueStateParameter> {
  COMPONENT(DialogueState, SolitaireState<DialogueStateConnector, DialogueStateParameter>)

 public:
  bool hideUiOnPause() const override { return false; }
  bool unloadUnusedAssets() const override { return false; }
  StartParameterPtr Sample() override;

 private:
  void Fill(DialogueStateConnector& ui) override;
  void OnClick();
  void SkipAction();
};
