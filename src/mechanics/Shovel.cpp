/*
 * Digs up a chain of cards, one for each DigCard call that comes from the animation clip. Init
 * takes the hold and stops the auto collect; each dig picks its successor, plays its card and
 * moves on, until Finish undoes both and sends the shovel away. If it is destroyed before that,
 * OnDestroy still returns the camera.
 */
#include "mechanics/Shovel.h"

#include "engine/Animator.h"
#include "engine/Tween.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "levels/AdhocMinigameController.h"
#include "mechanics/BoosterManager.h"
#include "presentation/CameraManager.h"
#include "sound/AudioManager.h"

DESCRIBE(Shovel, maxDigs, DigCard)

void Shovel::Validate() const { Get<Animator>().NeedsCalls({"DigCard"}); }

void Shovel::OnDestroy() {
  CameraManager* cameras = Manager::Get<CameraManager>();
  if (running && cameras) cameras->ReturnCamera({});  // taken away in the middle of its work
}

void Shovel::Init(Vec3 offsetToCard, BoardCard& clickedCard) {
  running = Manager::Get<BoosterManager>()->Run();
  TheLevel().DisableAutoCollect(true);
  offset = offsetToCard;
  nextCard = clickedCard;
  clickedCard.ShovelInit();
  Manager::Get<CameraManager>()->FocusOnBooster(clickedCard.Owner(), {});
  Manager::Get<AudioManager>()->PlaySound("game_power_shovel_action");
}

void Shovel::DigCard() {
  // The clip can call again while the shovel flies off; without the hold there is nothing left to
  // dig.
  if (!running) return;
  const Ref<BoardCard> card = nextCard;
  if (!card || !card->IsOnBoard()) return Finish();
  nextCard = Manager::Get<BoosterManager>()->FindNextCardForShovel(*card);  // before it has gone
  ++currentIndex;
  TheLevel().PlayWhateverFits(*card);

  // Asked after the play, which may have changed the next card too. With maxDigs at 3, the third
  // dig raises currentIndex to 3 and ends here.
  if (currentIndex >= maxDigs || !nextCard || !nextCard->IsOnBoard() || nextCard->IsBlocked()) {
    return Finish();
  }
  constexpr float moveSeconds = 0.2f;
  MoveTo(Owner().Parent(), nextCard->Owner().WorldPosition() + offset, {.seconds = moveSeconds});
  Manager::Get<CameraManager>()->FocusOnBooster(nextCard->Owner(), {});
}

void Shovel::Finish() {
  // Counts the cards really dug, which is 0 if the clicked one had gone before the first dig.
  TheLevel().adhocMinigameController().AddCardsRemovedByBoosterToDynamicSystem(currentIndex);
  TheLevel().DisableAutoCollect(false);
  running = nullptr;
  Manager::Get<CameraManager>()->ReturnCamera({});
  TheLevel().GoOn();
  LeaveCO();
}

Routine Shovel::LeaveCO() {
  // The parent is what moves and is destroyed, and the shovel goes with it.
  SceneObject& whole = *Owner().Parent();
  MoveTo(whole, whole.WorldPosition() + Vec3(0, 20, 0),
      {.seconds = 1, .ease = TweenEaseType::easeInCubic});
  co_await Seconds(1);
  Owner().Parent()->Destroy();
}
