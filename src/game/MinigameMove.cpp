#include "game/MinigameMove.h"

#include <algorithm>

#include "engine/Log.h"
#include "engine/TypeName.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/MinigameTweeningController.h"
#include "game/MinigameUndoController.h"
#include "game/Pile.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/StreakManager.h"
#include "player/CurrencyManager.h"

MinigameMove::MinigameMove(Ref<BoardCard> card)
    : card(card), countedForStreak(card && card->isCountingStreak) {}

bool MinigameMove::Revert() {
  if (!FitsTheTable()) {
    LogError("[ADHOC] sth wrong!!!!!");
    return false;
  }
  const std::string type = TypeName(typeid(*this));
  Log("[ADHOC] " + type.substr(type.rfind(':') + 1));
  for (const auto& effect : additionaleMoves) {
    if (effect->CanRun()) effect->Revert();
  }
  Run();
  return true;
}

// ---- Cards on the pile

static bool LiesOnPile(const Ref<BoardCard>& card) {
  const auto& cards = TheLevel().pile()->pilledCards;
  return card && std::ranges::find(cards, card) != cards.end();
}

// With the card's flight its lock and its place among the moving cards go, too.
static void TakeFromPile(const MinigameMove& move) {
  TheLevel().pile()->Remove(move.card);
  move.card->Stop();
  move.card->EnableCollider();
  if (move.countedForStreak) Manager::Get<StreakManager>()->OnUndoCard(move.streakValue);
}

bool BoardToPileMove::FitsTheTable() const { return LiesOnPile(card); }

void BoardToPileMove::Run() {
  TakeFromPile(*this);
  if (TheLevel().pile()->pilledCards.empty()) TheLevel().GetTaloonCard();
  card->FlyHome(place);
  card->cardMechanicsController->OnUndo(isWeeded);
  TheLevel().minigameUndoController().TellUntaken(*card);
}

bool TaloonToPileMove::CanRun() const {
  return !TheLevel().CheckIfInputIsBlocked(BlockInputType::Talon);
}

bool TaloonToPileMove::FitsTheTable() const {
  const auto& cards = TheLevel().pile()->pilledCards;
  // On it lies at most what came later with this very move, like the partner of a roped card, and
  // what was bought before that one came: it stays.
  const auto mayLieOnIt = [this](const Ref<BoardCard>& above) {
    return above->beforePileState == CardState::Reward ||
           std::ranges::any_of(
               additionaleMoves, [&above](const auto& move) { return move->card == above; });
  };
  const auto place = std::ranges::find(cards, card);
  return card && place != cards.end() && std::all_of(place + 1, cards.end(), mayLieOnIt);
}

void TaloonToPileMove::Run() {
  TakeFromPile(*this);
  TheLevel().UndoPilledCardToTaloon(*card);
}

// ---- What a move has caused

static bool IsHandedOver() { return !Manager::Get<StreakManager>()->IsRewardWaiting(); }

bool RewardToPileMove::CanRun() const { return IsHandedOver(); }
bool CurrencyAddedMove::CanRun() const { return IsHandedOver(); }

void RewardToPileMove::Run() {
  if (card) TheLevel().UndoRewardCard(*card, 1);
}

void CurrencyAddedMove::Run() {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  // The undo is paid from them, too, and some may have been spent before.
  const int left = currency.coinsAmount - Manager::Get<BoosterManager>()->GetPriceToPay();
  const int taken = std::clamp(left, 0, amount);
  if (taken == 0) return;
  currency.AnimateCounter(-taken);
  currency.AddCurrency(-taken);
}

void CutVineByCardMove::Run() {
  if (card) card->cardMechanicsController->ShowVine();
  if (countedForStreak) Manager::Get<StreakManager>()->OnUndoCard(streakValue);
  if (!cuttingCard) return;

  TheLevel().AddToPile(*cuttingCard);
  cuttingCard->Owner().SetActive(true);
  cuttingCard->Owner().SetWorldAngles(Vec3(0));
  cuttingCard->Stop();
  TheLevel().minigameTweeningController().MoveBoardCardToPile(*cuttingCard, false, {});
}
