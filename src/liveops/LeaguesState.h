#pragma once

#include "engine/Hold.h"
#include "screens/UIConnectedState.h"

class LeagueConfig;
class LeagueLeaderboardSlot;
struct LeagueLeaderboardSlotData;
class ScrollView;
class Text;
class TransformVariable;

// Whose table is shown: that of the running competition, or of the last one.
struct LeaguesStateParam : StartParameter {
  using StartParameter::StartParameter;

  Ref<LeagueConfig> config;
};

// The table shows everybody when the player is among the best; else his own row stands below it.
class LeaguesStateConnector : public UIConnector {
  COMPONENT(LeaguesStateConnector, UIConnector)

 public:
  void InitSlots(const std::vector<LeagueLeaderboardSlotData>& rows);

  Ref<Text> timer, tournamentGoalDescription;
  Ref<SceneObject> tournamentGoal;                    // names what counts
  Ref<SceneObject> playButtonParent;                  // where the garden's play button stands
  Ref<TransformVariable> playButtonTranformVariable;  // that button

 private:
  Ref<Template> slotTemplate;
  Ref<LeagueLeaderboardSlot> playerSlot;
  Ref<SceneObject> bigList, smallList;  // everybody, or those above the player's own row
  Ref<SceneObject> bigSlotsParent, smallSlotsParent;
  std::vector<Ref<SceneObject>> besidesPlayerSlot;  // shown with it
  std::vector<Ref<SceneObject>> slots;
};

// The table of a competition, from which the player can go right into a level.
class LeaguesState : public SolitaireState<LeaguesStateConnector, LeaguesStateParam>,
                     public IClosableUIState {
  COMPONENT(LeaguesState, SolitaireState<LeaguesStateConnector, LeaguesStateParam>)

 public:
  void ShowRows();  // there are new ones

  void UpdateState() override;
  void UnfreezeState() override;
  void FinishState() override;
  void CloseStateOnSystemButton() override { Close(); }
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next competition has its own
  StartParameterPtr Sample() override;

 private:
  void Fill(LeaguesStateConnector& ui) override;
  void BorrowPlayButton();
  void PlayFromHub();
  void OpenHelp() { LeaveFor("HelpState"); }

  Hold borrowedPlayButton;
};
