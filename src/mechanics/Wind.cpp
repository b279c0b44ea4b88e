/*
 * Blows a list of cards away, one for each gust of the "Blow" clip. Init stores the list and
 * starts the clip, which calls GotoNextCard for each gust. The gust that uses up the list also
 * ends the wind: the holds are freed, the level goes on and the callback runs. The object itself
 * stays until the clip calls Disable.
 */
#include "mechanics/Wind.h"

#include "engine/Animator.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "mechanics/Blanket.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/StreakManager.h"
#include "sound/AudioManager.h"

DESCRIBE(Wind, spawnPosition, GotoNextCard, Disable)

void Wind::Validate() const {
  Get<Animator>().NeedsStates({"Blow"});
  Get<Animator>().NeedsCalls({"GotoNextCard", "Disable"});
}

void Wind::Init(std::vector<Ref<BoardCard>> cards, bool counts, bool undoable, Action afterwards) {
  // Kept until OnWindEnd. It also tells GotoNextCard whether there is still work, so gusts after
  // the last card do nothing.
  running = Manager::Get<BoosterManager>()->Run();
  cardsToBlow = std::move(cards);
  countStreak = counts;
  isRevertable = undoable;
  callback = std::move(afterwards);
  Owner().SetWorldPosition(spawnPosition);

  AudioManager& audio = *Manager::Get<AudioManager>();
  audio.PlaySound("game_scard_wind_activate");
  audio.PlaySound("game_scard_wind_cardblow");
  for (const Ref<BoardCard>& card : TheLevel().boardCards) {
    if (card->cardItem->isAffectedByWind) card->ShakeOnWind();
  }
  for (const Ref<Blanket>& blanket : Manager::Get<SpecialMechanicsManager>()->blankets) {
    blanket->ShakeOnWind();
  }
  Get<Animator>().Play("Blow");
}

void Wind::GotoNextCard() {
  if (!running) return;  // this gust blows for the look of it
  collecting = Manager::Get<BoosterManager>()->collectingWinds.Take();
  // An empty list skips this, and the first gust just ends the wind. A card that is gone, covered
  // or blocked is passed over but still uses up its gust.
  if (currentIndex < cardsToBlow.size()) {
    const Ref<BoardCard> card = cardsToBlow[currentIndex++];
    // A weed may have covered it meanwhile.
    const bool isOpen = card && card->currentState == CardState::OnBoardRevealed;
    if (isOpen && !card->isBlocked) BlowCard(*card);
  }
  if (currentIndex >= cardsToBlow.size()) OnWindEnd();
}

void Wind::BlowCard(BoardCard& card) {
  // Playing the card may destroy it; this reference shows below whether its flag can still be put
  // back.
  const Ref<BoardCard> blown = card;
  card.isCountingStreak = countStreak;
  // Under a vine the card loses only the vine and stays on the board.
  if (card.IsUnderVine()) {
    if (isRevertable) {
      TheLevel().AddAdditionalMove(std::make_unique<CutVineByCardMove>(blown, nullptr));
    }
    card.cardMechanicsController->OnVineCut();
  } else {
    // Recorded before the card is played, while its place and isWeeded are still those to return
    // to.
    if (isRevertable) {
      TheLevel().AddAdditionalMove(std::make_unique<BoardToPileMove>(
          blown, card.PlaceOnBoard(), card.cardMechanicsController->isWeeded));
    }
    TheLevel().PlayWhateverFits(card, false);
  }
  if (blown) blown->isCountingStreak = true;
}

void Wind::OnWindEnd() {
  running = collecting = nullptr;
  Manager::Get<StreakManager>()->isRewardRunning = false;
  TheLevel().GoOn();
  callback();
}

void Wind::Disable() { Owner().Destroy(); }
