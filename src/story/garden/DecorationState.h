#pragma once

#include "screens/UIConnectedState.h"

class DecorationTray;
class RuntimeGardenElement;

class DecorationStateConnector : public UIConnector {
  COMPONENT(DecorationStateConnector, UIConnector)

 public:
  Ref<DecorationTray> tray;
};

struct DecorationStateParam : StartParameter {
  explicit DecorationStateParam(Ref<RuntimeGardenElement> element = {})
      : runtimeGardenElement(element) {}

  Ref<RuntimeGardenElement> runtimeGardenElement;
};

// The player changes the look of a thing in his garden, as often as he likes.
class DecorationState : public SolitaireState<DecorationStateConnector, DecorationStateParam> {
  COMPONENT(DecorationState, SolitaireState<DecorationStateConnector, DecorationStateParam>)

 public:
  void FinishState() override;
  StartParameterPtr Sample() override;

 private:
  void Fill(DecorationStateConnector& ui) override;
  void SelectDecoration(int look);
  void AcceptChoice();
  void CancelChoice();
  void Finish();

  Ref<RuntimeGardenElement> runtimeGardenElement;
  int initialDecorationElement = 0;  // its look when the screen opened
};
