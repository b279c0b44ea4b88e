/*
 * Runs one manager over a table of level names and compares the mechanics it finds, in the order
 * of the name and with repeats kept: "clam1_clam2" gives ClamCracker twice.
 */
#include <vector>

#include "TestApp.h"
#include "levels/LevelGenerator.h"
#include "mechanics/SpecialMechanicsManager.h"

TEST_CASE("a level's name tells its mechanics") {
  using enum GameMechanic;
  const struct {
    const char* name;
    std::vector<GameMechanic> mechanics;
  } cases[] = {
      {"t155_b30", {}}, {"tut3_weed10", {Weed}}, {"weed2_bf_c10_x", {Weed, Butterfly, Cookie}},
      {"clam1_clam2", {ClamCracker, ClamCracker}}, {"cc_ropes_Weed", {}},
      {"v_w_e_sc_mor_chan_blanky_rope",
          {Vine, Wild, ExtraCard, ScCard, MorphingCard, ChangerCard, Blanket, Rope}},
      {"", {Rope}},  // the level that is loaded
  };
  TestApp app;
  LevelGenerator::AssignLevelName("t9_rope2");
  SpecialMechanicsManager& manager = app.Make<SpecialMechanicsManager>();
  for (const auto& [name, mechanics] : cases) {
    CAPTURE(name);
    // The same manager takes all the names, so a call must drop what the one before has found.
    manager.CheckUsedMechanics(name);
    CHECK(manager.levelMechanics == mechanics);
  }
}
