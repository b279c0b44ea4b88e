#pragma once

#include <vector>

#include "mechanics/Reward.h"
#include "player/UpdateStateParameter.h"
#include "screens/UIConnectedState.h"

class Image;
class Text;
class Vector3Variable;

class UpdateStateConnector : public UIConnector {
  COMPONENT(UpdateStateConnector, UIConnector)

 public:
  virtual void ShowRewards(const std::vector<RewardWrapper>& rewards) {}
};

class UpdateRewardConnector : public UpdateStateConnector {
  COMPONENT(UpdateRewardConnector, UpdateStateConnector)

 public:
  void ShowRewards(const std::vector<RewardWrapper>& rewards) override;  // the first of them

 private:
  Ref<Image> rewardImage;
  Ref<Text> rewardText;
  Ref<Vector3Variable> coinsSpawnPosition;  // from where coins fly into the purse
};

// There is a newer game, or a present for who has it.
class UpdateState : public SolitaireState<UpdateStateConnector, UpdateStateParameter>,
                    public IClosableUIState {
  COMPONENT(UpdateState, SolitaireState<UpdateStateConnector, UpdateStateParameter>)

 public:
  void FinishState() override { startParam->present.reset(); }
  void CloseStateOnSystemButton() override { Close(); }
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next one may be the other kind
  StartParameterPtr Sample() override;

 private:
  void Fill(UpdateStateConnector& ui) override;
  void Accept();

  std::string rewardTemplateResource;
};
