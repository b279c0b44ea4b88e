#pragma once

#include <vector>

#include "screens/UIConnectedState.h"

class Reward;
class RewardSlot;

// Every level is won: the player may begin anew when the story ends.
class EraseAccountInfoState : public SolitaireState<> {
  COMPONENT(EraseAccountInfoState, SolitaireState<>)
};

class EraseAccountStateConnector : public UIConnector {
  COMPONENT(EraseAccountStateConnector, UIConnector)

 public:
  std::vector<Ref<Reward>> rewards;         // what the player may have
  std::vector<Ref<RewardSlot>> belongings;  // one for each of them: how much there is
};

// Shows what a player loses who begins anew, and does it.
class EraseAccountState : public SolitaireState<EraseAccountStateConnector> {
  COMPONENT(EraseAccountState, SolitaireState<EraseAccountStateConnector>)

  void Fill(EraseAccountStateConnector& ui) override;
  void Erase();
};
