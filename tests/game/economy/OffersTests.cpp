#include "economy/BonusOfferManager.h"
#include "economy/OfferpackManager.h"
#include "game/economy/Purchases.h"
#include "protocol/Messages.h"

namespace {

void Pay(Visitor& visitor) {
  EndPurchase(visitor.app, "Pay");
  visitor.Wait(3);
}

// Wins so many levels that the server makes its offers, and waits for them.
struct Customer : Visitor {
  explicit Customer(int levels) {
    TakePresents(server);
    WinLevels(levels);
    Wait(4);
  }
};

}  // namespace

TEST_CASE("offers open in the garden one after the other, and what was bought is theirs") {
  Customer visitor(20);
  REQUIRE(visitor.Place() == "OfferpackState");
  CHECK(Label(visitor, "Panel/Tile/Buy/Label") == "€7.99");
  CHECK(Label(visitor, "Panel/Tile/Before/Label") == "€15.99");
  const int before = Coins();
  visitor.Press("Panel/Tile/Buy");
  Pay(visitor);
  CHECK(visitor.Place() == "TransactionCompleteState");
  visitor.Press("Panel/Continue").Wait(2);
  CHECK(Coins() == before + 14000);

  // The second one has a gift, which is given once.
  REQUIRE(visitor.Place() == "OfferpackState");
  int claims = 0;
  visitor.server.log = [&](const std::string& line) {
    claims += line.find("> GetFreeOfferPackRequest") != line.npos;
  };
  const auto* gift = [&]() -> const char* {
    for (const char* tile : {"1", "2", "3"}) {
      if (visitor.Layout().At("Panel/Tiles/" + std::string(tile) + "/Free")->IsActive())
        return tile;
    }
    return nullptr;
  }();
  REQUIRE(gift);
  const std::string button = "Panel/Tiles/" + std::string(gift) + "/ButtonAlternative";
  visitor.Press(button).Wait(2);
  CHECK(Coins() == before + 14500);
  visitor.Press("Panel/Continue").Wait(20);
  CHECK(visitor.Place() == "OfferpackState");  // the others are still for sale
  if (visitor.Layout().At(button)->IsActive()) visitor.Press(button);
  CHECK(claims == 1);

  visitor.Press("Panel/Close").Wait(2);
  CHECK(visitor.Place() == "MainHubState");
  CHECK(visitor.Layout().At("Left/OfferButton/Flowers/Visible")->IsActive());
  visitor.Press("Left/OfferButton/Flowers");
  CHECK(visitor.Place() == "OfferpackState");
}

TEST_CASE("a bonus offer puts something on top of what the shop sells") {
  Customer visitor(0);
  messages::NewOfferNotification news;
  news.mutable_offer()->set_name("Bonus_spring_1");
  news.mutable_offer()->set_text("bonus.spring");
  news.mutable_offer()->set_prefab("Spring");
  news.mutable_offer()->set_mainhubicon("BonusOffer");
  news.mutable_offer()->set_duration(7200);
  visitor.server.server().Push(1, news);
  visitor.Wait(2);
  REQUIRE(visitor.Place() == "BonusOfferState");
  visitor.Press("Panel/GetButton").Wait(3);
  REQUIRE(visitor.Place() == "ShopState");
  CHECK(visitor.Layout().At("BonusTitle")->IsActive());
  CHECK(visitor.Layout().At("Offer/Row/OfferSc/Coins/BonusBadge")->IsActive());
  visitor.Press("Offer/Row/OfferSc/Coins/Buy");
  Pay(visitor);
  visitor.Press("Panel/Continue").Wait(2);
  CHECK(visitor.Place() == "TransactionCompleteState");  // the second one, for the bonus
  CHECK(Label(visitor, "Panel/Coins/CurrencyAmount") == "500");
}

TEST_CASE("offers that make no sense are left out") {
  Customer visitor(0);
  const auto offer = [&](const char* name, int percent, const char* window, const char* item) {
    messages::NewOfferNotification news;
    news.mutable_offer()->set_name(name);
    news.mutable_offer()->set_percentdeal(percent);
    news.mutable_offer()->set_prefab(window);
    news.mutable_offer()->set_itemid1(item);
    visitor.server.server().Push(1, news);
  };
  offer("gratis", 100, "One", "offer tools");
  offer("strange", 20, "../../server", "offer tools");
  offer("unknown", 20, "One", "ghost");
  visitor.Wait(3);
  CHECK(visitor.Place() == "MainHubState");
  CHECK(!Manager::Get<OfferpackManager>()->CurrentUnderButton());
  const auto errors = visitor.app.logger->TakeErrors();
  CHECK(!errors.empty());
  for (const std::string& error : errors) CHECK(error.ends_with("each part must be a name"));
}
