#pragma once

#include "engine/Hold.h"
#include "screens/UIConnectedState.h"

class HelpModule;
class Image;
class ScrollView;
class Text;

struct HelpStateParam : StartParameter {
  using StartParameter::StartParameter;

  Hold pause;  // of the level from which the player has come: it ends when the help closes
};

// Heads a part of the list.
class HelpGroupBehaviour : public Component {
  COMPONENT(HelpGroupBehaviour, Component)

 public:
  Ref<Text> itemTitle;
};

// One thing that the help explains.
class HelpSlotBehaviour : public Component {
  COMPONENT(HelpSlotBehaviour, Component)

 public:
  void Show(const std::string& icon, const std::string& title, const std::string& description);

 private:
  Ref<Image> itemImage;
  Ref<Text> itemTitle, itemDescription;
  float margin = 5;  // above and below the texts, when they need more height than there is
};

class HelpStateConnector : public UIConnector {
  COMPONENT(HelpStateConnector, UIConnector)

 public:
  void ShowGroup(int group, const HelpModule& model);
  void ResetScrollbar();

 private:
  Ref<SceneObject> list;
  Ref<ScrollView> scroll;
  Ref<Template> groupTemplate, slotTemplate;
};

// How to play, in groups of pictures with a few words. What it holds comes from the model and from
// the texts of each language: an entry without its texts is left out.
class HelpState : public SolitaireState<HelpStateConnector, HelpStateParam>,
                  public IClosableUIState {
  COMPONENT(HelpState, SolitaireState<HelpStateConnector, HelpStateParam>)

 public:
  void CloseStateOnSystemButton() override { Close(); }
  void FinishState() override { startParam->pause.reset(); }

 private:
  void Fill(HelpStateConnector& ui) override;
};
