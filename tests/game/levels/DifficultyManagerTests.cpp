/*
 * Checks how the difficulty of a level is chosen and which seed the level then gets. The tests
 * start the game with their own difficulty settings, prepare the player's progress or events, and
 * mostly ask GetLevelSeed, which also settles currentDifficulty. That call uses up waiting events
 * and hands out seeds in turn, so the number and order of calls matter. The last tests feed in a
 * server's values and start the game again.
 */
#include "levels/DifficultyManager.h"

#include "game/Garden.h"
#include "game/MinigameManager.h"
#include "game/MinigameResultController.h"
#include "player/PlayerDataManager.h"
#include "player/SagaStanding.h"

namespace {

// The game with other settings of the difficulty.
struct Tuned : Garden {
  explicit Tuned(const std::string& values) : Garden({{"model/difficulty.json", values}}) {
    app.Play(0.1);
  }
  DifficultyManager& difficulty() { return *Manager::Get<DifficultyManager>(); }
};

}  // namespace

TEST_CASE("a level gets a seed of the chosen difficulty, and not the same one twice") {
  Tuned game(R"({ "difficulty.based.on.progress.0": "100@weighted", "difficulty.weight.level.4": 3,
      "seeds.difficulty.4.level.pond": "11_22", "seeds.difficulty.1.level.pond": "33" })");
  const int first = game.difficulty().GetLevelSeed("pond");
  const int second = game.difficulty().GetLevelSeed("pond");
  CHECK(game.difficulty().currentDifficulty == 4);
  // The sum shows that both seeds came, in whichever order: 11 twice would give 22, and 22 twice
  // 44. The third call begins the round again.
  CHECK(first + second == 11 + 22);
  CHECK(game.difficulty().GetLevelSeed("pond") == first);
}

TEST_CASE("what happened to the player changes the difficulty once") {
  Tuned game(R"({ "difficulty.based.on.progress.0": "100@eventBased",
      "difficulty.change.events.counting": "sum", "difficulty.deviation.scheme": "0",
      "boosterused.difficulty.change.amount": 2, "higher.diffculty.change.cap": 5 })");
  DifficultyManager& difficulty = game.difficulty();
  difficulty.SetDifficulty(2, "[]");
  // 110 boosters in three portions, and still a single event.
  for (const int count : {40, 40, 30}) difficulty.AddBoosterCount(count);
  CHECK(difficulty.currentEvents == std::vector{DifficultyChangeEvent::boosterused});

  // The event adds 2 to the difficulty of 2, within the cap of 5. That uses it up, so the second
  // call changes nothing.
  difficulty.GetLevelSeed("pond");
  CHECK(difficulty.currentDifficulty == 4);
  difficulty.GetLevelSeed("pond");
  CHECK(difficulty.currentDifficulty == 4);
}

TEST_CASE("a lesson that is played again is as hard as the player's new levels") {
  Tuned game(R"({ "difficulty.based.on.progress.0": "9@custom", "difficulties.level.3": "1",
      "difficulty.based.on.progress.1": "100@eventBased", "difficulty.deviation.scheme": "0" })");
  game.difficulty().SetDifficulty(4, "[]");
  game.difficulty().SetDifficultySelectionType(40);
  TheLevel().levelProgress = 40;
  // By itself the replayed level would fall under the first rule, custom, with difficulty 1. The 4
  // shows that the rule for progress 40 was used.
  App::State<SagaStanding>().replayedLevel = 2;
  game.difficulty().GetLevelSeed("pond");
  CHECK(game.difficulty().currentDifficulty == 4);
}

TEST_CASE("settings that break the choice leave an easy level") {
  for (const char* type : {"weighted", "custom", "eventBased", "nonsense"}) {
    CAPTURE(type);
    Tuned game(R"({ "difficulty.based.on.progress.0": "100@)" + std::string(type) + "\" }");
    // The first three ways of choosing lack the settings they need, and the last one doesn't
    // exist.
    CHECK(game.difficulty().GetLevelSeed("pond") == 0);
    CHECK(game.difficulty().currentDifficulty == 1);
  }
}

TEST_CASE("the server's word on the difficulty is taken as far as it makes sense") {
  Tuned game("{}");
  // Difficulty 0 is raised to 1. Of the events, the unknown 99 is dropped without losing the other
  // two.
  game.difficulty().SetDifficulty(0, "[0, 5, 99]");
  CHECK(game.difficulty().currentDifficulty == 1);
  CHECK(game.difficulty().currentEvents ==
        std::vector{DifficultyChangeEvent::wins, DifficultyChangeEvent::boosterused});

  // A league's hard level was lost: that is more steps down than the player's own difficulty has.
  Manager::Get<PlayerDataManager>()->SetDifficultyLevel(-3);
  game.app.Play(1);
  CHECK(game.difficulty().currentDifficulty == 1);

  game.difficulty().SetDifficulty(3, "damaged");
  CHECK(game.difficulty().currentEvents.empty());
  CHECK(game.app.logger->TakeErrors().size() == 1);
}

TEST_CASE("a player is offered levels as hard as before when the game is started again") {
  GardenLoop garden({{"model/difficulty.json", R"({ "starting.diffculty": 3,
      "wins.in.row.to.change.difficulty": 2, "lossess.in.row.to.change.difficulty": 2 })"}});
  CHECK(Manager::Get<DifficultyManager>()->currentDifficulty == 3);
  Manager::Get<DifficultyManager>()->AddEvent(DifficultyChangeEvent::boosterused, false);
  Manager::Get<PlayerDataManager>()->SaveMinigameResults(5, true);
  TheLevel().OnLoseSaveResult();

  garden.Restart();
  const DifficultyManager& difficulty = *Manager::Get<DifficultyManager>();
  CHECK(difficulty.currentDifficulty == 3);
  CHECK(difficulty.currentEvents == std::vector{DifficultyChangeEvent::boosterused});
  // The newest result stands last: the win, then the loss, with false in the places before them.
  CHECK(TheLevel().minigameResultController().playerResults ==
        std::vector{false, false, false, true, false});
}
