/*
 * Switches two objects oppositely; a swap goes by the first's own flag.
 */
#include "services/ObjectSwaper.h"

DESCRIBE(ObjectSwaper, active, inactive)

void ObjectSwaper::Enable(bool enable) {
  active->SetActive(enable);
  inactive->SetActive(!enable);
}

void ObjectSwaper::Swap() { Enable(!active->IsActiveSelf()); }
