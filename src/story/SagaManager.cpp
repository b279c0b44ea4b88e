/*
 * Builds the map of levels and wheels as one list, top first, and keeps it in step with the chosen
 * level and the player's wins. The wheel levels have to be assigned before the stars arrive, since
 * the list is built from both. A win takes two steps: the stars obtained open the way at once, and
 * the server's answer then writes them into the map and moves the choice on.
 */
#include "story/SagaManager.h"

#include <algorithm>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "game/LevelEvents.h"
#include "game/MinigameManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/InitialData.h"
#include "player/LeagueStanding.h"
#include "player/SagaStanding.h"
#include "protocol/Messages.h"
#include "rules/LevelStars.h"

DESCRIBE(SagaManager, AssignWheelLevels, AskForSaga, OnStarsObtained)

// Kept only while the player goes back to a level that he has won before.
static constexpr const char* selectedLevelKey = "previously.selected.level.progress";

static bool IsSwitchedOn() { return ModelManager::GetModule<LevelsModule>()->IsSagaAvailable(); }

void SagaManager::Init() {
  NetworkManager::Hear<messages::FinishedLevelResponse>(
      Do([this](const messages::FinishedLevelResponse&) { UpdateSagaAfterTrueWin(); }));
  NetworkManager::Hear<messages::MiniGameProgressResponse>(
      Do([this](const messages::MiniGameProgressResponse&) { AskForSaga(); }));
}

// ---- At the start

void SagaManager::AssignWheelLevels(InitialData& data) {
  wheelLevels.clear();
  for (const int level : data->wheelslevels()) {
    // A level named twice would get two wheels: 5, 5, 10 would put both before level 5.
    if (std::ranges::find(wheelLevels, level) == wheelLevels.end()) wheelLevels.push_back(level);
  }
  UpdateStanding();
}

void SagaManager::AskForSaga() { Get<NetworkManager>()->GetSagaRequest(Do(&SagaManager::GetSaga)); }

void SagaManager::GetSaga(const messages::GetLevelsGradingResponse& answer) {
  sagaNodes.clear();
  if (IsSwitchedOn()) FillSagaNodes({answer.grading().begin(), answer.grading().end()});
  UpdateStanding();
}

// With four levels, wheels at 2, 6, 8 and progress 2, the loop adds levels 0 and 1 with their
// stars, a wheel that is Done, level 2 open with 0 stars and level 3 locked; the gate follows as
// level 4. Reversed, these six nodes have level 2 at index 2, which becomes topSagaNodeIndex.
void SagaManager::FillSagaNodes(const std::vector<int32_t>& grading) {
  const LevelsModule& levels = *ModelManager::GetModule<LevelsModule>();
  const int progress = TheLevel().levelProgress;
  const int placeableWheels = static_cast<int>(wheelLevels.size()) - 1;  // the last one is the end
  int wheel = 0, level = 0;
  while (!levels.GetLevelNameAt(level + 1).empty()) {
    if (wheel >= placeableWheels) LogError("MODEL ERROR WITH SAGA, NOT ENOUGH WHEELS FOR LEVELS");
    // The level isn't counted up here, so it follows its wheel in the next round. The wheels have
    // to ascend: one below the current level would hold up those behind it.
    if (wheel < placeableWheels && wheelLevels[wheel] == level) {
      const auto state = level > progress ? SagaWheelType::Locked : SagaWheelType::Done;
      sagaNodes.push_back({SagaNodeType::Wheel, level, 0, state});
      ++wheel;
      continue;
    }
    const auto type = level > progress ? SagaNodeType::LevelLocked : SagaNodeType::LevelUnlocked;
    const int stars = level < progress ? rules::GetLevelStars(grading, level + 1) : 0;
    sagaNodes.push_back({type, level, stars});
    ++level;
  }
  sagaNodes.push_back({SagaNodeType::Masters, level});
  // Each hill of the map has two places.
  if (sagaNodes.size() % 2 != 0) sagaNodes.push_back({SagaNodeType::LevelLocked, level + 1});

  std::ranges::reverse(sagaNodes);
  // Progress past the last level leads to the gate, not to the node that may fill up the last
  // hill.
  topSagaNodeIndex = FindLevelNode(std::min(progress, level));
}

int SagaManager::FindLevelNode(int level) const {
  // A wheel carries the number of the level behind it, so it is left out. Without a match the
  // result is the size of the list, which currentSagaNode turns into null.
  const auto isMeant = [level](const SagaNode& node) {
    return node.levelNumber == level && node.sagaNodeType != SagaNodeType::Wheel;
  };
  return static_cast<int>(std::ranges::find_if(sagaNodes, isMeant) - sagaNodes.begin());
}

// ---- The player's level

int SagaManager::selectedLevel() const { return TheLevel().GetLevelProgress(); }

const SagaNode* SagaManager::currentSagaNode() const {
  const size_t place = previousIndexOfScroll();
  return place < sagaNodes.size() ? &sagaNodes[place] : nullptr;
}

int SagaManager::previousIndexOfScroll() const { return FindLevelNode(selectedLevel()); }

int SagaManager::GetNumberOfStars() const {
  const SagaNode* node = currentSagaNode();
  return node ? node->stars : 0;
}

bool SagaManager::IsOnTopOfSaga() const {
  return !IsSagaAvailable() || selectedLevel() == TheLevel().levelProgress;
}

bool SagaManager::IsSelectedLevelFinishingLevel() const {
  const SagaNode* node = currentSagaNode();
  return node && node->sagaNodeType == SagaNodeType::Masters;
}

void SagaManager::SetCurrentSagaNode(const SagaNode& sagaNode) {
  if (!App::State<LeagueStanding>().hasOwnLevels) SelectLevel(sagaNode.levelNumber);
}

void SagaManager::SetSagaWithDevSettings(int currentLevelNode) { SelectLevel(currentLevelNode); }

void SagaManager::SelectLevel(int level) {
  Preferences& stored = App::Current().preferences();
  // At progress 10, choosing 4 stores 4, while 10 or more deletes the key, so no level counts as
  // replayed.
  if (level < TheLevel().levelProgress) {
    stored.SetInt(selectedLevelKey, level);
  } else {
    stored.DeleteKey(selectedLevelKey);
  }
  UpdateStanding();
}

void SagaManager::UpdateStanding() const {
  SagaStanding& standing = App::State<SagaStanding>();
  const Preferences& stored = App::Current().preferences();
  standing.hasMap = IsSagaAvailable();
  standing.replayedLevel.reset();
  // Asks for the switch and not for hasMap, so a stored choice counts before the map is filled.
  if (IsSwitchedOn() && stored.HasKey(selectedLevelKey)) {
    standing.replayedLevel = stored.GetInt(selectedLevelKey);
  }
  standing.stars = GetNumberOfStars();
}

// ---- He wins

void SagaManager::OnStarsObtained(StarsObtainedEvent& won) { UpdateSagaNode(won.stars); }

void SagaManager::UpdateSagaNode(int starsAmount) {
  const SagaNode* node = currentSagaNode();
  if (!node) return;
  // The node keeps its old stars until the server answers. With 1 before, a win of 3 gives 1 and 2
  // here; with 3 before, a win of 2 gives 3 and 0.
  previouslyCollectedStars = node->stars;
  currentStarsDifference = std::max(0, starsAmount - node->stars);
  untoldWin = {node->levelNumber, starsAmount};
  UnlockNextLevelNode(previousIndexOfScroll());
}

void SagaManager::UnlockNextLevelNode(int from) {
  // Smaller indices lie higher. Locked wheels on the way become Active, and the first place that
  // isn't a wheel ends the walk. Wheels that are Done stay so when an old level is won again.
  for (int place = from - 1; place >= 0; --place) {
    SagaNode& node = sagaNodes[place];
    if (node.sagaNodeType == SagaNodeType::Wheel) {
      if (node.wheelLockedType == SagaWheelType::Locked) {
        node.wheelLockedType = SagaWheelType::Active;
      }
      continue;
    }
    if (node.sagaNodeType == SagaNodeType::LevelLocked) {
      node.sagaNodeType = SagaNodeType::LevelUnlocked;
    }
    topSagaNodeIndex = std::min(topSagaNodeIndex, place);
    return;
  }
}

void SagaManager::UpdateSagaAfterTrueWin() {
  const std::optional<Win> win = std::exchange(untoldWin, {});
  if (!win) return;  // a lost level
  // Looked up by its level, since the list may have been built anew after the win.
  SagaNode& node = sagaNodes.at(FindLevelNode(win->level));
  node.stars = std::max(node.stars, win->stars);
  SelectLevel(win->level + 1);
}

void SagaManager::OnWheelSpinFinished() {
  for (SagaNode& node : sagaNodes) {
    if (node.wheelLockedType == SagaWheelType::Active) node.wheelLockedType = SagaWheelType::Done;
  }
}
