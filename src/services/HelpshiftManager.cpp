/*
 * Writes support letters by opening a mailto address with subject and footer filled in. ShowFAQs
 * adds device, system, language and payer to what SendEmail sends, and a matching link leads to
 * ShowFAQs too.
 */
#include "services/HelpshiftManager.h"

#include <fmt/format.h>
#include <sys/utsname.h>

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
static void OpenLetter(const std::string& more) {
  // The empty lines leave room above the footer for the player's own words.
  const std::string footer =
      "\r\n\r\n\r\n" + Translate("support.email.body") + "\r\nPlayerID: " + PlayerId::GetId() +
      "\r\nGame Version: " + RuntimePlayerSettings::AppVersion() + "v" + more;
  // Subject and body are escaped, since a line break or an "&" in them would break the address.
  OpenWebPage("mailto:" + ModelManager::GetModule<SupportEmailModule>()->GetSupportEmail() +
              "?subject=" + EscapedForAddress(Translate("support.email.subject")) +
              "&body=" + EscapedForAddress(footer));
}

void HelpshiftManager::SendEmail() { OpenLetter(""); }

void HelpshiftManager::ShowFAQs() {
  // Zeroed first, so the names are empty texts if uname fails.
  utsname system{};
  uname(&system);
  OpenLetter(fmt::format("\r\nDevice: {}\r\nPlatform: {}\r\nLanguage: {}\r\nPayer: {}",
      system.machine, system.sysname, NameOf(Get<TranslationsManager>()->currentLanguage),
      isPayer ? "yes" : "no"));
}
