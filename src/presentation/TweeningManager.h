#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/Hold.h"
#include "engine/Routine.h"
#include "engine/Timer.h"
#include "framework/Manager.h"
#include "game/GameState.h"
#include "presentation/TalonCardToTween.h"

class BoardCard;
class GameEvent;
class TaloonSetup;
class TweenIntervalsConfig;
class Vector3ArrayVariable;
class Vector3Variable;
class Widget;

// Cards that lie on each other.
struct CardStack {
  Vec3 position{0}, rotation{0};  // of the lowest, in the world and in degrees
  Vec3 offset{0};                 // from each to the next
};

// All flights of cards, coins and stars: one operation a kind of flight, each played by a set of
// steps that a designer has made. A callback runs when the set's first step ends; while the bot
// plays, everything lands inside the call.
//
// The talon's list has its top card last; a place in the talon counts from the top, 0 is the top's.
class TweeningManager : public Manager {
  COMPONENT(TweeningManager, Manager)

 public:
  void Init() override;

  // ---- The talon
  void StartMoveRoutines();  // while a level is played, shifts and reward flights are served
  void StopMoveRoutines();
  void MoveTaloonAtStart(const std::vector<Ref<BoardCard>>& taloon);
  void MoveTaloonForward(const std::vector<Ref<BoardCard>>& taloon, int count, int index);
  void MoveTaloonBackwords(const std::vector<Ref<BoardCard>>& taloon, int count, int index);
  void MoveFromTaloonToPile(BoardCard& card, Action callback);
  void MoveFromPileToTaloon(BoardCard& card, Action callback);
  void MoveRewardCardBack(BoardCard& card, Action callback);
  Routine SettleTalonCO();  // puts its cards in their places, when none flies any more

  // Reward cards fly one after the other, with so many seconds in between.
  void MoveCardToTalon(BoardCard& card, int index, Vec3 startPosition, float interval,
      Action callback = {}, Ref<TweeningConfigsSet> set = {});

  Routine MoveTalonCardOnEndCO(
      std::vector<Ref<BoardCard>> taloonCards, std::vector<int> cardScores);
  void PlayCurrencyAnimationOnCollect(BoardCard& card, int score);

  // ---- The board
  void MoveNewCardToBoard(std::vector<Ref<BoardCard>> boardCards);
  void MoveBoardcardToPile(BoardCard& card, bool isRoped, Action callback);
  void ResetBoardToPileSet() { currentBoardToPileSet = boardToPileSet; }
  void MoveFromPileToBoard(BoardCard& card, Vec3 pos, Vec3 rot, Action callback);
  void ShakeCard(BoardCard& card, bool missed);
  void BlowLoseCards(Action callback);
  Vec3 GetCardLosePosition(const BoardCard& card) const;
  void MoveCutCard(SceneObject& obj, Vec3 startControlPos, Action callback);
  void MoveDigCard(BoardCard& card, Action callback);
  void MoveRewardCardTooPile(BoardCard& card, Vec3 pos, Action callback);
  // The callback runs when it has reached the other card, from which it whirls away. The lock ends
  // when it has come to rest.
  void StrikeCard(BoardCard& card, BoardCard& targetCard, Action callback, Hold lock);
  void RunWindCard(SceneObject& windInstance, Vec3 destinationPosition, Action callback);

  // ---- Shuffling, as a hand does it: all into one stack, which is parted and put together again.
  // The callback of the first runs at once, the others when the last card has landed.
  void MoveUnshuffledCardsToCenter(
      const std::vector<Ref<BoardCard>>& cards, const CardStack& stack, Action callback = {});
  Routine MoveUnshuffledCardsToSides(
      std::vector<Ref<BoardCard>> cards, CardStack left, CardStack right, Action callback = {});
  Routine MoveShuffledCardsToStack(
      std::vector<Ref<BoardCard>> cards, CardStack stack, Action callback = {});
  void MoveScissors(SceneObject& scissors);  // out of the picture

  const CardSpawnConfigWrapper& GetSpawnConfigWrapper(CardSpawnPosition spawnPosition) const;

  // ---- Screens
  void MoveTaskStar(SceneObject& effectObj, Vec3 pos, Action callback = {});
  void MoveSagaStar(SceneObject& effectObj, Vec3 pos, Action callback = {});
  void MoveSpecialItemToPanel(SceneObject& obj, Vec3 pos, Action callback = {});
  void MoveBoosterBoughtIcon(SceneObject& effectObj, Vec3 pos, Action callback = {});
  void MoveTaskIcon(SceneObject& iconObj, Vec3 pos, Action callback = {});
  void TweenStreakSymbol(SceneObject& source, Vec3 targetPosition, Action callback = {});
  void MoveSpecialItemToPurse(SceneObject& obj, Action callback = {});
  void MoveCoinsValueEffect(SceneObject& effectObj, Action callback = {});
  void TweenBoostUp(SceneObject& card, Vec3 pos, Action callback = {});
  void TweenBoostDown(SceneObject& card, Vec3 pos, Action callback = {});
  void TakeLosePanel(SceneObject& panel);         // of the level screen, as it stands there
  void TweenLosePanelUp(Action callback = {});    // to the height of the talon
  void TweenLosePanelDown(Action callback = {});  // back to its place
  void MoveGenericObject(SceneObject& obj, Vec3 pos, Action callback = {});
  void ZoomInBackground(Widget* background);
  void ZoomOutBackground(Widget* background);
  void MoveCamera(SceneObject& cameraObj, Vec3 pos, float originalSize, float targetSize,
      TweenEaseType type, Callback<float> onChangeSize, Action callback);

  CardSpawnConfigWrapper taloonSpawnConfigWrapper;  // talon cards at the start
  Ref<TweenIntervalsConfig> intervals;
  Ref<Vector3Variable> pilePosition, taloonPosition, pursePosition, rewardPosition;

 private:
  void Validate() const override;

  struct Shift {
    int index, count;  // from which place on, by how many places
  };

  Vec3 TalonPlace(int index) const;
  void AddShift(const std::vector<Ref<BoardCard>>& taloon, Shift shift);
  void MoveTalon();
  void MoveNextCard();
  Routine MoveTaloonAtStartCO(std::vector<Ref<BoardCard>> taloon);
  Routine FlyRewardCO();
  void SkipRewardFlight(BoardCard& card);
  Routine ExpandTheTalonCO();
  bool IsTalonStill() const;  // nothing flies to it or from it
  void EndReward();           // the game goes on
  void LiftCoins(SceneObject& object, BoardCard& card, int score);

  Routine MoveNewCardToBoardCO(std::vector<Ref<BoardCard>> boardCards);
  void TellBoardIsSet();
  Routine BlowLoseCardsCO(Action callback);
  Routine ForgetMissCO(Ref<BoardCard> card);

  Ref<GameEvent> boardSetEvent;  // talon and board are laid out
  Ref<TaloonSetup> taloonSetup;
  Ref<Vector3ArrayVariable> cardPositions;  // where the board cards belong, in their order

  // Flights of cards
  Ref<TweeningConfigsSet> taloonToPileSet, taloonEndSet, taloonSet, pileToTaloonSet, pileToBoardSet,
      boardToPileSet, boardToPileSetRope, boardToPileSetWind, boardDigSet, boardCutCardSet,
      boardLoseBlowSet, rewardToTaloonSet, windBoosterSet, unshuffledToStack, unsshuffledToSides,
      shufflingToStack;
  std::vector<CardSpawnConfigWrapper> spawnConfigWrappers;  // by CardSpawnPosition, without Center

  // Flights on screens
  Ref<TweeningConfigsSet> backgroundZoomInSet, backgroundZoomOutSet, coinsValueEffectSet,
      taskStartSet, sagaStarSet, taskIconSet, itemsBoughtSet, streakConfigSet, specialItemSet,
      cameraSet, boosterStartSet, boosterHideSet;

  Ref<SceneObject> losePanel;
  Vec3 losePanelOrgPos{0};

  Ref<TweeningConfigsSet> currentBoardToPileSet;
  std::vector<Ref<BoardCard>> taloonCards;  // as given with the latest shift
  std::deque<Shift> talonMoveAtIndex;
  std::deque<TalonCardToTween> rewardFlyingCards;
  HoldCounter rewardFlights;  // meanwhile the talon's cards wait with their shifts
  bool isMoving = false;      // a reward card has just started
  bool mustSettle = false;    // the talon, as soon as it has moved up for all cards drawn meanwhile
  bool isTaloonSetUp = false, isBoardSetUp = false, wasBoardSetUpEventRaised = false;
  Timer shiftTimer, rewardTimer;
};
