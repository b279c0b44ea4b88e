/*
 * Plays through the life of a competition: invitation, table, points, end and prizes. Nearly all
 * of it hangs on Season, which starts a server with a single competition, takes the player past
 * its intro screen and then lets a case press widgets by their paths. The end of a competition has
 * to be set twice, in the server's shared record and in the client's own end time. What the client
 * has sent is read from the lines that the server logs, and what the player sees from the current
 * place and its labels.
 */
#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "engine/Text.h"
#include "game/BoardCard.h"
#include "game/Visitor.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeaguesManager.h"
#include "mechanics/SpecialItemsManager.h"
#include "protocol/Messages.h"
#include "server/GameServer.h"
#include "story/SagaManager.h"

namespace {

// A player while one of the server's competitions runs.
struct Season : Visitor {
  explicit Season(const std::string& competition, int levelsWon = 0, const std::string& model = "")
      : Visitor({{"server.json", Only(competition)}, {"model/other.json", With(model)}}) {
    // Keeps what follows " > " (three characters), so that an entry begins with the message's
    // name, as Heard expects; lines without it are dropped. The lambda holds this season's
    // address, so a Season must stay where it was built.
    server.log = [this](const std::string& line) {
      const size_t from = line.find(" > ");
      if (from != line.npos) heard.push_back(line.substr(from + 3));
    };
    TakePresents(server);
    EndOffers(server);
    if (levelsWon > 0) WinLevels(levelsWon);
    Wait(1);
    if (levelsWon > 0) OpenGarden().Press("Panel/Close");  // he is asked for a rating first
    CHECK(Place() == "LeagueIntroScreen");
    TheLeagues().SetNameWasSet();
    Press("Panel/Play");
  }

  // As content has it, but now, for a long time and for new players, too.
  static std::string Only(const std::string& id) {
    std::ifstream file(PROJECT_FOLDER "/content/server.json");
    // The last argument lets the parser skip comments in the file. A syntax error throws, which
    // ends the case at once.
    auto settings = nlohmann::json::parse(file, nullptr, true, true);
    auto& leagues = settings["leagues"];
    leagues["fromLevel"] = leagues["pauseSeconds"] = 0;
    // The exchange empties the list in the settings and hands the old one to the loop, which works
    // on copies. Just the competition with the wanted id is written back; an unknown id leaves the
    // list empty.
    for (nlohmann::json competition : std::exchange(leagues["competitions"], {})) {
      if (competition["id"] != id) continue;
      competition["seconds"] = 1'000'000'000;
      // Replaced only where it exists, so that competitions without weights don't gain the key.
      if (competition.contains("itemWeights")) competition["itemWeights"] = {0, 0, 5};
      leagues["competitions"] = {competition};
    }
    return settings.dump();
  }

  // The model's own values, and these: "key": value.
  static std::string With(const std::string& values) {
    // The values are put between braces and parsed as an object, so they have to be written as
    // JSON, with quoted keys. The update replaces whole top-level values and leaves the other keys
    // of the model as they are.
    std::ifstream file(PROJECT_FOLDER "/content/model/other.json");
    auto model = nlohmann::json::parse(file, nullptr, true, true);
    model.update(nlohmann::json::parse("{" + values + "}"));
    return model.dump();
  }

  Season& OpenGarden() {  // anew
    TheScreens().SetState("MainHubState");
    Wait(2);
    return *this;
  }
  // A competition can bring its own button, as "masters" does, so the path can be given. The
  // REQUIRE stops the case if the level isn't open by then, before WinLevel plays on something
  // else.
  Season& EnterLevel(const std::string& playButton = "Below/PlayButton") {
    Press(playButton).Press("Panel/Start Game").Wait(9);
    REQUIRE(Place() == "MinigameState");
    return *this;
  }
  Season& WinLevel() {
    while (!TheLevel().gameFinished()) {
      // Goes through a copy, because playing a card can change the list of revealed cards during
      // the loop. The wait after each round gives the cards time to move before the next look at
      // them.
      for (const Ref<BoardCard>& card : std::vector(TheLevel().revealedBoardCards)) {
        TheLevel().PlayWhateverFits(*card);
      }
      Wait(0.5);
    }
    Wait(10);
    REQUIRE(Place() == "WinGameState");
    return *this;
  }

  // For both clocks.
  void EndCompetition() {
    // The server's record is shared by the whole group, so the end is set there and not in the
    // player's own data. The client goes by its own end time, which is why that one is moved to
    // the past as well.
    server.server().LetHappen(1, [](Turn& turn) {
      turn.Shared<records::League>(turn.player.league().group()).set_endsat(turn.now);
    });
    TheLeagues().currentLeagueEndTime = 0;
  }

  void BeginAnew() {  // the same competition
    // Wipes both the group's record and the player's note of his last end, so that nothing of the
    // former round is left on the server. The cases call it after EndCompetition and the claim.
    server.server().LetHappen(1, [](Turn& turn) {
      turn.Shared<records::League>(turn.player.league().group()).Clear();
      turn.player.mutable_league()->clear_lastend();
    });
  }

  // Compares only the beginning of a line: a bare name counts the message with whatever content,
  // while a name followed by its JSON counts just those with that content.
  int Heard(const std::string& message) const {
    return static_cast<int>(std::ranges::count_if(
        heard, [&message](const std::string& line) { return line.starts_with(message); }));
  }
  std::string Label(const std::string& path) const { return At(path).Get<Text>().GetText(); }

  std::vector<std::string> heard;  // by the server
};

}  // namespace

TEST_CASE("the table of a competition lends the garden's play button, and gives it back") {
  Season season("springCup");
  CHECK(season.Label("Right/LeagueButton/Button/Badge/Label") == "#16");

  season.Press("Right/LeagueButton/Button");
  REQUIRE(season.Place() == "LeaguesState");
  CHECK(season.At("Panel/Player").IsActive());
  season.Press("Panel/Close").Press("Below/PlayButton");
  CHECK(season.Place() == "StartGameState");
  season.Press("Panel/Close");

  // Now the start panel is opened from the table instead of the garden. Closing it has to leave
  // the garden's own button active, although the table showed a play button meanwhile.
  season.Press("Right/LeagueButton/Button").Press("Panel/Play/PlayButton");
  CHECK(season.Place() == "StartGameState");
  season.Press("Panel/Close");
  CHECK(season.At("Below/PlayButton").IsActive());
}

TEST_CASE("an invitation waits for the next garden when something else takes this one's place") {
  Season season("springCup");
  season.EndCompetition();
  season.Wait(2).Press("Panel/Claim").Open("SettingsState");
  season.BeginAnew();
  season.Wait(2);
  // Queued for the garden while the settings still cover it, so that it runs once they are popped
  // and puts the shop in the garden's place. The invitation is due at the same moment and must not
  // get lost.
  TheScreens().EnqueueState(
      "MainHubState", TheScreens().Do([] { TheScreens().SetState("ShopState"); }), 5);
  TheScreens().PopState();
  season.Wait();
  REQUIRE(season.Place() == "ShopState");
  season.OpenGarden();
  CHECK(season.Place() == "LeagueIntroScreen");
}

TEST_CASE("who comes back into the garden is invited to a competition before he sees an offer") {
  Season season("springCup");
  season.EndCompetition();
  season.Wait(2).Press("Panel/Claim");
  TheScreens().SetState("ShopState");
  season.Wait();
  season.BeginAnew();
  // The offer comes while the player is still in the shop, so that it and the invitation are both
  // waiting when the garden opens. The offer must show only after the intro is done with.
  messages::NewOfferNotification news;
  news.mutable_offer()->set_name("tools");
  news.mutable_offer()->set_itemid1("offer tools");
  news.mutable_offer()->set_prefab("One");
  news.mutable_offer()->set_duration(7200);
  season.server.server().Push(1, news);
  season.Wait(2);
  season.OpenGarden();
  CHECK(season.Place() == "LeagueIntroScreen");
  season.Press("Panel/Play").Wait(2);
  CHECK(season.Place() == "OfferpackState");
}

TEST_CASE(
    "a tournament that ends during a level waits for the garden, and pays what it shows once") {
  Season season("springCup");
  season.EnterLevel();
  season.EndCompetition();
  season.WinLevel();
  // The win panel is still open here. The request for the result goes out only on the way back to
  // the garden, after the points of this level were sent.
  CHECK(season.Heard("LeagueFinishedRequest") == 0);
  season.Press("Panel/Continue").Wait(5);
  CHECK(TheLevel().levelProgress == 1);
  CHECK(season.Heard("LeagueAddPointsRequest") == 1);
  CHECK(season.Heard("LeagueFinishedRequest") == 1);
  REQUIRE(season.Place() == "LeagueEndState");

  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  const int before = currency.coinsAmount;
  // The prize is read from the panel, so the case compares what was shown with what is paid,
  // whatever amount the content sets.
  const int prize = std::stoi(season.Label("Panel/Rewards/1/Counter"));
  // The button is hit twice in a row; the second hit must not pay again.
  season.Tap("Panel/Claim").Press("Panel/Claim");
  CHECK(season.Place() == "MainHubState");
  CHECK(currency.coinsAmount == before + prize);
  // A prize that was credited only on the client would be gone after this answer, and one that the
  // server paid twice would show.
  currency.AddCurrency(0);  // the server says how many there are
  season.Wait();
  CHECK(currency.coinsAmount == before + prize);
}

TEST_CASE("who loses a level when the tournament is over finds its end instead of another try") {
  for (const bool isTold : {false, true}) {  // by the server, as soon as it knows of the loss
    Season season("springCup");
    season.EnterLevel();
    season.EndCompetition();
    TheLevel().GameOver();
    season.Wait(1);
    if (isTold) TheLeagues().FinishLeague();
    season.Wait(7);
    // The negation binds first: the config has to be gone exactly when the client was told. In
    // both rounds the panel then has a Finish button that leads to the end screen.
    CHECK(!TheLeagues().currentLeagueConfig == isTold);
    season.Press("Panel/Finish").Wait(5);
    CHECK(season.Place() == "LeagueEndState");
    season.Press("Panel/Claim");
    // With the prize claimed, a lost level offers another try again.
    season.EnterLevel();
    TheLevel().GameOver();
    CHECK(season.Wait(8).At("Panel/Again").IsActive());
  }
}

TEST_CASE("a tournament that ends on the way into a level pays when the player is back") {
  Season season("springCup");
  // Does by hand what EnterLevel does, because that would wait until the level is open. The end
  // has to fall between the start button and the level.
  season.Press("Below/PlayButton").Tap("Panel/Start Game");
  season.EndCompetition();
  season.Wait(9);
  season.WinLevel().Press("Panel/Continue").Wait(5);
  CHECK(season.Place() == "LeagueEndState");
}

TEST_CASE("two ladybirds hide beneath the cards, and count for who wins the level") {
  Season season("specialItem");
  season.EnterLevel().WinLevel();
  CHECK(Manager::Get<SpecialItemsManager>()->collectedItems == 2);
  CHECK(season.Label("Panel/Found/Count") == "2x");
  season.Press("Panel/Continue").Wait(5);
  // Both ladybirds go to the server in a single message with a delta of 2, not in two messages of
  // 1.
  CHECK(season.Heard(R"(AddItem {"delta":2,"itemName":"ladybird"})") == 1);
  CHECK(season.Label("LeaguePanelAnchor/Trophies/Amount") == "2");
}

TEST_CASE("who has won all levels plays those of the masters, and counts them anew") {
  Season season("masters", 1000);
  // Read back instead of assuming 1000, since only the comparison before and after the masters'
  // levels matters.
  const int levelsWon = TheLevel().levelProgress;
  Manager::Get<SagaManager>()->SetSagaWithDevSettings(2);  // where he was last
  // The masters' labels count from 1 and go up with each win, while the player's ordinary
  // progress, checked after the loop, stays where it was.
  for (const std::string level : {"1", "2"}) {
    CHECK(season.Label("Below/LeaguePlayButton/Label") == "Level " + level);
    season.EnterLevel("Below/LeaguePlayButton").WinLevel();
    CHECK(season.Label("Panel/Title") == "Round " + level);
    CHECK(season.Label("Panel/Description") == "Every win takes you up the table.");
    season.Press("Panel/Continue").Wait(5);
    CHECK(season.Place() == "MainHubState");
  }
  CHECK(TheLevel().levelProgress == levelsWon);
  CHECK(TheLevel().GetLevelProgress() == levelsWon);  // the prices go by it
  CHECK(season.Heard("FinishedLevelLeagueRequest") == 2);
  CHECK(season.Heard(R"(LeagueAddPointsRequest {"delta":5})") == 2);  // three stars, and the win

  season.EndCompetition();
  season.Wait(2).Press("Panel/Claim");
  // The ordinary button has to come back even for a player who has no ordinary level left to win.
  CHECK(season.At("Below/PlayButton").IsActive());
}

TEST_CASE("the table has the player first among equals, and where the server says when he is far") {
  Season season("springCup");
  // Feeds an answer straight to the client and writes the table as text: each row with points
  // gives its rank, and the player's has "you" behind it. The ordered JSON keeps the rows as
  // listed, so a case decides who comes first in the answer.
  const auto rank = [](const nlohmann::ordered_json& points, int place) {
    messages::GetRankResponse answer;
    answer.set_ranks(points.dump());
    answer.set_place(place);
    TheLeagues().OnDataPrepared(answer);
    std::string table;
    for (const LeagueLeaderboardSlotData& row : TheLeagues().currentLeagueLeaderboardData) {
      if (row.trophyCount > 0) table += std::to_string(row.rank) + (row.isPlayer ? "you " : " ");
    }
    return table;
  };
  // The player is listed last and his points come as text, yet he is second: 12 points are ahead
  // of him, and among the two with 10 he goes first.
  CHECK(rank({{"b", 12}, {"a@robin", 10}, {"you", "10"}}, 2) == "1 2you 3 ");
  CHECK(TheLeagues().currentLeagueLeaderboardData.size() == 20);  // bots have no points

  // The rivals have 100 down to 77 points, the player 3. His row is the 25th, but it has to show
  // the server's place, 28 and then 37. His rewards go by that place too: 28 still has one, 37 has
  // none.
  nlohmann::ordered_json many;
  for (int i = 0; i < 24; ++i) many["rival " + std::to_string(i)] = 100 - i;
  many["you"] = 3;
  CHECK(rank(many, 28).ends_with("24 28you "));
  CHECK(TheLeagues().GetPlayerData()->rewards.size() == 1);
  CHECK(rank(many, 37).ends_with("24 37you "));
  CHECK(TheLeagues().GetPlayerData()->rewards.empty());

  CHECK(rank({{"b", 12}}, 1) == "1 ");
  CHECK(!TheLeagues().GetPlayerData());
  // These points are no number. Rows without points would be missing from the text, so "1 " is the
  // table of the answer before, which stays; the mistake is logged once.
  CHECK(rank({{"b", "many"}}, 1) == "1 ");
  CHECK(season.app.logger->TakeErrors().size() == 1);
}

TEST_CASE("a mistaken model brings no bots into the table, or so many that there is an end") {
  // With -20 only the two rows of the answer remain. With 2000000000 the table stops at 1000 rows,
  // these two included.
  for (const auto& [wanted, rows] : {std::pair("-20", 2), {"2000000000", 1000}}) {
    Season season(
        "springCup", 0, R"("tournament.amount.to.fill.with.bots": )" + std::string(wanted));
    messages::GetRankResponse answer;
    answer.set_ranks(R"({ "rival": 12, "you": 10 })");
    TheLeagues().OnDataPrepared(answer);
    CHECK(std::ssize(TheLeagues().currentLeagueLeaderboardData) == rows);
  }
}

TEST_CASE("who was away while two competitions ended has the prizes of both") {
  Season season("springCup");
  const int coins = Manager::Get<CurrencyManager>()->coinsAmount;
  season.Open("SettingsState");
  // Both results arrive while the settings cover the garden, so that neither can be shown before
  // the other is there. One claim then has to pay 200 + 30 = 230.
  for (const char* prize : {"200", "30"}) {
    messages::LeagueFinished result;
    result.set_id("springCup");
    result.set_rewards("CURRENCY");
    result.set_amounts(prize);
    season.server.server().Push(1, result);
  }
  season.Wait().Press("Panel/Close").Wait(2);
  REQUIRE(season.Place() == "LeagueEndState");
  season.Press("Panel/Claim").Wait(2);
  CHECK(Manager::Get<CurrencyManager>()->coinsAmount == coins + 230);
}

TEST_CASE("a competition that can't be read is none, and the game goes on") {
  Season season("springCup");
  // In turn: an unknown id, content that isn't JSON, content without any places, two amounts for a
  // single type, and places that all end at 0, so that nobody would win. The first one must also
  // remove the competition that Season has started.
  const struct {
    const char *id, *content;
  } broken[] = {{"unheardOf", "{}"}, {"springCup", "no prizes"}, {"springCup", "{}"},
      {"springCup", R"({"goldLowestPlace": 1, "silverLowestPlace": 1, "bronzeLowestPlace": 1,
          "kasztanLowestPlace": 1, "goldAmount": "5@2", "goldType": "CURRENCY"})"},
      {"springCup", R"({"goldLowestPlace": 0, "silverLowestPlace": 0, "bronzeLowestPlace": 0,
          "kasztanLowestPlace": 0})"}};
  for (const auto& [id, content] : broken) {
    CAPTURE(content);
    messages::LeagueAvailable news;
    news.set_id(id);
    news.set_content(content);
    news.set_goals("STARS.x");
    season.server.server().Push(1, news);
    season.Wait();
    CHECK(!season.app.logger->TakeErrors().empty());
    CHECK(!TheLeagues().currentLeagueConfig);
  }

  messages::LeagueAvailable news;  // one of its goals can't be read
  news.set_id("springCup");
  news.set_content(R"({"goldLowestPlace": 1, "silverLowestPlace": 1, "bronzeLowestPlace": 1,
      "kasztanLowestPlace": 1, "goldAmount": "5", "goldType": "CURRENCY"})");
  news.set_time(1000);
  // The goal that can't be read is left out with one error, and the other still counts: a won
  // level scores once with the multiplier 2, hence the 2 below.
  news.set_goals("STARS.x@LEVELS.2");
  season.server.server().Push(1, news);
  season.Wait();
  CHECK(season.app.logger->TakeErrors().size() == 1);
  CHECK(TheLeagues().currentLeagueConfig->GetScore(true) == 2);

  // A result for an unknown id is logged and shows nothing, so the garden's play button still has
  // to work.
  messages::LeagueFinished result;
  result.set_id("unheardOf");
  season.server.server().Push(1, result);
  season.Wait();
  CHECK(season.app.logger->TakeErrors().size() == 1);
  season.Press("Below/PlayButton");
  CHECK(season.Place() == "StartGameState");
}
