#pragma once

#include <string>
#include <vector>

#include "mechanics/Reward.h"
#include "player/CreditsScreen.h"

class Text;
class Vector3Variable;

class EpisodeFinishedStateConnector : public UIConnector {
  COMPONENT(EpisodeFinishedStateConnector, UIConnector)

 public:
  Ref<Text> titleText, descriptionText, claimText;
  Ref<CreditsPanel> creditsPanel;
  std::vector<Ref<SceneObject>> rewardObjects;  // the main one first
  Ref<Vector3Variable> coinsSpawnPosition;      // coins burst out there
  float rewardShowTime = 1.5f;                  // seconds from the claim until the screen leaves
};

struct EpisodeFinishedStateParameter : StartParameter {
  explicit EpisodeFinishedStateParameter(std::string episodeId = "e1")
      : StartParameter(UIStateCanvas::Canvas, true), episodeId(std::move(episodeId)) {}

  std::string episodeId;
};

// A chapter of the story is complete, and pays. Its closing dialogue follows.
class EpisodeFinishedState
    : public CreditsScreen<EpisodeFinishedStateConnector, EpisodeFinishedStateParameter> {
  COMPONENT(EpisodeFinishedState,
      CreditsScreen<EpisodeFinishedStateConnector, EpisodeFinishedStateParameter>)

 private:
  void Fill(EpisodeFinishedStateConnector& ui) override;
  void ShowRewards(EpisodeFinishedStateConnector& ui);
  void ClaimRewards();
  void GoOn();

  std::vector<RewardWrapper> rewards;
  bool isClaimed = false;
};
