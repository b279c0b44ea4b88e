/*
 * Opens the update window in its two forms: with a present to collect, and with the way to the
 * store. The present is made from data and kept back before the window opens, and accepting it is
 * then checked against coins, boosters and the server's log.
 */
#include "game/Visitor.h"
#include "player/ModelToRewardsConverter.h"
#include "player/UpdateStateParameter.h"

TEST_CASE("who has updated the game gets his present once, and it is booked once") {
  Visitor visitor;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const int coins = currency.coinsAmount, undos = boosters.GetBoosterCount("UNDO");

  auto update = std::make_shared<UpdateStateParameter>();
  update->type = UpdateWindowType::UPDATE_REWARDS;
  // The two lists are matched by position: 500 of CURRENCY, 2 of UNDO and 1 of DUCKS, which is
  // unknown and ends up as an error while the others are still paid.
  update->present = currency.KeepBack(
      *ModelToRewardsConverter::GetWrappersFromData("500@2@1", "CURRENCY@UNDO@DUCKS"));
  visitor.Open("UpdateState", update);
  CHECK(
      visitor.app.logger->TakeErrors().front() == "[CURRENCY] There is no reward with ID : DUCKS");
  std::string booked;
  // Listening begins after KeepBack, so an empty text means that accepting the present sent no
  // further booking.
  visitor.server.log = [&](const std::string& line) {
    if (line.find("Currency") != line.npos || line.find("Booster") != line.npos) booked += line;
  };
  visitor.Tap("Panel/Buttons/Accept").Press("Panel/Buttons/Accept");

  CHECK(visitor.Place() == "MainHubState");
  CHECK(currency.coinsAmount == coins + 500);
  CHECK(boosters.GetBoosterCount("UNDO") == undos + 2);
  CHECK(booked == "");
}

TEST_CASE("the newest version is in the store, and the game makes room for it") {
  Visitor visitor;
  visitor.Open("UpdateState").Press("Panel/Close");
  CHECK(visitor.Place() == "MainHubState");
  CHECK_FALSE(visitor.app.quits);
  visitor.Open("UpdateState").Press("Panel/Buttons/Accept");
  CHECK(visitor.app.quits);
}
