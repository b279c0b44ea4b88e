/*
 * Counts board cards taken in a row and, at the required number, lets the clam's own cards fly out
 * and frees those it holds. OnCardTaken and OnTaloonTaken move the counter; the last card needed
 * calls Open, and from there the animator's clips drive the rest through OnOpenClam and
 * OnHideFinish. Undo enters through Reappear, which sets the flag reappear, and the clip callbacks
 * test it to know whether the clam is opening or closing. Input locks and holds span the
 * animations, so a half-finished opening can't be undone.
 */
#include "mechanics/ClamCracker.h"

#include <algorithm>
#include <ranges>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Collider.h"
#include "engine/WorldText.h"
#include "game/BoardCard.h"
#include "game/MemoryManager.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/PowerUpHints.h"
#include "levels/AdhocMinigameController.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelSetup.h"
#include "mechanics/OnStateExitEventBehaviour.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "presentation/TweeningConfigsSet.h"
#include "sound/AudioManager.h"

DESCRIBE(ClamCracker, streakTextIndicator, badCounter, clamCardsSet, cardSpawnPosition,
    cardSpawningInterval, PlayOpenSoundEvent, OnOpenClam, OnHideFinish, OnReappearClam)

namespace {

// A card or a draw has changed how many are missing.
class ClamStreakMove : public MinigameMove {
 public:
  ClamStreakMove(ClamCracker& clam, int change)
      : MinigameMove(nullptr), clam(clam), change(change) {}

 private:
  // Applies the opposite of what was recorded: a taken card is stored as 1 and gives -1, a draw
  // that lost 3 is stored as -3 and gives 3 back.
  void Run() override {
    if (clam) clam->ChangeStreak(-change);
  }

  Ref<ClamCracker> clam;
  int change;
};

class ClamCrackerMinigameMove : public MinigameMove {
 public:
  explicit ClamCrackerMinigameMove(ClamCracker& clam) : MinigameMove(nullptr), clamCracker(clam) {}

 private:
  void Run() override {
    if (clamCracker) clamCracker->Reappear();
  }

  Ref<ClamCracker> clamCracker;
};

}  // namespace

void ClamCracker::Validate() const {
  if (!streakTextIndicator || !badCounter || !clamCardsSet || !cardSpawnPosition) {
    throw std::runtime_error("A part of the clam is not assigned");
  }
  if (!clamCardsSet->moveConfig) throw std::runtime_error("Its cards have no way to fly");
  Get<Animator>().NeedsTriggers(
      {"Show", "Enter", "Good", "Bad", "Shake", "Open", "Hide", "Reappear", "Close", "Disable"});
  // The clam waits for these calls. Without OnHideFinish, for one, the undo lock taken in Open
  // would stay held.
  Get<Animator>().NeedsCalls({"StartGame", "OnOpenClam", "OnHideFinish", "OnReappearClam"});
}

void ClamCracker::Init(const std::vector<Ref<BoardCard>>& held,
    const std::vector<CardElement*>& inside, int streakToOpen) {
  requiredStreak = streakToOpen;
  cardsInside = inside;
  for (const Ref<WorldText>& number : {streakTextIndicator, badCounter}) {
    number->Owner().SetWorldAngles(Vec3(0));  // upright, however the clam lies
  }
  ShowStreak();
  // For each of them, so that the deck goes on alike whatever the level says.
  for (const CardElement* element : cardsInside) {
    // An element that comes twice keeps its first face, though a random card is drawn each time.
    clammedCardToCard.emplace(element, TheLevel().GetRandomCard(CardColor::None));
  }
  // The flag stays set until the animator leaves the state that carries this behaviour, so
  // callbacks up to then still count as closing.
  if (auto* closing = Get<Animator>().Behaviour<OnStateExitEventBehaviour>()) {
    closing->onStateExitEvent.push_back(Do([this](int) { reappear = false; }));
  }
  CardBlocker::Init(held);
}

void ClamCracker::RegisterSpecialMechanicsItem() {
  auto& clams = Manager::Get<SpecialMechanicsManager>()->clamCrackers;
  // A second call changes nothing: Reappear registers the clam again, whether or not it has left
  // the list by then.
  if (std::ranges::find(clams, Ref(*this)) == clams.end()) clams.push_back(*this);
}
void ClamCracker::UnregisterSpecialMechanicsItem() {
  std::erase(Manager::Get<SpecialMechanicsManager>()->clamCrackers, Ref(*this));
}

// Compares numbers only: with 5 required and 2 in a row, 3 cards in that list are enough and 2 are
// not.
bool ClamCracker::CanPlayFurther() {
  const auto& free = Manager::Get<SpecialMechanicsManager>()->cardsNotBlockedByMechanics;
  return static_cast<int>(free.size()) >= GetStreakLeftToOpen();
}

// ---- It counts

void ClamCracker::ShowStreak() {
  streakTextIndicator->SetText(std::to_string(GetStreakLeftToOpen()));
}

// Moves the counter and its text, but neither opens the clam nor records a move. So undo can use
// it without setting off anything more.
void ClamCracker::ChangeStreak(int by) {
  currentStreak += by;
  ShowStreak();
}

void ClamCracker::OnCardTaken() {
  if (opened) return;
  // Recorded before Open adds its own move, so the count and the opening are two separate steps
  // for undo.
  TheLevel().AddAdditionalMove(std::make_unique<ClamStreakMove>(*this, 1));
  ChangeStreak(1);
  // With 3 required, the third card in a row brings the count from 2 to 3 and opens the clam. The
  // count then stays at 3 until undo takes it back to 2.
  if (currentStreak == requiredStreak) {
    Open();
  } else {
    Get<Animator>().Trigger("Good");
  }
}

void ClamCracker::OnTaloonTaken() {
  if (opened || currentStreak == 0) return;
  // Kept aside because ChangeStreak brings the counter to 0 before the text is set. With 2 in a
  // row the record holds -2 and the counter shows "-2".
  const int lost = currentStreak;
  TheLevel().AddAdditionalMove(std::make_unique<ClamStreakMove>(*this, -lost));
  ChangeStreak(-lost);
  badCounter->SetText("-" + std::to_string(lost));
  Get<Animator>().Trigger("Bad");
}

void ClamCracker::OnGameLost() { Get<Animator>().Trigger("Disable"); }

void ClamCracker::OnPointerDown(const Pointer&) {
  if (opened || TheLevel().CheckIfInputIsBlocked(BlockInputType::All)) return;
  Manager::Get<AudioManager>()->PlaySound("GAME_smechanic_clam_shake");
  Get<Animator>().Trigger("Shake");
}

// ---- It opens

void ClamCracker::Open() {
  // From here on OnCardTaken and OnTaloonTaken return early, so the count stands still while the
  // clam is open.
  opened = true;
  // Held until OnHideFinish, so that undo can't come between the opening and the end of its
  // animation.
  undoLock = TheLevel().LockInput(BlockInputType::Undo);
  // SpawnCardsCO lets go of both holds once the cards have landed; GiveFaces reads cardsToCome to
  // know whether that has happened.
  cardsToCome = TheLevel().cardsToCome.Take();
  cardsInTheAir = TheLevel().cardsMovingToPile.Take();
  TheLevel().AddAdditionalMove(std::make_unique<ClamCrackerMinigameMove>(*this));
  RemoveBlocker();
}

void ClamCracker::RemoveBlocker() {
  // Without its shape the open clam takes no more taps. Reappear switches it on again.
  if (Collider* shape = Find<Collider>()) shape->SetEnabled(false);
  Get<Animator>().Trigger("Open");
}

void ClamCracker::PlayOpenSoundEvent() {
  if (!reappear) Manager::Get<AudioManager>()->PlaySound("GAME_smechanic_clam_open");
}

void ClamCracker::OnOpenClam() {
  if (!reappear) {
    SpawnCardsCO();
    return;
  }
  Get<Animator>().speed = 0;  // until its cards are back
  Manager::Get<AudioManager>()->PlaySound("GAME_smechanic_clam_appear");
}

Vec3 ClamCracker::Mouth() const { return cardSpawnPosition->WorldPosition(); }

// The first card leaves at once and the others follow one interval apart: at 0.1 seconds, the
// third leaves after 0.2. Hide starts when the last one leaves, so OnHideFinish may come before or
// after the landing.
Routine ClamCracker::SpawnCardsCO() {
  boardCards.clear();
  for (CardElement* element : cardsInside) {
    if (!boardCards.empty()) co_await Seconds(cardSpawningInterval);
    BoardCard& card =
        TheLevel().levelGenerator()->BringCard(*element, clammedCardToCard[element], Mouth());
    boardCards.push_back(card);
    clamCardsSet->Run(card.Owner(), card.targetPosition, element->rotationEuler);
  }
  Get<Animator>().Trigger("Hide");
  co_await Seconds(clamCardsSet->moveConfig->time);

  // Must be let go before GiveFaces, which does nothing while cardsToCome is held.
  cardsToCome = cardsInTheAir = nullptr;
  // A copy is walked, so the loop stays valid even if a call changes boardCards. The card is
  // tested again before InitCard in case the first call ended it.
  for (const Ref<BoardCard>& card : std::vector(boardCards)) {
    if (card) card->OnCardAppearOnBoard();
    if (card) card->InitCard();
  }
  GiveFaces();
  TheLevel().powerUpHints().HandlePowerUpAnimation();
  TheLevel().TellPlayersTurn();
}

void ClamCracker::OnHideFinish() {
  if (reappear) {
    // On the way back the held cards are blocked again. The input lock is left alone here, since
    // ReturnCardsCO ends that one.
    for (const Ref<BoardCard>& card : blockedCards) {
      if (!card) continue;
      card->Block();
      card->Hide(false);
    }
    ShadeCards();
  } else {
    // Must be let go before GiveFaces, which does nothing while undo is locked.
    undoLock = nullptr;
    Manager::Get<AudioManager>()->PlaySound("GAME_smechanic_clam_remove");
    RemoveBlock();
    GiveFaces();
  }
}

// The clam has gone a little before its cards lie, or after that where frames are slow.
void ClamCracker::GiveFaces() {
  // Both SpawnCardsCO and OnHideFinish end here. Whichever comes first finds the other's hold
  // still taken and does nothing; the second one goes through, so the deal is told once for each
  // opening.
  const bool areAllFree = !undoLock && !cardsToCome;
  if (areAllFree) TheLevel().adhocMinigameController().SetNewRevealedBoardCards();
}

// ---- It was taken back

void ClamCracker::Reappear() {
  // This takes back the opening alone; the count goes back through its own ClamStreakMove.
  opened = false;
  reappear = true;
  // Blocks all input, where Open blocked undo alone, because the cards are on their way off the
  // board until ReturnCardsCO is done.
  undoLock = TheLevel().LockInput(BlockInputType::All);
  RegisterSpecialMechanicsItem();
  if (Collider* shape = Find<Collider>()) shape->SetEnabled(true);
  Get<Animator>().Trigger("Reappear");
}

void ClamCracker::OnReappearClam() {
  if (reappear) ReturnCardsCO();
}

Routine ClamCracker::ReturnCardsCO() {
  std::erase_if(
      boardCards, [](const Ref<BoardCard>& card) { return !card; });  // it gave what it had
  for (const Ref<BoardCard>& card : boardCards) {
    card->Hide(false);
    card->DisableCollider();
    card->SetState(CardState::None);
  }
  for (const Ref<BoardCard>& card : std::vector(boardCards) | std::views::reverse) {
    // Walked in reverse, the card that came last goes first. It is the one that back() names, so
    // it leaves without a wait.
    if (card != boardCards.back()) co_await Seconds(cardSpawningInterval);
    // None of those that go with it turns up any more.
    std::erase_if(
        card->belowCards, [](const auto& below) { return !below || !below->IsOnBoard(); });
    card->RevealUnderCards();
    card->SetShadowBase(Mouth().z);
    card->ActivateShadow();
    // The card goes back to the pool only when its flight has ended. The callback holds its own
    // copy of the reference, since the loop has moved on by then.
    clamCardsSet->Run(card->Owner(), Mouth(), card->Owner().WorldAngles(), Action(*card, [card] {
      card->Owner().SetActive(false);
      Manager::Get<MemoryManager>()->ReturnPooledCard(card->Owner());
    }));
  }
  // Counted from the start of the last flight, so the earlier cards are in as well before input is
  // freed.
  co_await Seconds(clamCardsSet->moveConfig->time);
  boardCards.clear();
  undoLock = nullptr;
  // OnOpenClam had set the speed to 0, so it must be restored for Close to play.
  Get<Animator>().speed = 1;
  Get<Animator>().Trigger("Close");
}
