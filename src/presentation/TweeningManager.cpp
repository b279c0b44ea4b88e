/*
 * Plays the movements on screens, mostly by handing an object, a target and a callback to the set
 * assigned to that kind of movement. Validate checks the references that the flights of cards and
 * the camera rely on, and Init selects the plain set for cards that go to the pile. The lose panel
 * is the one case here with state between calls: TakeLosePanel has to come before the panel goes
 * up or down. Generic moves, the fading coin text and the camera's size bypass the sets and start
 * their tweens directly.
 */
#include "presentation/TweeningManager.h"

#include <stdexcept>

#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/GameEvent.h"
#include "framework/PositionVariables.h"
#include "levels/TaloonSetup.h"
#include "presentation/TweenIntervalsConfig.h"

DESCRIBE(TweeningManager, intervals, boardSetEvent, taloonSetup, taloonToPileSet, taloonEndSet,
    taloonSpawnConfigWrapper, taloonSet, pileToTaloonSet, pileToBoardSet, boardToPileSet,
    boardToPileSetRope, boardToPileSetWind, boardDigSet, boardCutCardSet, boardLoseBlowSet,
    rewardToTaloonSet, windBoosterSet, unshuffledToStack, unsshuffledToSides, shufflingToStack,
    spawnConfigWrappers, backgroundZoomInSet, backgroundZoomOutSet, coinsValueEffectSet,
    taskStartSet, sagaStarSet, taskIconSet, itemsBoughtSet, streakConfigSet, specialItemSet,
    cameraSet, boosterStartSet, boosterHideSet, rewardPosition, cardPositions, pilePosition,
    taloonPosition, pursePosition, StartMoveRoutines, StopMoveRoutines)

void TweeningManager::Validate() const {
  // The whole table is worked out before the first entry is looked at. An entry that reaches into
  // a set must therefore test that set itself, even if an earlier entry has done so.
  const std::pair<bool, const char*> needed[] = {
      {bool(intervals), "Intervals are not assigned"},
      {bool(boardSetEvent), "Board set event is not assigned"},
      {bool(taloonSetup), "Taloon setup is not assigned"},
      {bool(taloonSpawnConfigWrapper.set), "Talon spawn config wrapper is not assigned"},
      {taloonToPileSet && taloonEndSet && taloonSet && pileToTaloonSet && pileToBoardSet &&
              boardToPileSet && boardToPileSetRope && boardLoseBlowSet && rewardToTaloonSet,
          "A flight of cards is not assigned"},
      {cameraSet && cameraSet->moveConfig && boardLoseBlowSet && boardLoseBlowSet->moveConfig &&
              taloonEndSet && taloonEndSet->fadeConfig,
          "The camera, lost cards or the talon's coins have no time to leave"},
      {boardCutCardSet && dynamic_cast<SplineMoveConfig*>(boardCutCardSet->moveConfig.get()),
          "Cut cards need a SplineMoveConfig to fall"},
      {spawnConfigWrappers.size() == 8, "Cards need to know how they fly in from eight sides"},
      {pilePosition && taloonPosition && pursePosition && rewardPosition && cardPositions,
          "A position is not assigned"},
  };
  for (const auto& [isThere, message] : needed) {
    if (!isThere) throw std::runtime_error(message);
  }
}

// MoveBoardcardToPile picks the set anew at each call, so this is just the value until the first
// one.
void TweeningManager::Init() { currentBoardToPileSet = boardToPileSet; }

const CardSpawnConfigWrapper& TweeningManager::GetSpawnConfigWrapper(
    CardSpawnPosition spawnPosition) const {
  // Cards that name no side come from above.
  const size_t side = static_cast<size_t>(spawnPosition);
  // With the eight entries that Validate demands, sides 0 to 7 get their own entry and a value of
  // 8 or more gets entry 0.
  return spawnConfigWrappers.at(side < spawnConfigWrappers.size() ? side : 0);
}

// ---- Screens

void TweeningManager::MoveTaskStar(SceneObject& effectObj, Vec3 pos, Action callback) {
  // The empty third argument means no destination for a turn. A rotate step in the set would still
  // run, just without one.
  taskStartSet->Run(effectObj, pos, {}, std::move(callback));
}
void TweeningManager::MoveSagaStar(SceneObject& effectObj, Vec3 pos, Action callback) {
  sagaStarSet->Run(effectObj, pos, {}, std::move(callback));
}
void TweeningManager::MoveSpecialItemToPanel(SceneObject& obj, Vec3 pos, Action callback) {
  // Shares its set with MoveSagaStar, so a change to that set alters both flights.
  sagaStarSet->Run(obj, pos, {}, std::move(callback));
}
void TweeningManager::MoveBoosterBoughtIcon(SceneObject& effectObj, Vec3 pos, Action callback) {
  itemsBoughtSet->Run(effectObj, pos, {}, std::move(callback));
}
void TweeningManager::MoveTaskIcon(SceneObject& iconObj, Vec3 pos, Action callback) {
  taskIconSet->Run(iconObj, pos, {}, std::move(callback));
}
void TweeningManager::TweenStreakSymbol(SceneObject& source, Vec3 targetPosition, Action callback) {
  streakConfigSet->Run(source, targetPosition, {}, std::move(callback));
}
void TweeningManager::MoveSpecialItemToPurse(SceneObject& obj, Action callback) {
  specialItemSet->Run(obj, pursePosition->value, {}, std::move(callback));
}

void TweeningManager::TweenBoostUp(SceneObject& card, Vec3 pos, Action callback) {
  boosterStartSet->Run(card, pos, {}, std::move(callback));
}
void TweeningManager::TweenBoostDown(SceneObject& card, Vec3 pos, Action callback) {
  boosterHideSet->Run(card, pos, {}, std::move(callback));
}

// Stores the place to which TweenLosePanelDown returns, so the panel must stand at its resting
// place now. Taken while raised, it would come back down only to the raised place.
void TweeningManager::TakeLosePanel(SceneObject& panel) {
  losePanel = panel;
  losePanelOrgPos = panel.WorldPosition();
}
void TweeningManager::TweenLosePanelUp(Action callback) {
  // Only the height changes: a panel at (2, -9, 1) with the talon at y -3 goes to (2, -3, 1).
  const Vec3 now = losePanel->WorldPosition();
  MoveGenericObject(*losePanel, {now.x, taloonPosition->value.y, now.z}, std::move(callback));
}
void TweeningManager::TweenLosePanelDown(Action callback) {
  MoveGenericObject(*losePanel, losePanelOrgPos, std::move(callback));
}
void TweeningManager::MoveGenericObject(SceneObject& obj, Vec3 pos, Action callback) {
  // No set is involved, so no blockInputType applies and the time is half a second for every
  // caller.
  MoveTo(obj, pos, {.seconds = 0.5f}, std::move(callback));
}

void TweeningManager::MoveCoinsValueEffect(SceneObject& effectObj, Action callback) {
  // The callback belongs to this set, not to the fade below, which takes its own second. With a
  // shorter first step the callback runs while the text can still be seen.
  coinsValueEffectSet->Run(
      effectObj, effectObj.WorldPosition() + Vec3(0, 1, 0), {}, std::move(callback));
  const Ref<Text> text = effectObj.Get<Text>();
  ChangeValue(effectObj, 1, 0,
      Callback<float>(*text,
          [text](float alpha) {
            // Sets the whole colour, so the text turns white whatever it was before.
            text->color = {1, 1, 1, alpha};
          }),
      {.seconds = 1});
}

void TweeningManager::ZoomInBackground(Widget* background) {
  // Run gets no destination, so a move step in this set would be skipped; the zoom has to come
  // from the other steps.
  if (background) backgroundZoomInSet->Run(background->Owner());
}
void TweeningManager::ZoomOutBackground(Widget* background) {
  if (background) backgroundZoomOutSet->Run(background->Owner());
}

void TweeningManager::MoveCamera(SceneObject& cameraObj, Vec3 pos, float originalSize,
    float targetSize, TweenEaseType type, Callback<float> onChangeSize, Action callback) {
  cameraSet->Run(cameraObj, pos, {}, std::move(callback));
  // Takes its time from the move step, so that size and place finish together, though each has its
  // own easing. Validate guarantees that this step is there.
  ChangeValue(cameraObj, originalSize, targetSize, std::move(onChangeSize),
      {.seconds = cameraSet->moveConfig->time, .ease = type});
}
