/*
 * Fills the button of a competition with its goal, its timer and the player's rank. The rank last
 * shown isn't kept here but in the leagues manager, and the comparison with it decides which mark
 * appears.
 */
#include "liveops/LeagueButton.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "liveops/LeaguesManager.h"
#include "screens/ButtonExtension.h"

DESCRIBE(LeagueButton, leagueButtonId, leaderboardButton, tournamentGoalImage, timerText,
    playerRank, rankBadge, greenArrow, redArrow, dot, animator)

void LeagueButton::Validate() const { animator->NeedsTriggers({"Show"}); }

void LeagueButton::InitializeButton(Ref<Picture> goal, Action onClick) {
  tournamentGoalImage->SetPicture(goal);
  ButtonExtension::AddClickListener(leaderboardButton, std::move(onClick), true);
}

void LeagueButton::SetTimer(const std::string& text) { timerText->SetText(text); }

void LeagueButton::SetPlayerRank(int rank) {
  LeaguesManager& leagues = TheLeagues();
  const int before = leagues.playerRank();
  const bool isKnown = rank != LeaguesManager::unknownRank;
  // A smaller number is the better rank: from 5 to 3 shows the green arrow, from 3 to 5 the red
  // one, and 3 again the dot. An unknown rank shows none of them.
  const bool hasMoved = isKnown && rank != before;
  if (hasMoved) animator->Trigger("Show");
  greenArrow->SetActive(hasMoved && rank < before);
  redArrow->SetActive(hasMoved && rank > before);
  dot->SetActive(isKnown && !hasMoved);

  // This has to follow the comparison, since it overwrites the rank that `before` was read from.
  leagues.SetPlayerRank(rank);
  rankBadge->SetActive(isKnown);
  playerRank->SetText("#" + std::to_string(rank));
}
