/*
 * Appends the default managers one after another and returns the list that these calls have
 * filled.
 */
#include "screens/AutoManagersContainer.h"

#include "model/TranslationsManager.h"
#include "net/ConnectionInfoManager.h"
#include "net/StatsManager.h"
#include "screens/CanvasManager.h"
#include "screens/StateMachineManager.h"

DESCRIBE(AutoManagersContainer, gamename)

std::vector<Ref<Manager>> AutoManagersContainer::AppendDefaultManagers() {
  std::vector<Ref<Manager>> added;
  auto* connection = AppendIfNotPresent<ConnectionInfoManager>(added, 0);
  // Only a connection manager that the call hands back gets the game's name; null is passed over.
  if (connection) connection->gameName = gamename;
  AppendIfNotPresent<StatsManager>(added, 1);
  AppendIfNotPresent<TranslationsManager>(added, 2);
  AppendIfNotPresent<CanvasManager>(added, 3);
  AppendIfNotPresent<StateMachineManager>(added, 4);
  return added;
}
