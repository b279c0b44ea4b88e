#pragma once

#include <memory>
#include <vector>

#include "screens/UIConnectedState.h"

class Animator;
class Button;
class Image;
class MissionConfig;
class RewardRow;
class Slider;
class Text;
struct VisualMissionConfig;

// The mission that is shown, and the story of its series, if it tells one.
struct MissionsStatStateParam : StartParameter {
  using StartParameter::StartParameter;

  Ref<MissionConfig> mission;   // null: the series is over
  Ref<MissionConfig> previous;  // in whose place it came
  std::shared_ptr<const VisualMissionConfig> story;
};

// A number in the row of missions.
class MissionSlot : public Component {
  COMPONENT(MissionSlot, Component)

 public:
  void Show(int number, const char* state);  // "Done", "Active" or "Lock"

 private:
  void Validate() const override;

  Ref<Text> missionNumber, missionActiveNumber;
  Ref<Animator> animator;
};

class MissionsStatStateConnector : public UIConnector {
  COMPONENT(MissionsStatStateConnector, UIConnector)

 public:
  virtual void Init(const MissionsStatStateParam& shown);

  Ref<Animator> arrowAnimator;  // points at the play button

 protected:
  Ref<Text> description, missionCounter, levelCounter;
  Ref<SceneObject> missionStatsHolder;  // there is a mission
  Ref<Button> okButton, unlockButton;   // one of them: the next series waits to be asked for
  Ref<Image> missionIcon;
  Ref<RewardRow> rewardSlots;

 private:
  void ShowMission(const MissionConfig& mission);

  std::vector<Ref<MissionSlot>> missionSlots;  // the missions of a series without a story
  Ref<Slider> progress;
};

// What the player is asked to do for which reward. From here he plays, or asks for the next series.
class MissionsStatState : public SolitaireState<MissionsStatStateConnector, MissionsStatStateParam>,
                          public IClosableUIState {
  COMPONENT(MissionsStatState, SolitaireState<MissionsStatStateConnector, MissionsStatStateParam>)

 public:
  void UnfreezeState() override;
  void CloseStateOnSystemButton() override { Close(); }
  StartParameterPtr Sample() override;

 private:
  void Fill(MissionsStatStateConnector& ui) override;
  void Play();
  void RequestNextBatch();
};
