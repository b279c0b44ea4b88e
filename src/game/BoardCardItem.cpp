/*
 * Gives the kinds of card their default answers to a tap and to turning face up. A tap is passed
 * on to the level and the boosters, and only turning face up acts on the card itself.
 */
#include "game/BoardCardItem.h"

#include "engine/WorldText.h"
#include "game/MinigameManager.h"
#include "mechanics/BoosterManager.h"
#include "presentation/TweenConfig.h"
#include "presentation/TweeningManager.h"

DESCRIBE_RECORD(BoardCardItem::CardBotConfig, stackValue, streakValue, cardPriority)
DESCRIBE(BoardCardItem, editorTint, revealMoveConfig, revealColorConfig, isRevealable, isShuffable,
    autoCollect, isFillingStreak, reveableUnderBlocker, isAffectedByWind,
    doesntRequireCollectingToWin, suggestInteraction, omitWeed, setValuesInAdhoc, botConfig, paidAs,
    soundWhenReceived)
OPTIONAL(BoardCardItem, revealMoveConfig, revealColorConfig)

void BoardCardItem::Init(MonoCard& card, int) { card.extraCardsText->Owner().SetActive(false); }

void BoardCardItem::Play(BoardCard& card, bool) {
  MinigameManager& game = TheLevel();
  game.SuggestInteraction();
  if (game.botEnabled()) game.MoveAutoCollectableCards();
  if (card.currentState == CardState::TopTaloon || card.currentState == CardState::Taloon) {
    game.GetTaloonCard();
  }
  FadeInAfterReward();
}

void BoardCardItem::FadeInAfterReward() {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  // The flag is cleared on each tap, so the cards fade in once after a reward card and not again
  // on later taps.
  if (boosters.isRewardCardOnPile) boosters.FadeInAllCards();
  boosters.isRewardCardOnPile = false;
}

void BoardCardItem::Reveal(BoardCard& card) {
  // IsOnBoard also lets a covered card through; its Blink loop then ends without a hint, while
  // ShakeCard is still called.
  if (!card.Owner().IsActive() || !suggestInteraction || !card.IsOnBoard()) return;
  card.Blink(true);
  Manager::Get<TweeningManager>()->ShakeCard(card, false);
}
