/*
 * Moves a pair of scissors along a row of cards and plays each card at the moment the animation
 * closes the blades. Init sorts the row and starts CutAllCO, which flies to a card, triggers the
 * clip and waits; the clip calls CutCard, which plays the card and sets isCut to let the routine
 * go on. The hold in running lasts from Init to the last cut, and OnDestroy reads it to learn
 * whether the camera must still be returned.
 */
#include "mechanics/Scissors.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Tween.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "levels/AdhocMinigameController.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "presentation/CameraManager.h"
#include "presentation/TweenIntervalsConfig.h"
#include "sound/AudioManager.h"

DESCRIBE(Scissors, lineTemplate, intervals, offsetToCard, CutCard)

constexpr double dashInterval = 0.05;

void Scissors::Validate() const {
  if (!lineTemplate || !intervals) throw std::runtime_error("The scissors lack their line");
  Get<Animator>().NeedsTriggers({"Cut"});
  Get<Animator>().NeedsCalls({"CutCard"});
}

void Scissors::Init(std::vector<Ref<BoardCard>> cards) {
  running = Manager::Get<BoosterManager>()->Run();
  TheLevel().adhocMinigameController().AddCardsRemovedByBoosterToDynamicSystem(
      static_cast<int>(cards.size()));
  // Descending by x, so places 1, 3, 2 are cut as 3, 2, 1; cards at the same x keep their given
  // order.
  std::ranges::stable_sort(cards, std::greater(),
      [](const Ref<BoardCard>& card) { return card->Owner().WorldPosition().x; });
  CutAllCO(std::move(cards));
}

void Scissors::OnDestroy() {
  if (lineInstance) lineInstance->Destroy();
  CameraManager* cameras = Manager::Get<CameraManager>();
  if (running && cameras) cameras->ReturnCamera({});  // taken away in the middle of its work
}

Routine Scissors::CutAllCO(std::vector<Ref<BoardCard>> cards) {
  AudioManager& audio = *Manager::Get<AudioManager>();
  audio.PlaySound("game_power_scissors_line_loop");
  const Vec3 start = Owner().WorldPosition();
  lineInstance = lineTemplate->Instantiate();
  lineInstance->SetWorldPosition({0, start.y, start.z - 1});
  for (int i = 0; i < lineInstance->ChildCount(); ++i) {
    lineInstance->Child(i).SetActive(true);
    co_await Seconds(dashInterval);
  }

  float seconds = intervals->scissorsMaxInterval;
  for (const Ref<BoardCard>& card : cards) {
    if (!card || !card->IsOnBoard()) continue;  // it has come along with another one
    Manager::Get<CameraManager>()->FocusOnBooster(card->Owner(), {});
    audio.PlaySound("game_power_scissors_cut");
    Vec3 place = card->Owner().WorldPosition() + offsetToCard;
    place.y = start.y;
    MoveTo(Owner(), place, {.seconds = seconds, .ease = TweenEaseType::easeInOutCubic});
    co_await Seconds(seconds);
    currentCard = card;
    // Must be cleared before the trigger, or the wait below would end at once on the flag of the
    // previous cut.
    isCut = false;
    Get<Animator>().Trigger("Cut");
    while (!isCut) co_await NextFrame();
    // Each flight is shorter than the last, down to a floor: a maximum of 0.5, a delta of 0.1 and
    // a minimum of 0.3 give 0.5, 0.4, 0.3, 0.3.
    seconds = std::max(seconds - intervals->scissorsDeltaInterval, intervals->scissorsMinInterval);
  }

  // Let go before the camera returns, so that OnDestroy doesn't return it a second time.
  running = nullptr;
  Manager::Get<CameraManager>()->ReturnCamera({});
  TheLevel().GoOn();
  MoveTo(Owner(), Owner().WorldPosition() - Vec3(20, 0, 0),
      {.seconds = 1, .ease = TweenEaseType::easeInCubic});
  Owner().DestroyAfter(1);  // and what is left of the line
  for (int i = 0; i < lineInstance->ChildCount(); ++i) {
    lineInstance->Child(i).SetActive(false);
    co_await Seconds(dashInterval);
  }
}

void Scissors::CutCard() {
  isCut = true;
  // Emptied as it is read, so a second call from the same clip finds no card and plays nothing.
  const Ref<BoardCard> card = std::exchange(currentCard, nullptr);
  if (!card || !card->IsOnBoard()) return;
  Manager::Get<AudioManager>()->PlaySound("game_power_scissors_cardcut");
  const bool losesItsVine = card->IsUnderVine();
  TheLevel().PlayWhateverFits(*card);
  if (card && !losesItsVine) card->cardMechanicsController->ShowCut({-1, 0, 0});
}
