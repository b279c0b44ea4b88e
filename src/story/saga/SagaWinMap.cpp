/*
 * Plays a win on the map: the stars fly in, the way opens and the player moves on. Until then
 * GetNode hands out altered copies of the nodes, so that the map still looks as it did before the
 * win. LandStar counts arrivals in landedStars, and ShowWinCO waits for that count before it sets
 * isWayOpen and refreshes the scroll.
 */
#include "story/saga/SagaWinMap.h"

#include <stdexcept>

#include "framework/PositionVariables.h"
#include "presentation/ScreenEffectsManager.h"
#include "sound/AudioManager.h"
#include "story/saga/SagaMapElementIcon.h"

DESCRIBE(SagaWinMap, winStarAnchors, sagaStarsPositions, InstantiateSagaStars)

static const SagaManager& Won() { return *Manager::Get<SagaManager>(); }

void SagaWinMap::OnStart() {
  wonPlace = Won().previousIndexOfScroll();
  openedPlace = Won().IsOnTopOfSaga() ? Won().topSagaNodeIndex : wonPlace;
  // GetNode reads both places, so they are set first. The scroll is moved afterwards because
  // Initialize centres it on the won level's hill.
  Initialize(false);
  // Both are seen: two places lie on each hill.
  sagaScroll->SetMiddleScreen(static_cast<float>(wonPlace + openedPlace) / 4 - 0.25f);
}

std::optional<SagaNode> SagaWinMap::GetNode(int place) const {
  std::optional<SagaNode> node = SagaMap::GetNode(place);
  if (!node) return node;
  // Stars that have landed are added here so that a refresh doesn't wipe them out again.
  if (place == wonPlace) node->stars += landedStars;
  // Places count from the top, so what was opened lies before the won place: with 6 won and 4
  // opened, 4 and 5 stay locked for now. If both are the same, nothing is held back.
  if (!isWayOpen && place >= openedPlace && place < wonPlace) {
    node->wheelLockedType = SagaWheelType::Locked;
    if (node->sagaNodeType == SagaNodeType::LevelUnlocked) {
      node->sagaNodeType = SagaNodeType::LevelLocked;
    }
  }
  return node;
}

// ---- The new stars fly from the window to the map

SagaUnlockedMapElementIcon& SagaWinMap::WonLevel() const {
  for (const auto& icon : Owner().FindAllBelow<SagaUnlockedMapElementIcon>()) {
    if (icon->Level() == Won().sagaNodes.at(wonPlace).levelNumber) return *icon;
  }
  throw std::logic_error("The level that was won is out of the map's sight");
}

void SagaWinMap::InstantiateSagaStars() { ShowWinCO(); }

Routine SagaWinMap::ShowWinCO() {
  constexpr double secondsToLook = 0.4;
  co_await Seconds(secondsToLook);
  FlyStars();
  // With no new stars this holds from the start.
  co_await Until([this] { return landedStars == Won().currentStarsDifference; });
  co_await Seconds(secondsToLook);

  isWayOpen = true;
  // The places stay the same, so their elements treat this as a change before the player's eyes
  // and play the opening.
  sagaScroll->Refresh(howManySlots());
  if (openedPlace != wonPlace) Manager::Get<AudioManager>()->PlaySound("mains_saga_level_open");
  co_await Seconds(secondsToLook);
  MoveAvatar(Won().sagaNodes.at(wonPlace).levelNumber + 1);
  co_await Seconds(2 * secondsToLook);
  sagaScroll->SubtleScroll();
}

void SagaWinMap::FlyStars() {
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  sagaStarsPositions->value.clear();
  for (int star = 0; star < static_cast<int>(winStarAnchors.size()); ++star) {
    sagaStarsPositions->value.push_back(WonLevel().StarPosition(star));
  }
  const int known = Won().previouslyCollectedStars;
  // With 1 star known and 2 new ones, stars 1 and 2 fly.
  for (int star = known; star < known + Won().currentStarsDifference; ++star) {
    effects.InstatniateSagaStarEffect(*winStarAnchors.at(star));
  }
  effects.MoveSagaStars(false, known, Do(&SagaWinMap::LandStar));
}

void SagaWinMap::LandStar(int star) {
  WonLevel().ShineStarAtIndex(star);
  ++landedStars;
}

void SagaWinMap::OnDisable() {
  if (ScreenEffectsManager* effects = Manager::Get<ScreenEffectsManager>()) {
    effects->FadeSagaStars();
  }
}
