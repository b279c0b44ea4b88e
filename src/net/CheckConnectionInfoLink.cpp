/*
 * Destroys the owning object at its creation unless the home address contains "dev" anywhere,
 * "devs" included.
 */
#include "net/CheckConnectionInfoLink.h"

#include "engine/SceneObject.h"
#include "net/ConnectionInfoManager.h"

DESCRIBE(CheckConnectionInfoLink)

void CheckConnectionInfoLink::OnCreate() {
  const std::string url = Manager::Get<ConnectionInfoManager>()->homeURL();
  if (url.find("dev") == std::string::npos) Owner().Destroy();
}
