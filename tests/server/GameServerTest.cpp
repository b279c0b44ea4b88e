/*
 * Plays whole sessions against a server and checks what reaches the game. A TestPlayer logs in as
 * it is made; Ask sends a request and gives its answer as text, the message's name and then its
 * JSON, while Tell sends without waiting for an answer, and pushes gathers what came unasked.
 * Start on the same TestServer runs the server anew over the same folder, so accounts survive and
 * files written before it are read. Connect is a new line for a running game, StartGame a new
 * game, and whether a request counts as a repetition depends on that difference.
 */
#include "server/GameServer.h"

#include <algorithm>
#include <fstream>
#include <limits>
#include <sstream>

#include "server/Console.h"
#include "server/TestServer.h"

TEST_CASE("a new player gets an account, and finds it again at the next start") {
  TestServer server;
  TestPlayer anna(server);
  CHECK(anna.credential.size() == 64);
  CHECK(anna.player.currency() == 1000);
  CHECK(anna.player.playerboosters_size() == 5);  // the game takes a missing one for one owned
  anna.Ask("PlayerCurrencyRequest", R"({"delta": -300})");

  server.Start();
  anna.StartGame();
  CHECK(anna.player.id() == 1);
  CHECK(anna.player.currency() == 700);

  TestPlayer bert(server);
  CHECK(bert.player.id() == 2);
  CHECK(bert.player.currency() == 1000);

  TestPlayer unknown(server);
  // Making this player has already used up account 3. A credential that matches no account is no
  // error but gives a new account, so the next id is 4, with a credential of its own.
  unknown.credential = "' OR 1=1 --";
  unknown.StartGame();
  CHECK(unknown.player.id() == 4);
  CHECK(unknown.credential.size() == 64);
}

TEST_CASE("nobody can log in with what the server keeps or logs") {
  TestServer server;
  TestPlayer anna(server);
  anna.Ask("PlayerCurrencyRequest", R"({"delta": 1})");
  // Shows that the login's answer is logged at all; without this the next check would also pass on
  // an empty log.
  CHECK(server.log.find("LoginResponse") != std::string::npos);
  CHECK(server.log.find(anna.credential) == std::string::npos);

  // Searches the raw bytes of the files, so the credential would be found in whatever table or
  // journal it had been written to.
  for (const auto& file : std::filesystem::directory_iterator(server.folder.path / "data")) {
    std::ostringstream bytes;
    bytes << std::ifstream(file.path()).rdbuf();
    CHECK(bytes.str().find(anna.credential) == std::string::npos);
  }
}

TEST_CASE("a won level pays its reward, and a new one brings a star") {
  TestServer server;
  TestPlayer anna(server);
  // An entry names its level counting from 0, and a missing number is 0, while
  // FinishedLevelRequest counts from 1: entering without a level and finishing level 1 are the
  // same level. The entry costs 100 of the 1000 coins.
  CHECK(anna.Ask("EnterLevelRequest") ==
        R"(EnterLevelResponse {"success":true,"currency":900,"name":"first","background":"pond",)"
        R"("adHocConfig":{"winRate":70}})");
  CHECK(anna.Ask("PlayerCurrencyRequest", R"({"delta": 45})") ==
        R"(PlayerCurrencyResponse {"amount":945})");
  // The level pays 50 on top of the 945. As it is won for the first time, stars and progress go up
  // by one as well.
  CHECK(anna.Ask("FinishedLevelRequest", R"({"finishStateName":"WIN","level":1,"grading":2})") ==
        R"(FinishedLevelResponse {"currency":995,"stars":1,"progress":1})");

  // The same level again earns coins only, and keeps the better stars.
  anna.Ask("EnterLevelRequest");
  CHECK(anna.Ask("FinishedLevelRequest", R"({"finishStateName":"WIN","level":1,"grading":1})") ==
        R"(FinishedLevelResponse {"currency":945,"stars":1,"progress":1})");
  CHECK(anna.Ask("GetLevelsGradingRequest") == R"(GetLevelsGradingResponse {"grading":[8]})");

  // Level 1 is open now that progress is 1. The entry takes 945 to 845, the loss pays nothing, and
  // neither does a win reported for level 7, which wasn't entered.
  anna.Ask("EnterLevelRequest", R"({"level":1})");
  CHECK(anna.Ask("FinishedLevelRequest", R"({"finishStateName":"LOSE","level":2})") ==
        R"(FinishedLevelResponse {"currency":845,"stars":1,"progress":1})");
  CHECK(anna.Ask("FinishedLevelRequest", R"({"finishStateName":"WIN","level":7})") ==
        R"(FinishedLevelResponse {"currency":845,"stars":1,"progress":1})");
}

TEST_CASE("a doubled level pays its reward twice, once") {
  TestServer server;
  // Replaces the settings that the TestServer came with, and takes effect with the Start below.
  // The new player must be made after that, as the one doubled level is part of what a new account
  // gets.
  std::ofstream(server.folder.path / "content/server.json")
      << R"({"newPlayer": {"player": {"currency": 1000}, "level": {"doubledLeft": 1}}})";
  server.Start();
  TestPlayer anna(server);
  CHECK(anna.Ask("EnterLevelRequest").find(R"("doubleCurrency":true)") != std::string::npos);
  anna.Ask("PlayerCurrencyRequest", R"({"delta": 90})");
  anna.Ask("FinishedLevelRequest", R"({"finishStateName":"WIN","level":1})");
  // Entry leaves 900, the 90 are added as they are, and only the level's own reward of 50 is
  // doubled to 100. That makes 1090.
  CHECK(anna.Coins() == 900 + 90 + 100);

  CHECK(anna.Ask("EnterLevelRequest").find("doubleCurrency") == std::string::npos);
  anna.Ask("FinishedLevelRequest", R"({"finishStateName":"WIN","level":1})");
  // The next entry takes 1090 to 990, and the single doubling is used up, so the win pays the
  // plain 50.
  CHECK(anna.Coins() == 990 + 50);
}

TEST_CASE("only a level that was entered pays, but for the very first one") {
  TestServer server;
  TestPlayer anna(server);
  const char* win = R"({"finishStateName":"WIN","level":1,"grading":3})";
  // No entry came before this, and still the first win of a new account is paid: 1000 + 50. Sent
  // again, or for level 2, it needs an entry and changes nothing.
  anna.Ask("FinishedLevelRequest", win);
  CHECK(anna.Coins() == 1050);
  anna.Ask("FinishedLevelRequest", win);
  anna.Ask("FinishedLevelRequest", R"({"finishStateName":"WIN","level":2})");
  CHECK(anna.Coins() == 1050);
}

TEST_CASE("an entry needs an open level and coins, or a free entry") {
  TestServer server;
  TestPlayer anna(server);
  // Fields that are false, zero or empty are left out of the JSON, so a refusal shows by the
  // missing "success". The coins are told all the same, unchanged.
  const std::string refused = R"(EnterLevelResponse {"currency":1000})";
  // With progress 0 only level 0 is open; both the level after it and a negative one are refused.
  CHECK(anna.Ask("EnterLevelRequest", R"({"level":1})") == refused);
  CHECK(anna.Ask("EnterLevelRequest", R"({"level":-1})") == refused);

  // The free entry is used before any coins are: the player still has 1000 afterwards, and the
  // empty answer means that no free entries are left.
  anna.Ask("FreeEntriesRequest", R"({"delta":1})");
  anna.Ask("EnterLevelRequest");
  CHECK(anna.Coins() == 1000);
  CHECK(anna.Ask("FreeEntriesRequest") == "FreeEntriesResponse {}");

  // Leaves 99 coins, one less than the entry to level 0 costs.
  anna.Ask("PlayerCurrencyRequest", R"({"delta":-901})");
  CHECK(anna.Ask("EnterLevelRequest") == R"(EnterLevelResponse {"currency":99})");

  // Progress 4 opens levels 0 to 3. Level 4 is refused although 1099 coins would be plenty, and
  // level 3 costs 300, which leaves 799.
  anna.Ask("MiniGameProgressRequest", R"({"progress":4})");  // all levels played
  anna.Ask("PlayerCurrencyRequest", R"({"delta":1000})");
  CHECK(
      anna.Ask("EnterLevelRequest", R"({"level":4})") == R"(EnterLevelResponse {"currency":1099})");
  CHECK(anna.Ask("EnterLevelRequest", R"({"level":3})").find(R"("currency":799)") !=
        std::string::npos);
}

TEST_CASE("a booster has the price of the level that is played, also of an old one") {
  TestServer server;
  TestPlayer anna(server);
  // Opens level 3, so that level 0 in the first round is an old one. A price that went by progress
  // instead of by the level entered would be the same in both rounds.
  anna.Ask("MiniGameProgressRequest", R"({"progress":3})");
  for (const auto& [level, price] : {std::pair{0, 200}, {3, 350}}) {
    anna.Ask("EnterLevelRequest", R"({"level":)" + std::to_string(level) + "}");
    // Read after the entry, so that the difference is the booster's price alone.
    const int before = anna.Coins();
    anna.Ask("PurchaseBoosterRequest", R"({"boosterId":"SCISSORS"})");
    CHECK(anna.Coins() == before - price);
  }
}

// The steps run in this order on one account, and each expected answer builds on the steps before
// it. A step that is put in, dropped or moved changes the numbers of those that follow.
TEST_CASE("what a player owns is changed and answered") {
  // Coins stop at 0 and at the largest int32 instead of wrapping round: 1000 - 2000 gives 0, which
  // is left out of the answer, and adding 5 to 2147483647 changes nothing. From 1000 again, the
  // boosters cost 200, then 400 and 200, so a usageCnt of 99 only doubles the price and -99 counts
  // like none. With 200 left a usageCnt of 1 is too dear and is refused, and so is a booster
  // number that doesn't exist.
  const struct {
    const char* request;
    const char* json;
    const char* answer;
  } steps[] = {
      {"PlayerCurrencyRequest", R"({"delta":-2000})", "PlayerCurrencyResponse {}"},
      {"PlayerCurrencyRequest", R"({"delta":2147483647})",
          R"(PlayerCurrencyResponse {"amount":2147483647})"},
      {"PlayerCurrencyRequest", R"({"delta":5})",
          R"(PlayerCurrencyResponse {"amount":2147483647})"},
      {"PlayerCurrencyRequest", R"({"delta":-2147482647})",
          R"(PlayerCurrencyResponse {"amount":1000})"},
      {"PurchaseBoosterRequest", R"({"boosterId":"SCISSORS"})",
          R"(PurchaseBoosterResponse {"success":true,"currency":800,"boosterId":"SCISSORS"})"},
      {"PurchaseBoosterRequest", R"({"boosterId":"SCISSORS","usageCnt":99})",
          R"(PurchaseBoosterResponse {"success":true,"currency":400,"boosterId":"SCISSORS"})"},
      {"PurchaseBoosterRequest", R"({"boosterId":"SCISSORS","usageCnt":-99})",
          R"(PurchaseBoosterResponse {"success":true,"currency":200,"boosterId":"SCISSORS"})"},
      {"PurchaseBoosterRequest", R"({"boosterId":"SCISSORS","usageCnt":1})",
          R"(PurchaseBoosterResponse {"currency":200,"boosterId":"SCISSORS"})"},
      {"PurchaseBoosterRequest", R"({"boosterId":7})",
          R"(PurchaseBoosterResponse {"currency":200,"boosterId":7})"},
      {"PlayerDifficultyLevelRequest", R"({"delta":3})",
          R"(PlayerDifficultyLevelResponse {"difficulty":3})"},
      {"LastPlayerMiniGameResultsRequest", R"({"addLastResult":true,"lastResult":true})",
          R"(LastPlayerMiniGameResultsResponse {"result":[false,false,false,false,true]})"},
      {"LastPlayerMiniGameResultsRequest", R"({"addLastResult":true})",
          R"(LastPlayerMiniGameResultsResponse {"result":[false,false,false,true,false]})"},
      {"AddTaskRequest", R"({"taskId":"plant_roses"})",
          R"(AvailableTasksResponse {"taskId":["plant_roses"]})"},
      {"PlayerStarsRequest", R"({"delta":3})", R"(PlayerStarsResponse {"amount":3})"},
      {"TaskFinishedRequest", R"({"taskToRemove":"plant_roses","newTasks":["paint","mow"]})",
          R"(TaskFinishedResponse {"tasks":["paint","mow"]})"},
      {"PlayerStarsRequest", "{}", R"(PlayerStarsResponse {"amount":2})"},
      {"WateringUseRequest", "{}",
          R"(WateringUseResponse {"success":true,"currency":700,"time":60})"},
      {"WateringUseRequest", "{}", R"(WateringUseResponse {"currency":700,"time":60})"},
      {"TranslationRequest", R"({"Language":"German"})",
          R"(TranslationResponse {"Translation":"{\"hello\":\"Hallo\"}"})"},
      {"TranslationRequest", R"({"Language":"../server"})",
          R"(TranslationResponse {"Translation":"{\"hello\":\"Hello\"}"})"},
      {"CheckVersionRequest", "{}",
          R"(CheckVersionResponse {"gameVersion":"1.0","currentGameVersion":"1.0"})"},
  };

  TestServer server;
  TestPlayer anna(server);
  // The last results are a row of five: a new one comes in at the end and the oldest drops out.
  // Finishing a task takes one star, 3 to 2. Watering brings 500 coins, 200 to 700, but a second
  // try within the waiting time brings none. A language that can't be had, or a name shaped like a
  // path, gets the English text.
  for (const auto& step : steps) {
    CAPTURE(step.request);
    CHECK(anna.Ask(step.request, step.json) == step.answer);
  }
}

TEST_CASE("what the game only tells is there at the next start") {
  TestServer server;
  TestPlayer anna(server);
  anna.Tell("SetNameNotification", R"({"name":"Anna@ace"})");
  // The changes are added up, 3 - 1 = 2, while a tutorial that is told twice is kept once.
  anna.Tell("BoosterCountNotification", R"({"boosterId":"UNDO","delta":3})");
  anna.Tell("BoosterCountNotification", R"({"boosterId":"UNDO","delta":-1})");
  anna.Tell("TutorialDone", R"({"name":"streaks"})");
  anna.Tell("TutorialDone", R"({"name":"streaks"})");
  anna.Tell("DifficultyEventsNotification", R"({"difficultyEvents":"[0,5]"})");
  anna.Tell("GardenNotification", R"({"garden":"{}"})");
  anna.Tell("CurrentGardenNotification", R"({"garden":"yard","gardenBgIndex":2})");

  server.Start();
  anna.StartGame();
  CHECK(anna.player.name() == "Anna@ace");
  CHECK(anna.player.playerboosters(messages::UNDO).cnt() == 2);
  CHECK(anna.Ask("InitRequest") ==
        R"(InitResponse {"gardensData":"{}","difficultyEvents":"[0,5]","currentGarden":"yard",)"
        R"("currentGardenBgIndex":2,"wheelsLevels":[1000000,2000000],"tutorials":["streaks"]})");

  // Clears the garden, the tutorials and the difficulty events but keeps the name. StartGame must
  // follow, since anna.player is the record from the last start.
  anna.Tell("StartNewGamePlus");
  anna.StartGame();
  CHECK(anna.player.name() == "Anna@ace");
  CHECK(anna.Ask("InitRequest") ==
        R"(InitResponse {"difficultyEvents":"[]","wheelsLevels":[1000000,2000000]})");
}

TEST_CASE("the story goes on in its order, and a task is paid once") {
  TestServer server;
  std::ofstream(server.folder.path / "content/server.json") << R"({"story": {"episodes": [
    {"id": "e1", "tasks": ["play", "plant_roses", "mow"], "rewards": [{"id": "UNDO", "amount": 2}]},
    {"id": "e2", "tasks": ["swim"]}]}})";
  // Prices in stars. A task that isn't listed, such as plant_roses, costs one.
  std::ofstream(server.folder.path / "content/model/tasks.json") << R"({"mow": 2, "swim": 1})";
  server.Start();
  TestPlayer anna(server);
  anna.Ask("PlayerStarsRequest", R"({"delta":5})");
  anna.Ask("AddTaskRequest", R"({"taskId":"plant_roses"})");
  const char* finished = R"({"taskToRemove":"plant_roses","episode":"e1"})";
  // The second time gets the same answer but takes no star: 5 - 1 = 4, not 3. Which task comes
  // next is read from the story, as the request names none.
  for (int times = 0; times < 2; ++times)
    CHECK(anna.Ask("TaskFinishedRequest", finished) == R"(TaskFinishedResponse {"tasks":["mow"]})");
  CHECK(anna.Ask("PlayerStarsRequest") == R"(PlayerStarsResponse {"amount":4})");

  // A task of the second episode moves the player on to that episode.
  anna.Ask("AddTaskRequest", R"({"taskId":"swim"})");
  CHECK(anna.Ask("InitRequest").find(R"("currentEpisode":"e2")") != std::string::npos);
  CHECK(anna.Ask("EpisodeRewardsRequest", R"({"episodeId":"e1"})") ==
        R"(EpisodeRewardsResponse {"rewards":[{"reward":"UNDO","amount":2}]})");
  anna.Ask("TasksGraphRequest");
  const auto graph = anna.LastAnswer<messages::TasksGraphResponse>();
  // Tasks are numbered through all episodes: play 0, plant_roses 1, mow 2, swim 3. Each unlocks
  // the one after it, also across the border between e1 and e2, and the last unlocks nothing.
  CHECK(graph.tasksid_size() == 4);
  CHECK(graph.tasksunlocks(1).tasks(0) == "mow");
  CHECK(graph.tasksunlocks(2).tasks(0) == "swim");  // in the next episode
  CHECK(graph.tasksunlocks(3).tasks().empty());

  // Loading puts the saved list in place of the present one: swim was added above and is gone
  // afterwards. An id that looks like a path is saved and found like another name.
  anna.Tell(
      "SaveStateNotification", R"({"id":"../x","currentEpisode":"e1","availableTasks":["mow"]})");
  anna.Ask("LoadStateRequest", R"({"id":"../x"})");
  CHECK(anna.Ask("InitRequest").find(R"("availableTasks":["mow"])") != std::string::npos);
}

TEST_CASE("whatever is asked gets exactly one answer") {
  TestServer server;
  TestPlayer anna(server);
  const auto* schema = messages::Ping::descriptor()->file();
  // A message's code is its place in the schema, counted from 1, hence the code - 1. Code 1 is
  // left out here and sent below with a body that is no login. A message added to the schema is
  // tested without a change here.
  for (int code = 2; code <= schema->message_type_count(); ++code) {
    CAPTURE(schema->message_type(code - 1)->name());
    const std::string answer = anna.Ask(schema->message_type(code - 1)->name());
    CHECK(answer.find("Exception") == std::string::npos);
  }
  // A code beyond the schema and a login that can't be read are sent directly, as Ask needs a
  // message that exists. Both get an answer with their own number, in order, and the third poll
  // shows that nothing came twice.
  anna.client->SendRequest(4000, 5000, "");
  anna.client->SendRequest(1, 5001, "no login");
  server.network.Settle();
  CHECK(anna.client->PollNextFrame()->requestNo == 5000);
  CHECK(anna.client->PollNextFrame()->requestNo == 5001);
  CHECK(!anna.client->PollNextFrame());
}

// Every number is as large or small as it can be: what a changed game could send.
TEST_CASE("no number that a game sends can break anything") {
  TestServer server;
  // The game's real settings are used because their tables are what such numbers could reach
  // beyond. The folder already has a server.json, so without overwrite_existing the copy would
  // throw.
  std::filesystem::copy_file(PROJECT_FOLDER "/content/server.json",
      server.folder.path / "content/server.json",
      std::filesystem::copy_options::overwrite_existing);
  server.Start();
  TestPlayer anna(server);
  anna.ReachGarden();
  const auto* schema = messages::Ping::descriptor()->file();
  // All the rounds play on the same account, so each value also meets what the ones before it left
  // behind.
  for (const int32_t extreme :
      {std::numeric_limits<int32_t>::max(), std::numeric_limits<int32_t>::min(), -1, 1}) {
    for (int code = 2; code <= schema->message_type_count(); ++code) {
      // Parsing an empty body gives a message of the right type with nothing set, which reflection
      // then fills without knowing its fields.
      const auto message = ParseMessage(code, "");
      const auto* reflection = message->GetReflection();
      for (int i = 0; i < message->GetDescriptor()->field_count(); ++i) {
        const auto* field = message->GetDescriptor()->field(i);
        // Setting a repeated field with the calls for single ones is a fatal error in protobuf.
        if (field->is_repeated()) continue;
        if (field->cpp_type() == field->CPPTYPE_INT32)
          reflection->SetInt32(message.get(), field, extreme);
        // Set by number, so that the field can also hold values for which the enum has no name.
        if (field->cpp_type() == field->CPPTYPE_ENUM)
          reflection->SetEnumValue(message.get(), field, extreme);
        // Without a win the level's rewards wouldn't be reached with these numbers.
        if (field->name() == "finishStateName") reflection->SetString(message.get(), field, "WIN");
      }
      CAPTURE(TextForLog(*message));
      if (code == CodeOf<messages::StartNewGamePlus>()) continue;  // would spoil the rest
      // Sent both ways, since a message can arrive as a notification or as a request.
      anna.Tell(*message);
      CHECK(anna.Ask(*message).find("Exception") == std::string::npos);
    }
  }
}

TEST_CASE("who isn't logged in gets nothing") {
  TestServer server;
  // A bare client is needed here, because a TestPlayer has logged in as soon as it is made.
  ZiviveVidazu client(
      server.network.loop, {.host = "127.0.0.1", .port = server.port, .encrypted = false});
  client.Start();
  client.SendRequest(CodeOf<messages::InitRequest>(), 1, "");
  server.network.Settle();
  CHECK(client.PollNextFrame()->code == CodeOf<messages::ServerErrorResponse>());
}

TEST_CASE("a second device takes over, and the first one hears of it") {
  TestServer server;
  TestPlayer phone(server);
  TestPlayer tablet(server);
  // Until now the tablet had an account of its own. With the phone's credential, StartGame moves
  // it to that account and ends the phone's session.
  tablet.credential = phone.credential;
  tablet.StartGame();

  CHECK(phone.Ask("PlayerCurrencyRequest", R"({"delta":5000})") ==
        R"(ServerErrorResponse {"error":"SessionSupersededException"})");
  // The phone is told twice: once unasked, when the tablet took over, and once as the answer to
  // its request. The 5000 coins were not booked.
  CHECK(phone.pushes ==
        std::vector<std::string>{R"(ServerErrorResponse {"error":"SessionSupersededException"})"});
  CHECK(tablet.Coins() == 1000);
}

// The same coins must come out in all four cases: 1000 - 200 = 800, then 807, then 607. If the
// requests had arrived, their answers are given again; if not, they are booked now. After the
// server was killed, it can only know this from what it keeps on disk.
TEST_CASE("after a new login nothing is booked twice, wherever its answer got lost") {
  const std::string purchase = R"({"boosterId":"SCISSORS"})";
  for (const bool arrivedBefore : {true, false}) {
    for (const bool serverWasKilled : {true, false}) {
      CAPTURE(arrivedBefore);
      CAPTURE(serverWasKilled);
      TestServer server;
      TestPlayer anna(server);
      anna.Ask("PurchaseBoosterRequest", purchase);
      if (arrivedBefore) {
        anna.Ask("PlayerCurrencyRequest", R"({"delta":7})");
        anna.Ask("PurchaseBoosterRequest", purchase);
      }
      if (serverWasKilled) server.Start();

      // The game never saw the last two answers, so it asks again.
      anna.Connect();
      CHECK(anna.Ask("PlayerCurrencyRequest", R"({"delta":7})") ==
            R"(PlayerCurrencyResponse {"amount":807})");
      // This looks just like the first purchase. Taken for that one it would get the old answer
      // with 800 coins, so the order of the requests has to count, not only their content.
      CHECK(anna.Ask("PurchaseBoosterRequest", purchase) ==
            R"(PurchaseBoosterResponse {"success":true,"currency":607,"boosterId":"SCISSORS"})");
      // Ends the repeating: from here on an equal request is a new one, and 607 goes down to 407.
      anna.Tell("ReconnectNotification");

      anna.Ask("PurchaseBoosterRequest", purchase);  // that is a new one
      CHECK(anna.Coins() == 407);
    }
  }
}

TEST_CASE("a game that has read an answer means it when it asks for the same again") {
  TestServer server;
  TestPlayer anna(server);
  anna.Ask("PlayerCurrencyRequest", R"({"delta":7})");
  server.Start();
  server.network.Wait(2s);  // the game asks for its session in vain, and tells how far it has read
  CHECK(anna.client->GetState() == ZiviveVidazu::State::ERROR);

  anna.Connect();
  // Booked a second time, 1000 + 7 + 7, since the game had told that it had read the first answer.
  anna.Ask("PlayerCurrencyRequest", R"({"delta":7})");
  CHECK(anna.Coins() == 1014);
}

// A line that breaks again right after the login comes back only after several tries.
TEST_CASE("what was lost can be asked for long after the new login") {
  TestServer server;
  TestPlayer anna(server);
  anna.Ask("PurchaseBoosterRequest", R"({"boosterId":"SCISSORS"})");
  server.Start();
  anna.Connect();
  // The wait comes after the new login. Time that passes there must not make the repetition a new
  // purchase, which would leave 600 coins.
  server.network.Wait(30s);
  anna.Ask("PurchaseBoosterRequest", R"({"boosterId":"SCISSORS"})");
  CHECK(anna.Coins() == 800);
}

TEST_CASE("while another program writes to the accounts, the game waits and loses nothing") {
  TestServer server;
  TestPlayer anna(server);
  Database program(server.folder.path / "data/accounts.db");
  {
    // Keeps the database locked for writing until the end of the block.
    const Database::Transaction writing(program);
    // The notification comes first, so it is the first to wait, and the request behind it must
    // neither overtake it nor get lost.
    anna.client->SendNotification(CodeOf<messages::TutorialDone>(), "");
    anna.Send(*ReadMessage("PlayerCurrencyRequest", R"({"delta":45})"));
    const auto start = std::chrono::steady_clock::now();
    while (std::chrono::steady_clock::now() < start + 100ms) server.network.Settle();
    CHECK(!anna.client->PollNextFrame());
  }
  // Polling takes the answer off the line, so that Coins below doesn't meet it.
  server.network.Until([&] { return anna.client->PollNextFrame().has_value(); });
  CHECK(anna.Coins() == 1045);
  CHECK(server.events.size() == 1);
}

// Everybody waits while an account is read.
TEST_CASE("no account grows without end") {
  TestServer server;
  TestPlayer anna(server);
  const std::string garden(900'000, 'g');
  // Whatever becomes of this one, the small garden after it is accepted, and the second big one is
  // refused without changing what is there.
  anna.Tell("GardenNotification", R"({"garden":")" + garden + "\"}");
  anna.Tell("GardenNotification", R"({"garden":"roses"})");
  anna.Tell("GardenNotification", R"({"garden":")" + garden + "\"}");
  anna.Ask("InitRequest");
  CHECK(anna.LastAnswer<messages::InitResponse>().gardensdata() == "roses");
  CHECK(server.log.find("An account can't hold that much") != std::string::npos);
}

TEST_CASE("an answer that gets lost twice is booked once") {
  TestServer server;
  TestPlayer anna(server);
  const std::string purchase = R"({"boosterId":"SCISSORS"})";
  anna.Ask("PurchaseBoosterRequest", purchase);
  for (int times = 0; times < 2; ++times) {
    // Drops the line without a goodbye. The wait then counts for nothing, as there is no line on
    // which the game could tell what it has read.
    anna.client = nullptr;
    server.network.Wait(6s);
    anna.Connect();
    // In the first round only this one is a repetition, and the 7 coins are new: 807. In the
    // second round both are, so it stays at 807.
    anna.Ask("PurchaseBoosterRequest", purchase);
    anna.Ask("PlayerCurrencyRequest", R"({"delta":7})");
  }
  CHECK(anna.Coins() == 807);
}

TEST_CASE("what comes again is found between others that look the same") {
  TestServer server;
  TestPlayer anna(server);
  const char* const asked[] = {"Ping", "EnterLevelRequest", "Ping", "WateringUseRequest", "Ping"};
  for (const char* const request : asked) anna.Ask(request);

  anna.Connect();
  // The three Pings must be matched in their order. If the first were taken for the last of
  // before, the entry after it would look new and be charged again, and 1400 coins would be 1300.
  for (const char* const request : asked) anna.Ask(request);
  anna.Tell("ReconnectNotification");
  CHECK(anna.Coins() == 1000 - 100 + 500);
}

TEST_CASE("a purchase that was refused stays refused when it is asked for once more") {
  TestServer server;
  TestPlayer anna(server);
  anna.Ask("PlayerCurrencyRequest", R"({"delta":-900})");
  anna.Ask("PurchaseBoosterRequest", R"({"boosterId":"SCISSORS"})");
  anna.Ask("PlayerCurrencyRequest", R"({"delta":500})");

  anna.Connect();
  // There are 600 coins now, enough for the price of 200, but the answer is still the refusal from
  // when there were 100. The 500 aren't added again either.
  anna.Ask("PurchaseBoosterRequest", R"({"boosterId":"SCISSORS"})");
  anna.Ask("PlayerCurrencyRequest", R"({"delta":500})");
  anna.Tell("ReconnectNotification");
  CHECK(anna.Coins() == 100 + 500);
}

TEST_CASE("who asks the same much later, or in a new game, means it") {
  // Four reasons why an equal request is no repetition: the game was started anew, it said
  // goodbye, or, in the last two, the line stayed up long enough for the first answer to count as
  // heard.
  const std::function<void(TestServer&, TestPlayer&)> inBetween[] = {
      [](TestServer&, TestPlayer& anna) { anna.StartGame(); },
      [](TestServer&, TestPlayer& anna) {
        anna.Ask("Disconnect");
        anna.Connect();
      },
      [](TestServer& server, TestPlayer& anna) {
        server.network.Wait(10s);
        anna.Ask("PlayerCurrencyRequest", R"({"delta":1})");
        anna.Connect();
      },
      [](TestServer& server, TestPlayer& anna) {  // who has heard of a present meanwhile
        server.network.Wait(10s);
        server.server->LetHappen(
            1, [](Turn& turn) { turn.Push(messages::Ping(), Keep::TillHeard); });
        server.network.Wait(10s);
        anna.Ask("Ping");
        anna.Connect();
      },
  };
  for (const auto& happens : inBetween) {
    TestServer server;
    TestPlayer anna(server);
    anna.Ask("EnterLevelRequest");
    happens(server, anna);
    anna.Ask("EnterLevelRequest");
    // Both entries were charged, 1000 - 200. Dividing by 10 lets the one extra coin of the third
    // case pass, 801, while a single entry would leave 900 and give 90.
    CHECK(anna.Coins() / 10 == 80);
  }
}

TEST_CASE("a developer can say anything to a player and set the clock forward") {
  TestServer server;
  TestPlayer anna(server);
  double ahead = 0;
  // The line break of a typed command does no harm, and the JSON can be left out, as in the next
  // command.
  RunCommand(*server.server, ahead, "push 1 FbRewardNotification {\"reward\": 50}\n");
  RunCommand(*server.server, ahead, "push 1 SocialWindowNotification\n");
  anna.Ask("Ping");
  CHECK(anna.pushes == std::vector<std::string>{
                           R"(FbRewardNotification {"reward":50})", "SocialWindowNotification {}"});

  CHECK(RunCommand(*server.server, ahead, "push 9 Ping") == "Player 9 hasn't logged in");
  CHECK(RunCommand(*server.server, ahead, "push 1 Nonsense") == "There is no message \"Nonsense\"");
  // A field that the message doesn't have is reported with the message's name in front, and
  // nothing is pushed.
  CHECK(RunCommand(*server.server, ahead, "push 1 Ping {\"a\":1}").starts_with("Ping: "));
  RunCommand(*server.server, ahead, "clock 3600");
  CHECK(ahead == 3600);
}

TEST_CASE("what designers change shows at the next start of a game, unless it is broken") {
  TestServer server;
  TestPlayer anna(server);
  // Written while the server runs and without a Start after it: the file is read again when the
  // model is asked for.
  std::ofstream(server.folder.path / "content/model/talon.json") << R"({"card.3": 5})";
  CHECK(anna.Ask("ModelRequest").find(R"("talon":"{\"card.3\":5}")") != std::string::npos);

  // The JSON breaks off in the middle. The last version that could be read is still sent, and the
  // log names the file.
  std::ofstream(server.folder.path / "content/model/talon.json") << R"({"card.3": )";
  CHECK(anna.Ask("ModelRequest").find(R"("talon":"{\"card.3\":5}")") != std::string::npos);
  CHECK(server.log.find("\"talon\" can't be read") != std::string::npos);

  // This one is proper JSON, but its text alone is 1 MiB, too long to be sent. It is treated like
  // a broken file.
  std::ofstream(server.folder.path / "content/model/talon.json")
      << R"({"card.3": ")" << std::string(1'048'576, 'x') << "\"}";
  CHECK(anna.Ask("ModelRequest").find(R"("talon":"{\"card.3\":5}")") != std::string::npos);
  CHECK(server.log.find("longer than a message") != std::string::npos);
}

TEST_CASE("the game's own content can be served, and the game can use it") {
  // Reads the project's real content instead of a test folder, so a mistake in those files fails
  // here and not in a game.
  const GameContent content(PROJECT_FOLDER "/content");
  const records::Settings& settings = content.settings;
  CHECK(content.LevelName(1) == "tut0_noCheater");
  // The list is indexed by the booster's number, so it needs a place for every value up to the
  // highest, also for boosters with a count of zero.
  CHECK(settings.newplayer().player().playerboosters_size() == messages::Booster_ARRAYSIZE);
  CHECK(content.Deal(0).winrate() > 0);
  CHECK(content.Deal(10).wrongstackmistakewinratedelta() < 0);

  const auto& first = settings.story().episodes(0);
  CHECK(settings.newplayer().progress().currentepisode() == first.id());
  CHECK(settings.newplayer().progress().availabletasks(0) == first.tasks(0));
  for (const auto& episode : settings.story().episodes()) CHECK(!episode.rewards().empty());

  CHECK(settings.dailydeal().cards_size() >= 4);
  for (const auto& card : settings.dailydeal().cards()) CHECK(card.rewards_size() == 2);

  CHECK(settings.wheel().free_size() == 8);
  CHECK(settings.wheel().paid_size() == 8);
  CHECK(settings.wheel().paid(0).rewards_size() == 1);
  CHECK(settings.wheel().paid(0).rewards(0).amount() % 10'000 == 0);
  for (const auto* wheel : {&settings.wheel().free(), &settings.wheel().paid()})
    for (const auto& part : *wheel) CHECK(part.rewards(0).id() != "STARS");

  for (const auto& offer : settings.offers().offers()) {
    for (const std::string& pack : offer.packs())
      CHECK(
          std::ranges::count(settings.offers().packs(), pack, &messages::OfferContent::name) == 1);
  }
  for (const auto& competition : settings.leagues().competitions()) {
    CAPTURE(competition.id());
    CHECK(competition.prizes_size() == 4);
    for (const std::string& level : competition.levels())
      CHECK(std::filesystem::exists(PROJECT_FOLDER "/content/levels/" + level + ".json"));
  }
  for (const auto& series : settings.missions().series()) {
    // For a series without a look protobuf gives an empty default, so this can come before the
    // check.
    const std::string& pictures = series.look().graphicelementsnames();
    if (!series.has_look()) continue;
    // The names are separated by "@", so three missions need two of them, as in "a@b@c", and the
    // texts need three.
    CHECK(std::ranges::count(pictures, '@') + 1 == series.missions_size());
    const std::string& texts = series.look().additionallefttext();  // one more, for the end
    CHECK(std::ranges::count(texts, '@') == series.missions_size());
  }
}
