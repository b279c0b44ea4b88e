#include "player/SolitaireEventsSender.h"

#include "engine/App.h"
#include "engine/Preferences.h"
#include "game/MinigameManager.h"
#include "net/NetworkManager.h"

DESCRIBE(SolitaireEventsSender, OnPlayerInitialization, SendStartupFunnelEvent)

void SolitaireEventsSender::SendStartupFunnelEvent(const std::string& step) {
  constexpr int levelsOfBeginner = 2;
  Preferences& stored = App::Current().preferences();
  if (stored.GetInt(step) != 0 || Get<MinigameManager>()->levelProgress >= levelsOfBeginner) return;
  stored.SetInt(step, 1);
  Get<NetworkManager>()->SendStartUpFunnelEvent(step);
}
