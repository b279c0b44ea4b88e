#include "services/HelpshiftManager.h"

#include "engine/WebPage.h"
#include "framework/PlayerId.h"
#include "framework/RuntimePlayerSettings.h"
#include "model/ModelManager.h"
#include "model/SupportEmailModule.h"
#include "model/TranslationsManager.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"

DESCRIBE(HelpshiftManager, SetPayer)

void HelpshiftManager::SetPayer(InitialData& data) { isPayer = data->ispayer(); }

// Whoever reads it needs to know who plays which game.
void HelpshiftManager::ShowFAQs() {
  const std::string footer = "\n\n" + Translate("support.email.body") +
                             "\nPlayerID: " + PlayerId::GetId() +
                             "\nGame Version: " + RuntimePlayerSettings::AppVersion() + "v\n";
  OpenWebPage("mailto:" + ModelManager::GetModule<SupportEmailModule>()->GetSupportEmail() +
              "?subject=" + EscapedForAddress(Translate("support.email.subject")) +
              "&body=" + EscapedForAddress(footer));
}
