/*
 * Checks how UpdateTo106 works out, from a graph of tasks and what each unlocks, which tasks must
 * be done already when only the open ones are known.
 */
#include "story/VersionUpdater.h"

#include <doctest/doctest.h>

#include <map>

#include "protocol/Messages.h"

TEST_CASE("what lies before the open tasks was finished") {
  using Ids = VersionUpdater::Ids;
  const std::map<std::string, Ids> line{{"A", {"B"}}, {"B", {"C"}}, {"C", {"N", "X"}}};
  // Two ways lead to D, and the expected list names it after each of them: A, B, D, C, D.
  const std::map<std::string, Ids> fork{{"A", {"B", "C"}}, {"B", {"D"}}, {"C", {"D"}}, {"D", {}}};
  // A and B unlock each other, so the walk must not follow a task into itself forever.
  const std::map<std::string, Ids> circle{{"A", {"B"}}, {"B", {"A", "C"}}, {"C", {"B"}}};
  const struct {
    std::map<std::string, Ids> unlocks;
    Ids nextEpisode, open, finished;
  } cases[] = {
      {line, {"N"}, {"C"}, {"A", "B"}},
      {line, {"N"}, {"A"}, {"A"}},
      {line, {"N"}, {}, {"A", "B", "C", "N"}},
      {line, {}, {}, {"A", "B", "C"}},
      {fork, {}, {}, {"A", "B", "D", "C", "D"}},
      {circle, {}, {}, {"A", "B", "C"}},
      {{{"elsewhere", {"A"}}}, {"N"}, {}, {"A"}},
  };
  for (const auto& expected : cases) {
    messages::TasksGraphResponse graph;
    for (const auto& [task, unlocked] : expected.unlocks) {
      // A task and its unlocks share an index in two parallel lists.
      graph.add_tasksid(task);
      graph.add_tasksunlocks()->mutable_tasks()->Assign(unlocked.begin(), unlocked.end());
    }
    CHECK(VersionUpdater::UpdateTo106(graph, {"A", "B", "C", "D"}, expected.nextEpisode,
              expected.open) == expected.finished);
  }
}
