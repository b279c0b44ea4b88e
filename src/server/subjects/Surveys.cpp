#include <algorithm>

#include "server/GameContent.h"
#include "server/Subject.h"
#include "server/subjects/Balances.h"

// Small questions with two pictures. The game shows each once on a device, so one that isn't
// answered can be told again at every start.

namespace {

void AskPlayer(Turn& turn) {
  const auto& answered = turn.player.surveysanswered();
  for (const auto& survey : turn.content.settings.surveys()) {
    const bool isOpen = std::ranges::find(answered, survey.shown().name()) == answered.end();
    if (isOpen && turn.player.progress().levelprogress() >= survey.fromlevel())
      return turn.Push(survey.shown());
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
