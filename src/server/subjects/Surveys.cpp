#include <algorithm>
#include <ranges>

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

// Small questions with pictures. The game shows each once on a device, so all that aren't answered
// can be told again at every start.

namespace {

// Of several new ones the game shows the last, so the first of the list is told last.
void AskPlayer(Turn& turn) {
  const auto& answered = turn.player.surveysanswered();
  for (const auto& survey : std::views::reverse(turn.content.settings.surveys())) {
    const bool isOpen = std::ranges::find(answered, survey.shown().name()) == answered.end();
    if (isOpen && turn.player.progress().levelprogress() >= survey.fromlevel())
      turn.Push(survey.shown());
  }
}

void KeepAnswer(Turn& turn, const messages::SurveyNotification& survey) {
  const auto& surveys = turn.content.settings.surveys();
  auto& answered = *turn.player.mutable_surveysanswered();
  const bool isOurs = std::ranges::any_of(
      surveys, [&](const auto& each) { return each.shown().name() == survey.question(); });
  if (isOurs && std::ranges::find(answered, survey.question()) == answered.end())
    answered.Add()->assign(survey.question());
}

}  // namespace

const Subject subjects::surveys = {.answers = {To(KeepAnswer)}, .gameHasStarted = AskPlayer};
