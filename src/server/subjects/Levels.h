#pragma once

#include <string>

#include "rules/Tiers.h"
#include "server/GameContent.h"
#include "server/Turn.h"
#include "server/subjects/Leagues.h"

// What normal levels and those of leagues have in common. `finishedBefore`, how many levels the
// player has finished before this one, decides what it costs and pays.

// Takes a free entry or the price. False when there is no such level or the player is too poor.
bool PayForLevel(Turn& turn, const std::string& name, int finishedBefore);

void BookReward(Turn& turn, int finishedBefore);  // for winning, besides what the cards earned

// Both kinds have answers with the same fields.
template <class Reply>
Reply Enter(Turn& turn, const std::string& levelName, int finishedBefore) {
  Reply reply;
  reply.set_success(PayForLevel(turn, levelName, finishedBefore));
  reply.set_currency(turn.player.player().currency());
  if (!reply.success()) return reply;

  reply.set_doublecurrency(turn.player.level().isdoubled());
  reply.set_name(levelName);
  reply.set_background(turn.content.Background(finishedBefore));
  *reply.mutable_adhocconfig() = turn.content.Deal(finishedBefore);
  HideItems(turn, *reply.mutable_adhocconfig());
  return reply;
}
