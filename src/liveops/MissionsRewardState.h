#pragma once

#include <memory>

#include "liveops/MissionConfig.h"
#include "mechanics/Reward.h"
#include "screens/UIConnectedState.h"

class Image;
class RewardRow;
struct VisualMissionConfig;

struct MissionsRewardStateParam : StartParameter {
  using StartParameter::StartParameter;

  MissionStats finishedMission;
  Present present;                                   // until the player has its rewards
  std::shared_ptr<const VisualMissionConfig> story;  // if its series tells one
};

class MissionsRewardStateConnector : public UIConnector {
  COMPONENT(MissionsRewardStateConnector, UIConnector)

 public:
  void Init(const MissionsRewardStateParam& won);

  Ref<RewardRow> slots;

 private:
  Ref<Image> icon, ribbon, ribbonFrame;  // in the colours of the story
};

// A mission is complete, and here is what it brings. Then the next one is shown.
class MissionsRewardState
    : public SolitaireState<MissionsRewardStateConnector, MissionsRewardStateParam>,
      public IClosableUIState {
  COMPONENT(
      MissionsRewardState, SolitaireState<MissionsRewardStateConnector, MissionsRewardStateParam>)

 public:
  void CloseStateOnSystemButton() override { Collect(); }
  StartParameterPtr Sample() override;

 private:
  void Fill(MissionsRewardStateConnector& ui) override;
  void Collect();
  void GoOn();
};

class VisualMissionsRewardState : public MissionsRewardState {
  COMPONENT(VisualMissionsRewardState, MissionsRewardState)

 public:
  StartParameterPtr Sample() override;
};
