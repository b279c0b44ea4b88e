/*
 * Carries a card through one deal after another: ResetCard empties it, InitCard opens it once the
 * deal is done, StartRevealing and Hide turn it over, and OnPointerDown filters taps before
 * cardItem plays them. Changes of place go through SetState, which keeps the manager's lists in
 * step with currentState. A turn is made by a tween, by an animator clip or, while the animator is
 * off for the bot, by setting the angles at once; CardRevealed then tells the listeners. cardItem
 * must be set before a face is shown or the card is turned.
 */
#include "game/BoardCard.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Collider.h"
#include "engine/Input.h"
#include "engine/Log.h"
#include "engine/Particles.h"
#include "engine/Sprite.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "engine/WorldText.h"
#include "framework/GameEvent.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "levels/AdhocMinigameController.h"
#include "levels/LevelSetup.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "presentation/ShakeEffect.h"
#include "presentation/SpriteShadow.h"
#include "presentation/TweenConfig.h"
#include "sound/AudioManager.h"

DESCRIBE(BoardCard, onPileEffect, onTouchEffect, lastStreakEffect, frontRenderer, backRenderer,
    coinsText, currencyAnimation, cardClickedEvent, visualization, normalVisualizationTransform,
    ropeAnchor, CardRevealed, OnShakeEnd)
OPTIONAL(BoardCard, lastStreakEffect)

namespace {

const Vec3 outOfView{0, 100, 0};
const Vec3 faceUp{0, 180, 0};
const Vec3 faceDown{0, 0, 0};
constexpr float hintInterval = 4;  // seconds

void PlaySound(const char* key) {
  if (AudioManager* audio = Manager::Get<AudioManager>()) audio->PlaySound(key);
}

}  // namespace

void BoardCard::Validate() const {
  // The trigger names must match the strings given to Play and Trigger in this class, such as
  // "Hint" in Blink and "Calm" in Stop.
  Get<Animator>().NeedsTriggers({"BoardReveal", "TalonReveal", "TalonRevealSpecial", "BoardHide",
      "TalonHide", "TalonHideSpecial", "Hint", "Shake", "Reveal", "Show", "Fly", "Land", "GiveWay",
      "Calm", "Win"});
  Get<Animator>().NeedsStates({"ExtraCard", "ExtraHide"});
  Get<Animator>().NeedsCalls({"CardRevealed", "OnShakeEnd"});
}

void BoardCard::OnCreate() {
  // Noted before anything moves or scales these parts; ResetLook and Attach go back to these
  // values.
  originalScale = visualization->scale;
  coinsPlace = currencyAnimation->position;
  FindReferences();
}

// They are missing when the card has been renewed.
void BoardCard::FindReferences() {
  if (cardMechanicsController && minigameManager) return;
  cardMechanicsController = Find<CardMechanicsController>();
  shakeEffect = Find<ShakeEffect>();
  shadow = Find<SpriteShadow>();
  animator = Find<Animator>();
  boxColliders = Owner().FindAllBelow<Collider>(true);
  minigameManager = Manager::Get<MinigameManager>();
  specialMechanicsManager = Manager::Get<SpecialMechanicsManager>();
}

// ---- What it is and where

void BoardCard::SetState(CardState state) {
  // The order of the enum matters: states up to OnBoardHidden count as on the board, as in
  // IsOnBoard, so the place of a new state decides which way its cards go here.
  if (state <= CardState::OnBoardHidden) {
    minigameManager->AddToBoardCards(*this);
  } else {
    minigameManager->RemoveFromBoardCards(*this);
    flyingHomeTo.reset();
  }
  minigameManager->AddToRevealed(*this, state == CardState::OnBoardRevealed);
  if (state != CardState::OnBoardRevealed) DisableBoosters();
  shadow->onlyWhenMoving = false;
  // Set last, so the calls above still find the old state when they look at the card.
  currentState = state;
}

bool BoardCard::IsUnderVine() const { return cardMechanicsController->isUnderVine; }
bool BoardCard::isShuffable() const { return IsOnBoard() && cardItem->isShuffable; }

void BoardCard::AssignElement(CardElement* newElement) {
  element = newElement;
  levelElement = newElement;
  extraCardsText->SetText(std::to_string(GetElementId()));
}

int BoardCard::GetElementId() const { return element ? element->id : -1; }

float BoardCard::GetBoardValueForDynamicSystem() {
  return IsUnderVine() ? 1 : cardItem->GetBoardValueForDynamicSystem(*this);
}

bool BoardCard::CheckIfCardIsSet() const {
  if (!cardValues.CheckIfCardIsSet()) return false;
  Log(std::string("[ADHOC] Card is set True with values ") + ::ToString(cardValues.value) + " of " +
      ::ToString(cardValues.color));
  return true;
}

// ---- A new life

void BoardCard::ResetCard() {
  MonoCard::ResetCard();
  // Has to come before the steps below that go through the animator, the shake effect, the shadow
  // and the mechanics.
  FindReferences();

  element = nullptr;
  levelElement = nullptr;
  cardValues = {CardColor::None, CardValue::None, cardItem ? cardItem->id : ""};
  hasInitValues = isBlocked = isFromExtraCard = false;
  isAlwaysRevealed = isRevealedAtStart = _isShakenOnError = false;
  stackDepth = shovelStackDepth = revealDeley = 0;
  isCountingStreak = true;
  blanketIndex = -1;
  normalCardVariation = NormalCardVariationType::None;
  // Listeners from the card's last life must not hear of its next turn.
  OnCardRevealed.clear();
  belowCards.clear();
  aboveCards.clear();
  belowLayerObjects.clear();
  aboveLayerObjects.clear();
  blanketsBelow.clear();
  blanketsAbove.clear();
  blanket = nullptr;

  // Ends a delayed reveal or a hint loop that is still waiting; otherwise it would act on the card
  // in its new life.
  StopRoutines();
  DropTweens(Owner());
  DropTweens(*visualization);
  ResetSortingLayer();
  SetExtraCardsTextSortingOrder(0);
  EnableCollider();
  // LeaveCurrencyAnimation may have hung the coins on the card's parent, so they are fetched back
  // before they are hidden.
  Attach(*currencyAnimation, coinsPlace);
  currencyAnimation->SetActive(false);
  shakeEffect->OnResetCard();
  cardMechanicsController->OnReset();
  // The bot plays three times as fast without.
  animator->SetEnabled(!minigameManager->botEnabled());
  if (animator->IsEnabled()) animator->Restart();  // its last clip may have hidden the card
  ResetLook();
  Owner().SetWorldPosition(outOfView);
  shadow->ResetShadow();

  SetState(CardState::OnBoardHidden);
  Owner().SetWorldAngles(faceDown);
  visualization->SetAngles(faceDown);
  normalVisualizationTransform->SetAngles(faceDown);
  ResetSortingLayer();
  DeactivateOnBlanketShadow();
}

void BoardCard::ResetLook() {
  backRenderer->Owner().SetActive(true);
  frontRenderer->Owner().SetActive(false);
  visualization->SetActive(true);
  frontRenderer->color = backRenderer->color = {};
  frontRenderer->picture = nullptr;
  visualization->scale = originalScale;
  normalVisualizationTransform->position = Vec3(0);
  normalVisualizationTransform->scale = Vec3(1);
}

void BoardCard::InitCard() {
  if (currentState != CardState::OnBoardHidden) return;
  // The overlay must be known first: isOnlySeen and IsTop read lists that ResetCard has left
  // empty, and with empty lists a covered card would count as lying on top.
  DetectOverlay();
  SetLowHighDetector();
  originalRotation = Owner().WorldRotation();
  // The deal plans only the faces of cards that can be played.
  const bool isOnlySeen = isRevealedAtStart && !aboveCards.empty();
  if (isOnlySeen && !cardValues.CheckIfCardIsSet()) {
    SetFrontFaceVisualisation(CardColor::None, CardValue::None);
  }
  // A covered card that is revealed at start turns its face up but stays OnBoardHidden, since
  // StartRevealing changes the state only when aboveCards is empty.
  if (isRevealedAtStart || IsTop()) StartRevealing();
}

// ---- Its face

void BoardCard::SetValues(CardColor color, CardValue value, const std::string& cardId) {
  cardValues = {color, value, cardId};
}

void BoardCard::SetVisualisation(CardColor color, CardValue value, bool) {
  InitBackfaceVisualisation();
  // With the dynamic system, None and None mean that the face comes later, so only the back is
  // set. Without it, the same pair leads to a random face.
  const bool isLeftToTheDeal = color == CardColor::None && value == CardValue::None &&
                               minigameManager->adhocMinigameController().useDynamicSystem;
  if (!isLeftToTheDeal) SetFrontFaceVisualisation(color, value);
}

void BoardCard::SetFrontFaceVisualisation(CardColor color, CardValue value, bool) {
  SetValues(color, value, cardItem->id);
  minigameManager->adhocMinigameController().AddCardToUsedMap(cardValues);
  if (!cardItem->isRevealable) return frontRenderer->Owner().SetActive(false);
  if (color == CardColor::None || value == CardValue::None) return SetRandomVisualisation();
  SetSprite(minigameManager->GetCardFaceSprite(value, color));
}

void BoardCard::SetRandomVisualisation() {
  // The exchange sets the flag and returns its old value, so only the first call since ResetCard
  // draws a card.
  if (std::exchange(hasInitValues, true)) return;
  SetDisplacedCard(minigameManager->GetRandomCard(CardColor::None));
}

void BoardCard::SetDisplacedCard(const Card& card) {
  SetValues(card.color, card.value, cardItem->id);
  SetSprite(minigameManager->GetCardFaceSprite(card.value, card.color));
}

void BoardCard::InitBackfaceVisualisation() { backRenderer->picture = cardItem->sprite; }
void BoardCard::SetSprite(Ref<Picture> sprite) { frontRenderer->picture = sprite; }

// ---- Turning over

void BoardCard::StartRevealing() {
  if (isBlocked) return;
  if (currentState == CardState::OnBoardRevealed || currentState == CardState::Pile) return;
  // A card that is revealed at start shows its face while it is still covered.
  if (currentState == CardState::OnBoardHidden && aboveCards.empty()) {
    // The state changes before the delay and the turn, so the card is already in the list of
    // revealed ones while its back is still up.
    SetState(CardState::OnBoardRevealed);
    Manager::Get<BoosterManager>()->OnCardRevealed(*this);
  }
  if (revealDeley > 0) {
    RevealLaterCO();
  } else {
    RevealCard();
  }
}

Routine BoardCard::RevealLaterCO() {
  co_await Seconds(revealDeley);
  RevealCard();
}

void BoardCard::RevealCard() {
  // Reveal is virtual and may destroy the card. This Ref then turns null, while a bare "this"
  // would still look valid.
  const Ref<BoardCard> self = this;
  cardItem->Reveal(*this);
  if (!self) return;  // its kind has taken it out of the game

  // Read after Reveal, which may have changed the state.
  const bool isRevealedOnBoard = currentState == CardState::OnBoardRevealed;
  if (cardItem->isRevealable) {
    ShowBothSides();
    // Both sides stay on during the tween; the back goes off only when it has ended, and
    // CardRevealed waits for that moment too.
    if (cardItem->revealMoveConfig) {
      cardItem->revealMoveConfig->Rotate(*visualization, faceUp, Do([this] {
        backRenderer->Owner().SetActive(false);
        CardRevealed();
      }),
          false);
    } else {
      // When a clip starts, it is the clip that has to call CardRevealed; with the animator off,
      // Play returns false and the call is made here. A covered card that is revealed at start
      // takes "TalonReveal", since its state is still OnBoardHidden.
      if (!Play(isRevealedOnBoard ? "BoardReveal" : "TalonReveal", faceUp)) CardRevealed();
    }
    if (cardItem->revealColorConfig) {
      cardItem->revealColorConfig->ChangeColor(frontRenderer->Owner(), {}, false);
      cardItem->revealColorConfig->ChangeColor(backRenderer->Owner(), {}, false);
    }
  } else if (isRevealedOnBoard || !Play("TalonRevealSpecial", faceDown)) {
    CardRevealed();  // there is nothing to be seen
  }
  PlaySound(cardMechanicsController->isWeeded ? "game_scard_weed_reveal" : "game_cards_flip");
}

void BoardCard::Hide(bool force) {
  if (!cardItem->isRevealable) {
    if (currentState == CardState::Pile) Play("TalonHideSpecial", faceDown);
    if (currentState == CardState::OnBoardRevealed) SetState(CardState::OnBoardHidden);
    return;
  }

  // With force false, an always revealed card on the board gives false in all three parts and
  // keeps its face; on the pile the last part is true and it turns over.
  const bool turnsOver = force || !isAlwaysRevealed || !IsOnBoard();
  if (!turnsOver) {
    // It is covered again, and its face stays up.
  } else if (cardItem->revealMoveConfig) {
    ShowBothSides();
    cardItem->revealMoveConfig->Rotate(
        *visualization, faceDown, Do([this] { frontRenderer->Owner().SetActive(false); }), false);
  } else if (currentState == CardState::Pile) {
    Play("TalonHide", faceDown);
  } else if (currentState == CardState::OnBoardRevealed) {
    Play("BoardHide", faceDown);
  }

  cardMechanicsController->OnHide();
  cardItem->OnCardHidden(*this);
  PlaySound("game_cards_flip");
  // Comes last, because the choice of clip above needs the old state. A card whose face stays up
  // becomes OnBoardHidden as well.
  if (currentState == CardState::OnBoardRevealed) SetState(CardState::OnBoardHidden);
}

bool BoardCard::Play(const char* clip, Vec3 endAngles) {
  if (animator->IsEnabled()) {
    animator->Trigger(clip);
    return true;
  }
  // The turn is over at once here, and false tells RevealCard to call CardRevealed itself.
  visualization->SetAngles(endAngles);
  return false;
}

void BoardCard::ShowBothSides() {
  frontRenderer->Owner().SetActive(true);
  backRenderer->Owner().SetActive(true);
}

void BoardCard::CardRevealed() {
  // Goes over a copy, so a listener may add to OnCardRevealed or clear it while the loop runs.
  for (const Action& listener : std::vector(OnCardRevealed)) listener();
}

void BoardCard::Unlock() {
  // Cleared first, since StartRevealing turns away a card that is still blocked.
  isBlocked = false;
  DetectAndReveal();
  TintTo(backRenderer->Owner(), {}, ColorPart::All, {.seconds = 1});
}

// ---- The tap

void BoardCard::OnPointerDown(const Pointer&) {
  const auto explain = [this](const std::string& why) {
    App::State<Pointers>().Explain(ToString() + " can't be played: " + why);
  };
  const auto isHeld = [](const Touch& touch) {
    return touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
  };
  // The finger of this tap is counted too: one held finger gives 1 and passes, two give 2 and are
  // refused. Touches that have just ended don't count.
  if (std::ranges::count_if(App::State<Input>().Touches(), isHeld) > 1) {
    return explain("another finger is on the screen");
  }
  if (const std::string reason = WhyRefused(); !reason.empty()) {
    explain(reason);
    return cardMechanicsController->CardTouched();
  }

  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  // An active booster gets the tap first: scissors or shovel use it up, and no card is played. A
  // booster that doesn't block picking lets it through to the normal play below.
  if (boosters.CheckIfBoosterIsActive()) {
    if (cardMechanicsController->scissorsEnabled) {
      return boosters.RunScissors(App::State<Input>().MousePosition());
    }
    if (cardMechanicsController->shovelEnbled) return boosters.RunShovel(*this);
    if (boosters.IsBlockingCardPicking()) return explain("the chosen tool is not for it");
  }

  const GameState state = minigameManager->state();
  if (state != GameState::Playing && state != GameState::Booster) {
    return explain("the level's state is " + NameOf(state));
  }
  // Comes before Play, which may change the card's state; in place, so that the effect doesn't
  // travel with the card.
  if (currentState == CardState::OnBoardRevealed) PlayEffect(onTouchEffect, true);
  cardItem->Play(*this, true);
  cardClickedEvent->Raise();
}

std::string BoardCard::WhyRefused() const {
  const bool isInTalon = currentState == CardState::Taloon || currentState == CardState::TopTaloon;
  const BlockInputType input = isInTalon                                    ? BlockInputType::Talon
                               : currentState == CardState::OnBoardRevealed ? BlockInputType::Board
                                                                            : BlockInputType::None;
  if (minigameManager->CheckIfInputIsBlocked(input)) {
    return "locked by " + App::State<InputLocks>().TakenBy(input);
  }
  // All conditions are evaluated when the array is built, whatever the earlier ones give. The
  // first true one supplies the text, so their order is their priority.
  const std::pair<bool, const char*> reasons[] = {
      {isBlocked, "a rope, a blanket or another piece holds it"},
      {Manager::Get<BoosterManager>()->isBoosterRunning(), "a tool is at work"},
      {minigameManager->IsIndicatorShown(), "the game waits for its server"},
      {_isShakenOnError, "it shakes, since it was overlooked"},
      {minigameManager->gameFinished(), "the level is over"},
      {minigameManager->state() == GameState::Won, "the level is won"},
  };
  const auto reason = std::ranges::find(reasons, true, &std::pair<bool, const char*>::first);
  return reason == std::end(reasons) ? "" : reason->second;
}

// ---- How it looks

void BoardCard::SetSpriteRenderersLayerAndOrder(int order, SortingLayer layer) {
  for (Sprite* sprite : {frontRenderer.Get(), backRenderer.Get(), shadow->renderer()}) {
    sprite->sortingLayer = layer;
    sprite->order = order;
  }
  cardMechanicsController->SetMechanicSortingLayerAndOrder(order, layer);
}

int BoardCard::GetSpriteSortingOrder() const { return frontRenderer->order; }

void BoardCard::SetCollider(bool on) {
  for (const Ref<Collider>& collider : boxColliders) collider->SetEnabled(on);
}

void BoardCard::FadeCard(float grey, float seconds) {
  for (Sprite* sprite : {frontRenderer.Get(), backRenderer.Get()}) {
    // An older tint that is still running would compete with the new one for the colour.
    DropTweens(sprite->Owner());
    TintTo(sprite->Owner(), {grey, grey, grey, 1}, ColorPart::All, {.seconds = seconds});
  }
}

void BoardCard::FadeCardAlpha(float grey, float alpha, float seconds, Action callback) {
  TintTo(Owner(), {grey, grey, grey, alpha}, ColorPart::All, {.seconds = seconds},
      std::move(callback));
}

void BoardCard::Blink(bool loop) {
  if (loop) {
    // Ends an earlier loop, so that two don't give hints side by side.
    StopRoutines();
    BlinkCO();
  } else if (!minigameManager->botEnabled()) {
    animator->Trigger("Hint");
  }
}

Routine BoardCard::BlinkCO() {
  if (minigameManager->botEnabled()) co_return;
  // Checked once per interval: with hints at 0, 4 and 8 seconds, a card taken at 9 ends the loop
  // at 12 without another hint.
  while (minigameManager->state() == GameState::Playing &&
         currentState == CardState::OnBoardRevealed) {
    animator->Trigger("Hint");
    co_await Seconds(hintInterval);
  }
}

void BoardCard::ShakeOnWind() {
  if (!minigameManager->botEnabled()) shakeEffect->ShakeOnWind({});
}

void BoardCard::Stop() {
  DropTweens(Owner());
  animator->ResetTrigger("Fly");  // it may have set off in this very frame
  animator->Trigger("Calm");
}

void BoardCard::OnShakeEnd() {
  // Only a shake that points out a missed match reports back; after other shakes nothing happens
  // here. Clearing the flag also lets taps through again.
  if (std::exchange(_isShakenOnError, false)) minigameManager->SaveToMissedCards(false);
}

void BoardCard::PlayEffect(Ref<Particles> effect, bool inPlace) {
  if (minigameManager->botEnabled() || !effect) return;
  Attach(effect->Owner(), Vec3(0));
  // Attach has put the effect at the card's centre; now it hangs on the card's parent and stays
  // there when the card moves on.
  if (inPlace) Leave(effect->Owner());
  effect->Restart();
}

// Wherever it was left, it is on the card again.
void BoardCard::Attach(SceneObject& part, Vec3 place) {
  DropTweens(part);
  part.SetParent(&Owner());
  part.position = place;
  part.rotation = Quat(1, 0, 0, 0);
  part.scale = Vec3(1);
}

void BoardCard::Leave(SceneObject& part) {
  part.SetParent(Owner().Parent(), SceneObject::Placement::KeepWorld);
}

void BoardCard::PlayCurrencyAnimation(int coins, float, float) {
  currencyAnimation->SetActive(true);
  for (const Ref<Graphic>& graphic : currencyAnimation->FindAllBelow<Graphic>()) {
    // An earlier run may have left the graphics transparent.
    graphic->color.a = 1;
  }
  coinsText->SetText(std::to_string(coins));
}

SceneObject& BoardCard::LeaveCurrencyAnimation() {
  Attach(*currencyAnimation, coinsPlace);
  Leave(*currencyAnimation);
  // Takes away the lean that Attach brought over from the card. The offset below isn't rotated
  // either: a coinsPlace of (0, -1, 0) at scale 2 would land 2 units below the card's middle, even
  // for a card lying on its side.
  currencyAnimation->SetAngles(Vec3(0));
  // Below its middle, however it leans: the rank of the next card stays free.
  currencyAnimation->SetWorldPosition(Owner().WorldPosition() + coinsPlace * Owner().WorldScale());
  return *currencyAnimation;
}

void BoardCard::OnLastStreakCardCollected() {
  if (lastStreakEffect) lastStreakEffect->Restart();
}

void BoardCard::ActivateShadow() { shadow->isShadowActive = true; }
void BoardCard::DeactivateOnBlanketShadow() { shadow->isShadowActive = blanketIndex == -1; }
void BoardCard::SetShadowBase(float z) { shadow->SetZBase(z); }
void BoardCard::RetunToOriginalRotation() { Owner().SetWorldRotation(originalRotation); }
// The object is only switched off, not destroyed, so references to it stay valid.
void BoardCard::DestroyObj() { Owner().SetActive(false); }

void BoardCard::SetVisible(bool visible) {
  // Affects the looks alone: the card keeps its state and its place in the manager's lists.
  visualization->SetActive(visible);
  shadow->isShadowActive = visible;
}

bool BoardCard::IsVisible() const { return visualization->IsActive(); }

void BoardCard::CutCard(Vec3 startPoint, Vec3 endPoint) {
  cardMechanicsController->CutCard(startPoint, endPoint);
}
void BoardCard::EnableForScissors() { cardMechanicsController->EnableScissors(); }
void BoardCard::EnableForShovel() { cardMechanicsController->EnableShovel(); }
// SetState calls this for every state but OnBoardRevealed, so a card that is covered again or
// leaves the board stops being a target.
void BoardCard::DisableBoosters() { cardMechanicsController->DisableBoosters(); }
