#pragma once

#include <vector>

#include "engine/Component.h"
#include "protocol/MessageTypes.h"

class LeagueButton;
class LeagueConfig;
class StarsPanel;

// What the garden shows of competitions: the button of the one that runs or has just ended, and a
// counter for what the player collects. It invites him when a new one has begun, and notices when
// its time is over.
class LeaguesOnHub : public Component {
  COMPONENT(LeaguesOnHub, Component)

 public:
  void PrepareAvaliableLeague();  // when the garden opens, and by its events

 private:
  void OnStart() override;
  void Update() override;

  void HandleAvaliableLeague();
  void HandleRanksButton();
  bool CheckIfLeagueButtonShouldBeVisible() const;  // for a while after the end
  void ChangeUIForCurrentLeague(const LeagueConfig& config);
  void SetLeaguePanel(const LeagueConfig& config);
  void OnLeagueDataPrepared(const messages::GetRankResponse& answer);
  void OpenLeaderboardWindow();

  std::vector<Ref<LeagueButton>> leagueButtons;
  Ref<LeagueButton> activeLeagueButton;
  Ref<StarsPanel> leaguePanel;
};
