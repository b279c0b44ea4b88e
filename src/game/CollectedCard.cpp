/*
 * Takes a collected card off the board, pays out what it holds in time with its animation, and
 * destroys it. GiveCards, GiveCoins and GoAway each call LeaveBoard, uncover the cards below and
 * then start a routine that ends in Finish. The hold taken in LeaveBoard is released once the
 * reward is claimed, or in Finish when there is nothing left to claim.
 */
#include "game/CollectedCard.h"

#include "engine/Animator.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "mechanics/Reward.h"
#include "presentation/TweeningConfigsSet.h"
#include "sound/AudioManager.h"

DESCRIBE(CollectedCard)

void CollectedCard::LeaveBoard() {
  BoardCard& card = Get<BoardCard>();
  cardsToCome = TheLevel().cardsToCome.Take();
  // Done before the cards below look for what covers them, so that they don't find this one.
  card.DisableCollider();
  card.SetState(CardState::None);
  card.SetSpriteRenderersLayerAndOrder(1, SortingLayer::Default);
  card.SetExtraCardsTextSortingOrder(2);
}

void CollectedCard::Finish() {
  cardsToCome = nullptr;  // it may be the last card of the level
  TheLevel().DestroyBoardCard(Get<BoardCard>());
}

// ---- Cards for the talon

void CollectedCard::GiveCards(Reward& reward, TweeningConfigsSet& pickUp, Vec3 heldAt) {
  LeaveBoard();
  Manager::Get<AudioManager>()->PlaySound("game_scard_xtra_receive");
  // Uncovering the cards below can set off effects that destroy this one; the Ref is then empty
  // and nothing more is started.
  const Ref<CollectedCard> self = this;
  Get<BoardCard>().RevealUnderCards();
  if (self)
    pickUp.Run(Owner(), heldAt, Vec3(0), Do([this, reward = Ref(reward)] {
      Manager::Get<AudioManager>()->PlaySound("game_scard_xtra_activate");
      GiveCardsCO(reward);
    }));
}

Routine CollectedCard::GiveCardsCO(Ref<Reward> reward) {
  BoardCard& card = Get<BoardCard>();
  Animator& animator = Get<Animator>();
  const int amount = card.amount;
  const auto play = [&animator](const char* clip) -> double {
    animator.Play(clip, 1);
    return animator.State(1).seconds;
  };

  const double seconds = play("ExtraCard");
  co_await Seconds(seconds / 2);
  // The whole amount is claimed at once, halfway through the first clip. The countdown after it is
  // only for show, so the hold needn't last until its end.
  reward->ClaimReward(amount, false);
  cardsToCome = nullptr;
  co_await Seconds(seconds / 2);
  // For an amount of 3 the clip has run once with the full number and now runs again with 2 and 1.
  // For an amount of 1 the loop is skipped.
  for (int left = amount - 1; left > 0; --left) {
    card.SetExtraCardsText(left);
    co_await Seconds(play("ExtraCard"));
  }
  co_await Seconds(play("ExtraHide"));
  Finish();
}

// ---- Coins

void CollectedCard::GiveCoins(Reward& reward) {
  LeaveBoard();
  const Ref<CollectedCard> self = this;
  Get<BoardCard>().RevealUnderCards();
  if (self) GiveCoinsCO(reward);
}

Routine CollectedCard::GiveCoinsCO(Ref<Reward> reward) {
  constexpr double burstSeconds = 0.6, fadeSeconds = 0.8;  // of the clip
  Get<Animator>().Trigger("Show");
  co_await Seconds(burstSeconds);
  reward->ClaimReward(Get<BoardCard>().amount, true);
  cardsToCome = nullptr;
  co_await Seconds(fadeSeconds);
  Finish();
}

void CollectedCard::GoAway() {
  LeaveBoard();
  const Ref<CollectedCard> self = this;
  Get<BoardCard>().RevealUnderCards();
  if (self) GoAwayCO();
}

Routine CollectedCard::GoAwayCO() {
  Get<Animator>().Play("ExtraHide", 1);
  co_await Seconds(Get<Animator>().State(1).seconds);
  Finish();
}
