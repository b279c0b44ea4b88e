/*
 * Lets listed cards grow onto the board, one at a time, as talon cards are taken.
 * OnTaloonCardTaken advances weedCardIndex, which lives in the main card's mechanics controller,
 * takes two holds and triggers "Shake"; the clip then calls AddCard, which brings the real card,
 * records a move for undo and lets the holds go. The marker is placed from the same index, so it
 * has to be moved whenever the index changes. Init must run first, as the rest relies on mainCard
 * and the list.
 */
#include "mechanics/Weed.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Particles.h"
#include "engine/Sprite.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "levels/AdhocMinigameController.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelSetup.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "sound/AudioManager.h"

DESCRIBE(Weed, visual, spawnEffectObj, spawnedCardRenderer, greenParticles,
    nextCardIndicatorTemplate, weedOffset, indicatorOffset, AddCard, HideCallback)
OPTIONAL(Weed, greenParticles)

namespace {

class WeedSpawnedMove : public MinigameMove {
 public:
  WeedSpawnedMove(BoardCard& spawnedCard, Ref<BoardCard> weededCard)
      : MinigameMove(spawnedCard), weededCard(weededCard) {}

 private:
  void Run() override {
    // Does nothing if either card is gone by then.
    if (card && weededCard) weededCard->cardMechanicsController->OnWeedUndo(*card);
  }

  Ref<BoardCard> weededCard;
};

}  // namespace

void Weed::Validate() const {
  if (!visual || !spawnEffectObj || !spawnedCardRenderer || !nextCardIndicatorTemplate) {
    throw std::runtime_error("A part of the weed is not assigned");
  }
  Get<Animator>().NeedsTriggers({"Show", "Shake", "Hide"});
  Get<Animator>().NeedsCalls({"AddCard", "HideCallback"});
}

void Weed::Init(BoardCard& card, const std::vector<CardElement*>& cards) {
  mainCard = card;
  weededCards = cards;
  visual->SetActive(false);
  Owner().position = weedOffset;
  // For each of them, so that the deck goes on alike whatever the level says.
  for (const CardElement* element : weededCards) {
    // Each element costs one draw, even if its card is never needed. AddCard looks the result up
    // later instead of drawing then.
    weededCardToCard.emplace(element, TheLevel().GetRandomCard(CardColor::None));
  }
}

void Weed::OnDestroy() {
  // The marker is instantiated on its own and not as a part of the weed, so it has to be removed
  // here.
  if (nextCardIndicator) nextCardIndicator->Destroy();
}

void Weed::ShowWeed() {
  isActive = true;
  visual->SetActive(true);
  Get<Animator>().Trigger("Show");
  ShowNextCardIndicator();
}

void Weed::HideWeed() {
  // A card that is halfway is put on the board at once, which also frees the input. If the clip
  // still calls AddCard afterwards, it finds growing empty and returns.
  if (growing) AddCard();
  if (greenParticles) greenParticles->Stop();
  Get<Animator>().Trigger("Hide");
  OnGameFinished();
}

void Weed::OnGameFinished() {
  // Stopped before the marker is hidden, or a waiting MoveIndicatorCO could still bring up a new
  // one.
  StopRoutines();
  HideIndicator();
}

void Weed::HideCallback() { isActive = false; }

CardElement* Weed::NextElement() const {
  const size_t index = mainCard->cardMechanicsController->weedCardIndex;
  // With three cards, index 3 means that all have grown, and the result is null.
  return index < weededCards.size() ? weededCards[index] : nullptr;
}

// ---- A card grows

void Weed::OnTaloonCardTaken() {
  CardElement* next = NextElement();
  // One card grows at a time, only while the weed is active and its own card lies open, and not if
  // the last talon card is marked omitWeed. A refusal leaves the index where it is, so the same
  // card is next again.
  const bool grows = next && isActive && !growing &&
                     mainCard->currentState == CardState::OnBoardRevealed &&
                     !TheLevel().lastTalonCard->cardItem->omitWeed;
  if (!grows) return;

  // Advanced before the card has grown, so that MoveIndicatorCO below already points to the one
  // after it.
  ++mainCard->cardMechanicsController->weedCardIndex;
  Manager::Get<SpecialMechanicsManager>()->OnWeedCardSpawned();
  growing = next;
  // This hold and cardToCome last until AddCard clears them. Any way out of growing must pass
  // through there, or the input stays locked.
  inputLock = TheLevel().LockInput(BlockInputType::All);
  cardToCome = TheLevel().cardsToCome.Take();

  spawnedCardRenderer->picture = TheLevel().GetBoardItem<BoardCardItem>(next->card)->sprite;
  // The same BoardPlace that AddCard uses, so the real card appears exactly where the effect
  // stood.
  spawnEffectObj->SetWorldPosition(LevelGenerator::BoardPlace(*next));
  spawnEffectObj->SetWorldRotation(next->ConvertRotation());
  Manager::Get<AudioManager>()->PlaySound("game_scard_weed_flowerspawn");
  Get<Animator>().Trigger("Shake");
  MoveIndicatorCO();
}

void Weed::AddCard() {
  // Emptied at once, since both the clip and HideWeed may call this for the same card; the second
  // call ends on the next line.
  CardElement* element = std::exchange(growing, nullptr);
  if (!element) return;
  BoardCard& card = TheLevel().levelGenerator()->BringCard(
      *element, weededCardToCard[element], LevelGenerator::BoardPlace(*element));
  TheLevel().AddAdditionalMove(std::make_unique<WeedSpawnedMove>(card, mainCard));
  inputLock = cardToCome = nullptr;

  const Ref<BoardCard> grown = card;
  grown->OnCardAppearOnBoard();
  grown->InitCard();  // it may have given what it has, and be gone
  mainCard->DetectOverlay();
  mainCard->SetDepths();
  TheLevel().adhocMinigameController().SetNewRevealedBoardCards();
}

void Weed::OnTalonCardUndo() {
  size_t& index = mainCard->cardMechanicsController->weedCardIndex;
  // The index is unsigned and would wrap round below 0.
  if (index > 0) --index;
  MoveIndicatorCO();
}

// ---- The marker

Routine Weed::MoveIndicatorCO() {
  // A lock of its own, apart from inputLock, kept until the routine ends.
  const Hold lock = TheLevel().LockInput(BlockInputType::All);
  if (nextCardIndicator) {
    Animator& marker = nextCardIndicator->Get<Animator>();
    marker.Play("Hide");
    // Waits as long as the "Hide" state lasts; ShowNextCardIndicator then destroys the old marker.
    co_await Seconds(marker.State().seconds);
  }
  ShowNextCardIndicator();
}

void Weed::HideIndicator() {
  if (nextCardIndicator) nextCardIndicator->Get<Animator>().Trigger("Hide");
}

void Weed::ShowNextCardIndicator() {
  if (TheLevel().botEnabled()) return;
  // Before the check for a next card, so that no marker is left once the last one has grown.
  if (nextCardIndicator) nextCardIndicator->Destroy();
  const CardElement* next = NextElement();
  if (!next) return;
  SceneObject& marker = nextCardIndicatorTemplate->Instantiate();
  marker.SetWorldPosition(LevelGenerator::BoardPlace(*next) + indicatorOffset);
  marker.SetWorldRotation(next->ConvertRotation());
  marker.Get<Animator>().Trigger("Show");
  nextCardIndicator = marker;
  Manager::Get<AudioManager>()->PlaySound("game_scard_weed_flowerappear");
}
