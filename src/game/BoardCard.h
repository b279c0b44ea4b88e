#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Action.h"
#include "engine/Graphic.h"
#include "engine/PointerEvents.h"
#include "engine/Routine.h"
#include "game/GameState.h"
#include "game/MonoCard.h"
#include "levels/deal/Card.h"

class Animator;
class Blanket;
class CardElement;
class CardMechanicsController;
class GameEvent;
class MinigameManager;
class Particles;
class Picture;
class ShakeEffect;
class SpecialMechanicsManager;
class Sprite;
class SpriteShadow;

// A card object of a running level: on the board, in the talon or on the pile, as its state says.
// It shows its face, turns over, and decides whether a tap reaches its kind, which holds the rules.
//
// Objects are pooled: ResetCard makes one ready for a new card. A card is in the manager's list of
// board cards exactly while it is on the board, and in that of revealed ones exactly while it is
// OnBoardRevealed. When A lies above B, B is listed below A.
class BoardCard : public MonoCard, public PointerEvents {
  COMPONENT(BoardCard, MonoCard)

 public:
  // ---- What it is and where
  void SetState(CardState state);
  bool IsOnBoard() const { return currentState <= CardState::OnBoardHidden; }
  bool IsUnderVine() const;
  bool isShuffable() const;
  void AssignElement(CardElement* element);
  CardElement* GetElement() const { return element; }
  int GetElementId() const;  // -1 for a card that no level file knows
  Card ToNewCard() const { return cardValues; }
  bool CheckIfCardIsSet() const;
  std::string ToString() const { return cardValues.ToString(); }
  float GetBoardValueForDynamicSystem();

  // ---- Its face
  void SetValues(CardColor color, CardValue value, const std::string& cardId);
  void SetVisualisation(CardColor color, CardValue value, bool);  // both flags change nothing
  void SetFrontFaceVisualisation(CardColor color, CardValue value, bool = false);
  void SetRandomVisualisation();  // once per reset
  void SetDisplacedCard(const Card& card);
  void InitBackfaceVisualisation();
  void SetSprite(Ref<Picture> sprite);

  // ---- Turning over
  void ResetCard() override;
  void InitCard();        // at the end of the deal
  void StartRevealing();  // after its delay, unless it is blocked
  void RevealCard();
  void Hide(bool force);
  void CardRevealed();  // it has turned face up
  void Unlock() override;

  // ---- What lies above and below
  void DetectOverlay() override;
  void DetectAndReveal();
  void RevealUnderCards();          // it has left the board
  void FlyHome(BoardPlace to);      // it was taken back: those below turn over at once
  void OnCardAppearOnBoard();       // it has landed there
  BoardPlace PlaceOnBoard() const;  // also while it is still on its way
  void ShovelInit();
  void InitCardBelowCards() { DetectOverlay(); }
  bool IsTop() const { return aboveCards.empty() && blanketsAbove.empty(); }
  bool LiesDirectlyOnBlanket();
  int GetCardsToRevealCount(bool includeVine);
  std::vector<Ref<BoardCard>> GetCardsToReveal(bool includeVine);  // those that it alone covers
  std::vector<Ref<BoardCard>> GetCardsToRevealForShovel(bool includeVine);
  void SetDepths();
  void SetStackDepth() { stackDepth = SetStackDepth(false, true); }
  void SetShovelStackDepth() { shovelStackDepth = SetStackDepth(true, false); }
  float SetStackDepth(bool hasToReveal, bool countPriority);  // both kinds of depth stand on it
  float GetStackDepth(bool shovel) const { return shovel ? shovelStackDepth : stackDepth; }
  void SetLowHighDetector();
  float GetHighestDetectorPos() const { return highestDetector; }
  float GetLowestDetectorPos() const { return lowestDetector; }
  void SetDelayForBelowCards(float seconds);

  // ---- How it looks
  void SetSpriteRenderersLayerAndOrder(int order, SortingLayer layer);
  void ResetSortingLayer() { SetSpriteRenderersLayerAndOrder(0, SortingLayer::Default); }
  int GetSpriteSortingOrder() const;
  void SetCollider(bool on);
  void EnableCollider() { SetCollider(true); }
  void DisableCollider() { SetCollider(false); }
  void FadeCard(float grey, float seconds);
  void FadeCardAlpha(float grey, float alpha, float seconds, Action callback = {});
  void Blink(bool loop);  // with loop, all other routines of the card end
  void ShakeOnWind();
  void Stop();        // wherever it was flying, and whatever it did on its way
  void OnShakeEnd();  // the shake clip has ended
  void PlayEffect(Ref<Particles> effect, bool inPlace);
  void PlayCurrencyAnimation(int coins, float, float);  // the last two change nothing
  SceneObject& LeaveCurrencyAnimation();                // it stays behind when the card flies away
  void OnLastStreakCardCollected();
  void ActivateShadow();
  void DeactivateOnBlanketShadow();
  void SetShadowBase(float z);
  void RetunToOriginalRotation();
  void DestroyObj();
  void SetVisible(bool visible);  // with its shadow
  bool IsVisible() const;
  SceneObject& GetRopeAnchorTransform() const { return *ropeAnchor; }

  // ---- Boosters aim at it
  void CutCard(Vec3 startPoint, Vec3 endPoint);
  void EnableForScissors();
  void EnableForShovel();
  void DisableBoosters();

  void OnPointerDown(const Pointer& pointer) override;  // the tap

  CardState currentState = CardState::OnBoardRevealed;
  Card cardValues;

  // Parts of the card's template
  Ref<Particles> onPileEffect, onTouchEffect, lastStreakEffect;
  Ref<Sprite> frontRenderer, backRenderer;
  Ref<WorldText> coinsText;
  Ref<SceneObject> currencyAnimation;
  Ref<GameEvent> cardClickedEvent;
  Ref<SceneObject> visualization;  // turns over: 0 degrees about y shows the back, 180 the face
  Ref<SceneObject> normalVisualizationTransform;
  Ref<SceneObject> ropeAnchor;

  CardSpawnPosition spawnPosition = CardSpawnPosition::Up;
  CardState beforePileState = CardState::OnBoardRevealed;
  bool isAlwaysRevealed = false;   // on the board, an ordinary Hide doesn't turn it over
  float revealDeley = 0;           // seconds
  bool isRevealedAtStart = false;  // face up when dealt, even when covered
  bool isCountingStreak = true;    // taking it counts for the streak
  bool _isShakenOnError = false;   // it is shaken to point out a missed match; taps are refused
  int blanketIndex = -1;           // of the blanket that it lies on
  NormalCardVariationType normalCardVariation = NormalCardVariationType::None;
  bool isFromExtraCard = false;
  Vec3 targetPosition{0};      // its place on the board, in the world
  bool hasInitValues = false;  // it has had its random face
  std::vector<Action> OnCardRevealed;

  std::vector<Ref<BoardCard>> belowCards, aboveCards;
  std::vector<Ref<Blanket>> blanketsBelow, blanketsAbove;
  Ref<Blanket> blanket;  // the one below with the highest layer
  float lowestDetector = 0, highestDetector = 0;
  float stackDepth = 0, shovelStackDepth = 0;
  Quat originalRotation{1, 0, 0, 0};
  std::optional<BoardPlace> flyingHomeTo;  // it covers what lies there, and nothing on its way

  Ref<CardMechanicsController> cardMechanicsController;
  Ref<ShakeEffect> shakeEffect;
  Ref<SpriteShadow> shadow;
  Ref<Animator> animator;
  std::vector<Ref<Collider>> boxColliders;

 private:
  void OnCreate() override;
  void Validate() const override;
  void FindReferences();
  std::string WhyRefused() const;  // a tap, at the moment; "" when it counts
  void ResetLook();
  void Attach(SceneObject& part, Vec3 place);
  void Leave(SceneObject& part);  // where it is
  void DetectCardOverlay();
  void HideCardsBelow();
  void NoteAbove(LayeredBoardObject& object);
  void NoteBelow(LayeredBoardObject& object);
  Routine RevealLaterCO();
  void ShowBothSides();
  bool Play(const char* clip, Vec3 endAngles);  // false: the bot plays, and it has ended already
  Routine BlinkCO();

  CardElement* element = nullptr;  // of the level being played
  Ref<MinigameManager> minigameManager;
  Ref<SpecialMechanicsManager> specialMechanicsManager;
  Vec3 originalScale{1};
  Vec3 coinsPlace{0};  // of the coin animation on the card
};
