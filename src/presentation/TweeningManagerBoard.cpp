// The flights of the board's cards.

#include <algorithm>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Sprite.h"
#include "framework/GameEvent.h"
#include "framework/PositionVariables.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameTweeningController.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/LevelGenerator.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "presentation/TweenIntervalsConfig.h"
#include "presentation/TweeningManager.h"
#include "sound/AudioManager.h"

namespace {

constexpr float settleSeconds = 0.5f;  // after the last card has landed
constexpr float loseWaveSeconds = 2;   // from the upper left corner to the lower right one

// From the middle of the screen to its upper right corner, in world units.
Vec2 HalfScreen() {
  // The size is half the height of the picture: 6 with an aspect of 4/3 gives (8, 6).
  const Camera& camera = Camera::Main();
  return {camera.orthographicSize * camera.Aspect(), camera.orthographicSize};
}

}  // namespace

// ---- The deal

void TweeningManager::MoveNewCardToBoard(std::vector<Ref<BoardCard>> boardCards) {
  Manager::Get<AudioManager>()->PlaySound("game_cards_enter");
  // Lets this deal raise boardSetEvent again, as TellBoardIsSet does so once per reset.
  wasBoardSetUpEventRaised = false;
  MoveNewCardToBoardCO(std::move(boardCards));
}

// Takes the list by value, because the routine goes on after its caller has returned.
Routine TweeningManager::MoveNewCardToBoardCO(std::vector<Ref<BoardCard>> cards) {
  for (size_t i = 0; i < cards.size(); ++i) {
    // A reference, so the halved depth stays in cardPositions too: a z of 6 becomes 3 there and in
    // the card. This must precede the sort, since places belong to cards by the order in which
    // they were given. More cards than places make at() throw.
    Vec3& position = cardPositions->value.at(i);
    position.z /= 2;
    cards[i]->targetPosition = position;
  }
  // Stable, so cards under the same blanket keep their order: A, B, C, D with indices 1, 0, 1, 0
  // are dealt as B, D, A, C.
  std::ranges::stable_sort(
      cards, std::less(), [](const Ref<BoardCard>& card) { return card->blanketIndex; });

  const bool hasBlankets =
      Manager::Get<SpecialMechanicsManager>()->HasMechanic(GameMechanic::Blanket);
  // Starts with the first card's index, so blankets are generated only where the index changes:
  // for 0, 0, 1 once, before the third card.
  int blanketIndex = cards.empty() ? -1 : cards[0]->blanketIndex;
  float lastLanding = 0, lastStart = 0;
  for (size_t i = 0; i < cards.size(); ++i) {
    const Ref<BoardCard> card = cards[i];
    if (hasBlankets && card->blanketIndex != blanketIndex) {
      blanketIndex = card->blanketIndex;
      co_await TheLevel().levelGenerator()->GenerateBlanketsCO(blanketIndex);
    }
    const CardSpawnConfigWrapper& spawn = GetSpawnConfigWrapper(card->spawnPosition);
    card->SetShadowBase(card->targetPosition.z);
    spawn.set->Run(card->Owner(), card->targetPosition, {},
        Action(*card, &BoardCard::DeactivateOnBlanketShadow));

    // Sides may have different flight times, so the last card to start needn't be the last to
    // land. With pauses of 0.05 and flights of 0.3, 0.6 and 0.3, the landings are 0.3, 0.65 and
    // 0.4, and the second card counts.
    const float start = intervals->boardStartInterval * static_cast<float>(i);
    const float landing = start + spawn.set->moveConfig->time;
    if (landing > lastLanding) {
      lastLanding = landing;
      lastStart = start;
    }
    co_await Seconds(intervals->boardStartInterval);
  }
  // Waits for the full flight of the card that lands last, 0.6 in that example, plus the settling
  // time. Time spent on blankets isn't in the sums, but it only leaves the cards longer to land.
  // Without cards just the settling time remains.
  co_await Seconds(lastLanding - lastStart + settleSeconds);
  isBoardSetUp = true;
  TellBoardIsSet();
}

// Whichever of talon and board is ready last tells it.
void TweeningManager::TellBoardIsSet() {
  if (!isTaloonSetUp || !isBoardSetUp || wasBoardSetUpEventRaised) return;
  // Set before the event, so that a listener that leads back here doesn't raise it twice.
  wasBoardSetUpEventRaised = true;
  boardSetEvent->Raise();
}

// ---- To the pile and back

void TweeningManager::MoveBoardcardToPile(BoardCard& card, bool isRoped, Action callback) {
  const bool isBlown = Manager::Get<BoosterManager>()->IsWindCollectingCards();
  // Wind goes before rope. The choice stays stored until the next call or ResetBoardToPileSet.
  currentBoardToPileSet = isBlown   ? boardToPileSetWind
                          : isRoped ? boardToPileSetRope
                                    : boardToPileSet;
  Manager::Get<AudioManager>()->PlaySound("game_cards_remove");
  currentBoardToPileSet->Run(card.Owner(), pilePosition->value,
      TheLevel().minigameTweeningController().GetPileRotation(card), std::move(callback));
}

void TweeningManager::MoveFromPileToBoard(BoardCard& card, Vec3 pos, Vec3 rot, Action callback) {
  pileToBoardSet->Run(card.Owner(), pos, rot, std::move(callback));
}

void TweeningManager::MoveDigCard(BoardCard& card, Action callback) {
  // Leaves currentBoardToPileSet alone and gives no rotation to end on.
  boardDigSet->Run(card.Owner(), pilePosition->value, {}, std::move(callback));
}

void TweeningManager::StrikeCard(
    BoardCard& card, BoardCard& targetCard, Action callback, Hold lock) {
  const SpecialMechanicsManager& times = *Manager::Get<SpecialMechanicsManager>();
  const Timing toVine{.seconds = times.VineCutCardTime}, away{.seconds = times.VineTakeOffTime};
  SceneObject& object = card.Owner();
  DropTweens(object);
  TurnTo(object, {80, 0, 0}, Space::World, toVine);
  // Aims 3 units to the right of where the target is now, then goes 20 to the left: with a target
  // at x 1 the card arrives at 4 and ends at -16. A target that moves meanwhile isn't followed.
  MoveTo(object, targetCard.Owner().WorldPosition() + Vec3(3, 0, 0), toVine,
      Action(object, [object = Ref(object), callback, lock, away] {
        MoveTo(object, object->WorldPosition() - Vec3(20, 0, 0), away);
        // The empty action exists to keep a copy of the lock until the turn ends. 2000 degrees are
        // about five and a half turns.
        TurnBy(object, {0, 1, 0}, 2000, Space::World, away, Action(*object, [lock] {}));
        callback();
      }));
}

// ---- Refusals

void TweeningManager::ShakeCard(BoardCard& card, bool missed) {
  const CardMechanicsController& mechanics = *card.cardMechanicsController;
  Manager::Get<AudioManager>()->PlaySound(missed                  ? "game_miss"
                                          : mechanics.isWeeded    ? "game_scard_weed_jiggle"
                                          : mechanics.isUnderVine ? "game_scard_vine_tapdbad"
                                                                  : "game_cards_rattle");
  // The sound has played by now, even if the card doesn't shake. A recent miss also holds back
  // shakes for other reasons, but those don't set the flag themselves and so can follow each other
  // at once.
  if (card.isBlocked || card._isShakenOnError || App::Current().instant) return;
  card.RetunToOriginalRotation();
  card._isShakenOnError = missed;
  if (missed) ForgetMissCO(card);
  card.animator->Trigger("Shake");
}

// A missed card shakes once a second at the most.
Routine TweeningManager::ForgetMissCO(Ref<BoardCard> card) {
  co_await Seconds(1);
  // The card may be gone after the second.
  if (card) card->_isShakenOnError = false;
}

// ---- A lost level

void TweeningManager::BlowLoseCards(Action callback) { BlowLoseCardsCO(std::move(callback)); }

Routine TweeningManager::BlowLoseCardsCO(Action callback) {
  std::vector<Ref<BoardCard>> cards = TheLevel().boardCards;
  const auto& pile = TheLevel().pile()->pilledCards;
  const auto& talon = TheLevel().talon()->talonCards;
  // Adds the pile from its last card to its first, an order that the stable sort keeps among cards
  // at equal distance.
  cards.insert(cards.end(), pile.rbegin(), pile.rend());
  cards.insert(cards.end(), talon.begin(), talon.end());

  const Vec2 screen = HalfScreen();
  // The upper left corner, reckoned from the world's origin.
  const Vec3 corner(-screen.x, screen.y, 0);
  const float diagonal = glm::length(2.0f * screen);
  const auto distance = [corner](const Ref<BoardCard>& card) {
    return glm::distance(card->Owner().WorldPosition(), corner);
  };
  std::ranges::stable_sort(cards, std::less(), distance);

  const double start = App::Current().now;
  for (const Ref<BoardCard>& card : cards) {
    if (!card) continue;
    card->SetVisible(true);
    // Measured from the common start, so delays don't add up from card to card. With a half screen
    // of (8, 6) the diagonal is 20: a card 5 units from the corner leaves after 0.5 seconds, one
    // 10 units away after 1.
    const double wait = start + distance(card) * loseWaveSeconds / diagonal - App::Current().now;
    if (wait > 0) co_await Seconds(wait);  // those of the pile leave together
    // Checked again, because the card may have gone during the wait.
    if (card) boardLoseBlowSet->Run(card->Owner(), GetCardLosePosition(*card));
  }
  // The callback comes halfway through the last card's flight, not at its end.
  co_await Seconds(boardLoseBlowSet->moveConfig->time * 0.5);
  callback();
}

Vec3 TweeningManager::GetCardLosePosition(const BoardCard& card) const {
  const Vec3 place = card.Owner().WorldPosition();
  // A whole screen width to the right, so even a card at the left edge reaches the right one: with
  // a half width of 8, x goes from -8 to 8. The depth is -20 for every card.
  return {place.x + 2 * HalfScreen().x, place.y - 4, -20};
}

// ---- Boosters

void TweeningManager::MoveCutCard(SceneObject& obj, Vec3 startControlPos, Action callback) {
  // The cast relies on Validate, which insists on a SplineMoveConfig here.
  auto& spline = dynamic_cast<SplineMoveConfig&>(*boardCutCardSet->moveConfig);
  const Vec3 place = obj.WorldPosition();
  // Turns the world point into an offset from the object and writes it into the shared config
  // before Run, so each cut replaces the last one's values. The z offset stays as set up.
  spline.startControllOffset.x = startControlPos.x - place.x;
  spline.startControllOffset.y = startControlPos.y - place.y;
  boardCutCardSet->Run(
      obj, Vec3(place.x + 2 * spline.startControllOffset.x, -5, place.z), {}, std::move(callback));
}

void TweeningManager::RunWindCard(
    SceneObject& windInstance, Vec3 destinationPosition, Action callback) {
  const Action arrived(windInstance, [wind = Ref(windInstance), callback] {
    // Runs before the fade, so the caller doesn't wait for the second in which the sprite
    // disappears.
    callback();
    const Ref<SceneObject> sprite = wind->FindBelow<Sprite>()->Owner();
    TintTo(sprite, {1, 1, 1, 0}, ColorPart::Alpha, {.seconds = 1},
        Action(*sprite, [sprite] { sprite->Destroy(); }));
  });
  // Skips the flight, so the wind stays where it is, but the callback and the removal of the
  // sprite still happen.
  if (App::Current().instant) return arrived();
  windBoosterSet->Run(windInstance, destinationPosition, {}, arrived);
}
