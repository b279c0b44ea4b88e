/*
 * Lets the reporters measure each frame and sends what is due while the player is logged in.
 * Entries put into the queue take another way: they wait there until SendAll is called.
 */
#include "net/StatsManager.h"

#include "engine/App.h"
#include "engine/Log.h"
#include "net/FPSStatReporter.h"
#include "net/NetworkManager.h"

DESCRIBE(StatsManager)

void StatsManager::Init() {
  statsQueue.clear();
  reporters.clear();
  AddReporter(std::make_unique<FPSStatReporter>(*this));
}

void StatsManager::AddReporter(std::unique_ptr<StatReporter> reporter) {
  reporters.push_back(std::move(reporter));
}

void StatsManager::Update() {
  for (const auto& reporter : reporters) {
    // Called before the login is checked, so that measuring goes on without a line.
    const bool isDue = reporter->UpdateAndCheck();
    if (isDue && Get<NetworkManager>()->isLogged) reporter->GetStat()->Send();
  }
}

void StatsManager::SendAll() {
  if (App::Current().instant) return;
  while (!statsQueue.empty()) {
    Log("send");
    // Taken out before it is sent, so Send may enqueue further entries; this loop sends those too.
    const std::unique_ptr<Stat> oldest = std::move(statsQueue.front());
    statsQueue.pop_front();
    oldest->Send();
  }
}
