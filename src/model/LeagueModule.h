/*
 * Reads two whole numbers for leagues from the shared table on each call: a time in minutes and a
 * table size.
 */
#pragma once

#include "model/ModelModule.h"

class LeagueModule : public ModelModule {
 public:
  int GetLeagueButtonTimeAfterLeagueInMinutes() const {
    return settings->GetInt("league.button.availibility.after.league.in.minutes");
  }
  int GetLeagueAmountToFillWithBots() const {  // players in a table, with the bots
    return settings->GetInt("tournament.amount.to.fill.with.bots");
  }
};
