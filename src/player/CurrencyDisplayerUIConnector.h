#pragma once

#include "screens/UIConnector.h"

class CreditsPanel;
class Template;

// The base of connectors whose screen shows the player's coins: the counter is made when it is
// first asked for, below its anchor.
class CurrencyDisplayerUIConnector : public UIConnector {
  COMPONENT(CurrencyDisplayerUIConnector, UIConnector)

 public:
  CreditsPanel& creditsPanelInstance();
  void OnCurrencyChange(int coinsAmount, float time, bool showValue);

  Ref<SceneObject> creditsPanelAnchor;
  Ref<Template> creditsPanelTemplate;

 private:
  Ref<CreditsPanel> _creditsPanelInstance;
};
