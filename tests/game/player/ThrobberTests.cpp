/*
 * Shows and hides the waiting sign more often than needed, and checks that it appears, goes, and
 * is named exactly twice in the server's log, under one id.
 */
#include "game/Garden.h"
#include "net/IConnectionDisplay.h"

TEST_CASE("whoever has to wait sees one sign of it, which is counted like a popup") {
  Garden garden;
  std::vector<std::string> reports;
  garden.server.log = [&](const std::string& line) {
    const size_t id = line.find("Throbber Window.");
    if (id != line.npos) reports.push_back(line.substr(id, line.find('"', id) - id));
  };
  const auto signs = [] { return FindObject("Throbber") != nullptr; };

  IConnectionDisplay& display = *Manager::Get<IConnectionDisplay>();
  display.HideThrobberWindow();
  display.ShowThrobberWindow();
  display.ShowThrobberWindow();
  garden.app.Play(1);
  CHECK(signs());
  // Hiding has to work although scaled time stands still.
  garden.app.timeScale = 0;  // in a pause
  display.HideThrobberWindow();
  display.HideThrobberWindow();
  garden.app.Play(1);
  CHECK_FALSE(signs());
  REQUIRE(reports.size() == 2);
  CHECK(reports[0] == reports[1]);
}
