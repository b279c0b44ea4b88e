#pragma once

#include <string>
#include <vector>

#include "mechanics/Reward.h"
#include "screens/UIConnectedState.h"

class Image;
class Text;

class EpisodeFinishedStateConnector : public UIConnector {
  COMPONENT(EpisodeFinishedStateConnector, UIConnector)

 public:
  Ref<Text> titleText, descriptionText, claimText;
  std::vector<Ref<SceneObject>> rewardObjects;  // the main one first
  float rewardShowTime = 0.8f;                  // seconds from the claim until the screen leaves
};

struct EpisodeFinishedStateParameter : StartParameter {
  explicit EpisodeFinishedStateParameter(std::string episodeId = "e1")
      : StartParameter(UIStateCanvas::Canvas, true), episodeId(std::move(episodeId)) {}

  std::string episodeId;
};

// A chapter of the story is complete, and pays. Its closing dialogue follows.
class EpisodeFinishedState
    : public SolitaireState<EpisodeFinishedStateConnector, EpisodeFinishedStateParameter> {
  COMPONENT(EpisodeFinishedState,
      SolitaireState<EpisodeFinishedStateConnector, EpisodeFinishedStateParameter>)

 private:
  void Fill(EpisodeFinishedStateConnector& ui) override;
  void ShowRewards(EpisodeFinishedStateConnector& ui);
  void ClaimRewards();
  void GoOn();

  std::vector<RewardWrapper> rewards;
  bool isClaimed = false;
};
