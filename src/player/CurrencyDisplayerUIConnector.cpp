/*
 * Makes a coin panel from its template on first use, places it at its anchor, and passes balance
 * changes on to it.
 */
#include "player/CurrencyDisplayerUIConnector.h"

#include "engine/Content.h"
#include "engine/Widget.h"
#include "player/CreditsPanel.h"

DESCRIBE(CurrencyDisplayerUIConnector, creditsPanelAnchor, creditsPanelTemplate)

CreditsPanel& CurrencyDisplayerUIConnector::creditsPanelInstance() {
  // Later calls return the same panel, so its queue and shown number last from one change to the
  // next.
  if (!_creditsPanelInstance) {
    SceneObject& panel = creditsPanelTemplate->Instantiate(&*creditsPanelAnchor);
    panel.Get<Widget>().SetAnchoredPosition({0, 0});
    _creditsPanelInstance = panel.Get<CreditsPanel>();
  }
  return *_creditsPanelInstance;
}

void CurrencyDisplayerUIConnector::OnCurrencyChange(int coinsAmount, float time, bool showValue) {
  creditsPanelInstance().OnCurrencyChange(coinsAmount, time, showValue);
}
