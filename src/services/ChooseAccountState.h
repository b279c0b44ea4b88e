#pragma once

#include "screens/UIConnectedState.h"
#include "services/AccountSlot.h"

struct ChooseAccountStateParam : StartParameter {
  using StartParameter::StartParameter;

  AccountSlot::AccountSlotParams current;    // of this device
  AccountSlot::AccountSlotParams connected;  // that the player's Play Games account leads to
};

class ChooseAccountStateConnector : public UIConnector {
  COMPONENT(ChooseAccountStateConnector, UIConnector)

 public:
  Ref<AccountSlot> current, detected;
};

// The player has two gardens, and keeps one.
class ChooseAccountState
    : public SolitaireState<ChooseAccountStateConnector, ChooseAccountStateParam> {
  COMPONENT(
      ChooseAccountState, SolitaireState<ChooseAccountStateConnector, ChooseAccountStateParam>)

 public:
  StartParameterPtr Sample() override;

 private:
  void Fill(ChooseAccountStateConnector& ui) override;
  void LeaveProgress();
  void RestoreProgress();
};
