#include "liveops/LeaguesManager.h"

#include "engine/App.h"
#include "engine/Preferences.h"
#include "game/MinigameManager.h"

DESCRIBE(LeaguesManager, ForgetAddedTrophies)

static constexpr const char* wasNameSetKey = "was.name.and.avatar.set";

bool LeaguesManager::WasNameSet() const {
  return App::Current().preferences().GetInt(wasNameSetKey) == 1;
}
void LeaguesManager::SetNameWasSet() { App::Current().preferences().SetInt(wasNameSetKey, 1); }

int LeaguesManager::GetLevelProgress() const {
  return Get<MinigameManager>()->GetLevelProgress() + 1;
}
