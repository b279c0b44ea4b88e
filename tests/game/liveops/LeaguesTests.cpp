#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/Text.h"
#include "game/BoardCard.h"
#include "game/Visitor.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeaguesManager.h"
#include "mechanics/SpecialItemsManager.h"

namespace {

// A player while one of the server's competitions runs.
struct Season : Visitor {
  explicit Season(const std::string& competition) : Visitor({{"server.json", Only(competition)}}) {
    server.log = [this](const std::string& line) {
      const size_t from = line.find(" > ");
      if (from != line.npos) heard.push_back(line.substr(from + 3));
    };
    TakePresents(server);
    EndOffers(server);
    Wait(1);
    CHECK(Place() == "LeagueIntroScreen");
    TheLeagues().SetNameWasSet();
    Press("Panel/Play");
  }

  // As content has it, but now, for a long time and for new players, too.
  static std::string Only(const std::string& id) {
    std::ifstream file(PROJECT_FOLDER "/content/server.json");
    auto settings = nlohmann::json::parse(file, nullptr, true, true);
    auto& leagues = settings["leagues"];
    leagues["fromLevel"] = leagues["pauseSeconds"] = 0;
    for (nlohmann::json competition : std::exchange(leagues["competitions"], {})) {
      if (competition["id"] != id) continue;
      competition["seconds"] = 1'000'000'000;
      if (competition.contains("itemWeights")) competition["itemWeights"] = {0, 0, 5};
      leagues["competitions"] = {competition};
    }
    return settings.dump();
  }

  Season& EnterLevel() {
    Press("Below/PlayButton").Press("Panel/Start Game").Wait(9);
    REQUIRE(Place() == "MinigameState");
    return *this;
  }
  Season& WinLevel() {
    while (!TheLevel().gameFinished()) {
      for (const Ref<BoardCard>& card : std::vector(TheLevel().revealedBoardCards)) {
        TheLevel().PlayWhateverFits(*card);
      }
      Wait(0.5);
    }
    Wait(10);
    REQUIRE(Place() == "WinGameState");
    return *this;
  }

  int Heard(const std::string& message) const {
    return static_cast<int>(std::ranges::count_if(
        heard, [&message](const std::string& line) { return line.starts_with(message); }));
  }
  std::string Label(const std::string& path) const {
    return Layout().At(path)->Get<Text>().GetText();
  }

  std::vector<std::string> heard;  // by the server
};

}  // namespace

TEST_CASE("the table of a competition lends the garden's play button, and gives it back") {
  Season season("springCup");
  CHECK(season.Label("Right/LeagueButton/Button/Badge/Label") == "#16");

  season.Press("Right/LeagueButton/Button");
  REQUIRE(season.Place() == "LeaguesState");
  CHECK(season.Layout().At("Panel/Player")->IsActive());
  season.Press("Panel/Close").Press("Below/PlayButton");
  CHECK(season.Place() == "StartGameState");
  season.Press("Panel/Close");

  season.Press("Right/LeagueButton/Button").Press("Panel/Play/PlayButton");
  CHECK(season.Place() == "StartGameState");
  season.Press("Panel/Close");
  CHECK(season.Layout().At("Below/PlayButton")->IsActive());
}

TEST_CASE(
    "a tournament that ends during a level waits for the garden, and pays what it shows once") {
  Season season("springCup");
  season.EnterLevel();
  TheLeagues().currentLeagueEndTime = 0;
  season.WinLevel();
  CHECK(season.Heard("LeagueFinishedRequest") == 0);
  season.Press("Panel/Continue").Wait(5);
  CHECK(TheLevel().levelProgress == 1);
  CHECK(season.Heard("LeagueAddPointsRequest") == 1);
  CHECK(season.Heard("LeagueFinishedRequest") == 1);
  REQUIRE(season.Place() == "LeagueEndState");

  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  const int before = currency.coinsAmount;
  const int prize = std::stoi(season.Label("Panel/Rewards/1/Counter"));
  season.Tap("Panel/Claim").Press("Panel/Claim");
  CHECK(season.Place() == "MainHubState");
  CHECK(currency.coinsAmount == before + prize);
  currency.AddCurrency(0);  // the server says how many there are
  season.Wait();
  CHECK(currency.coinsAmount == before + prize);
}

TEST_CASE("two ladybirds hide beneath the cards, and count for who wins the level") {
  Season season("specialItem");
  season.EnterLevel().WinLevel();
  CHECK(Manager::Get<SpecialItemsManager>()->collectedItems == 2);
  CHECK(season.Label("Panel/Found/Count") == "2x");
  season.Press("Panel/Continue").Wait(5);
  CHECK(season.Heard(R"(AddItem {"delta":2,"itemName":"ladybird"})") == 1);
  CHECK(season.Label("LeaguePanelAnchor/Trophies/Amount") == "2");
}
