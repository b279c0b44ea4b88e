/*
 * Holds an opened link in the application's legacy until the player is here, then hands it to the
 * first observer that matches. ProcessDeeplink also sets isPlayerHere, after which SaveDeeplink
 * lets new links act at once.
 */
#include "services/DeepLinkManager.h"

#include "engine/App.h"
#include "engine/Log.h"
#include "services/AppsFlyerManager.h"
#include "services/HelpshiftManager.h"
#include "services/TwelveTraitsManager.h"

DESCRIBE(DeepLinkManager, ProcessDeeplink)

static constexpr const char* openedLink = "opened link";  // outlives a restart

void DeepLinkManager::SaveDeeplink(const std::string& url) {
  // A newer link replaces one that still waits.
  App::Current().legacy[openedLink] = url;
  DeepLinkManager* links = Get<DeepLinkManager>();
  if (links && links->isPlayerHere) links->ProcessDeeplink();
}

void DeepLinkManager::ProcessDeeplink() {
  isPlayerHere = true;
  // Taking it out keeps it from acting twice.
  const auto opened = App::Current().legacy.extract(openedLink);
  if (!opened) return;
  const auto url = std::any_cast<std::string>(opened.mapped());
  Log("[DL] run from dl which is " + url);

  for (IDeeplinkObserver* observer : std::initializer_list<IDeeplinkObserver*>{
           Get<TwelveTraitsManager>(), Get<HelpshiftManager>(), Get<AppsFlyerManager>()}) {
    if (observer->IsMatch(url)) return observer->OnDeeplink(url);
  }
}
