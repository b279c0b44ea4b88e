/*
 * Shows a league's ranking in a layout named by its config, and lets the player start a level from
 * there. Fill writes the goal, has the connector build the slots from currentLeagueLeaderboardData
 * and borrows the garden's play button. ShowRows may be called again for new rows, since InitSlots
 * removes the old slots first. The loan of the button is renewed after an unfreeze and ends when
 * the screen finishes or the button is pressed.
 */
#include "liveops/LeaguesState.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/PlayerId.h"
#include "framework/PositionVariables.h"
#include "liveops/LeagueBotNames.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeagueLeaderboardSlot.h"
#include "liveops/LeaguesManager.h"
#include "player/CurrencyManager.h"
#include "screens/ButtonExtension.h"
#include "screens/LiftWidget.h"
#include "screens/StateMachineManager.h"

DESCRIBE(LeaguesStateConnector, timer, tournamentGoalDescription, tournamentGoal, playButtonParent,
    playButtonTranformVariable, slotTemplate, playerSlot, bigList, smallList, bigSlotsParent,
    smallSlotsParent, besidesPlayerSlot)
DESCRIBE(LeaguesState, OpenHelp)

// ---- The table

void LeaguesStateConnector::InitSlots(const std::vector<LeagueLeaderboardSlotData>& rows) {
  constexpr long bestPlaces = 5;  // that can be seen without scrolling
  const auto player = std::ranges::find_if(rows, &LeagueLeaderboardSlotData::isPlayer);
  // An index from 0: the fifth row has place 4 and still fits the big list, the sixth has place 5
  // and brings up the small list with playerSlot. If no row is the player's, the big list is used.
  const long place = player - rows.begin();
  const bool isPlayerBelow = player != rows.end() && place >= bestPlaces;
  bigList->SetActive(!isPlayerBelow);
  smallList->SetActive(isPlayerBelow);
  playerSlot->Owner().SetActive(isPlayerBelow);
  for (const Ref<SceneObject>& beside : besidesPlayerSlot) beside->SetActive(isPlayerBelow);
  if (isPlayerBelow) playerSlot->Init(*player);

  for (const Ref<SceneObject>& slot : std::exchange(slots, {})) slot->Destroy();
  for (const LeagueLeaderboardSlotData& row : rows) {
    // Place top is the first one past the top rows, so from there on the player's row is left out
    // of the list. Between bestPlaces and top he stands both in the list and in playerSlot.
    if (row.isPlayer && place >= LeaguesManager::top) continue;
    SceneObject& slot =
        slotTemplate->Instantiate(isPlayerBelow ? &*smallSlotsParent : &*bigSlotsParent);
    slot.Get<LeagueLeaderboardSlot>().Init(row);
    slots.push_back(slot);
  }
}

// ---- The screen

std::string LeaguesState::GetPathToTemplate() const {
  return startParam && startParam->config ? "screens/" + startParam->config->leaderboardLayoutName
                                          : UILayoutState::GetPathToTemplate();
}

// Needs a start parameter with a config; OpenLeaderboardWindow pushes this state only when it has
// one.
void LeaguesState::Fill(LeaguesStateConnector& ui) {
  const std::string goal = startParam->config->GetTournementGoalDescritption();
  ui.tournamentGoal->SetActive(!goal.empty());  // after a restart nobody knows of the last one
  ui.tournamentGoalDescription->SetText(goal);
  ShowRows();
  BorrowPlayButton();
}

void LeaguesState::ShowRows() { connector()->InitSlots(TheLeagues().currentLeagueLeaderboardData); }

void LeaguesState::UpdateState() {
  SolitaireState::UpdateState();
  if (connector()) connector()->timer->SetText(TheLeagues().GetTimeLeftText());
}

void LeaguesState::UnfreezeState() {
  SolitaireState::UnfreezeState();
  BorrowPlayButton();
}

void LeaguesState::FinishState() { borrowedPlayButton.reset(); }

// ---- The garden's play button

void LeaguesState::BorrowPlayButton() {
  const Ref<SceneObject> button = connector()->playButtonTranformVariable->value;
  if (!button) return;  // there is no garden behind it
  // The old loan has to end first. With the assignment alone, LiftWidget would run while the
  // button is still lifted, and the old Hold would be dropped only afterwards.
  borrowedPlayButton.reset();
  borrowedPlayButton = LiftWidget(*button, *connector()->playButtonParent);
  button->Get<Widget>().SetAnchoredPosition({0, 0});
  ButtonExtension::AddClickListener(button->Get<Button>(), Do(&LeaguesState::PlayFromHub), true);
}

void LeaguesState::PlayFromHub() {
  // A press while the screen is already leaving does nothing.
  if (IsLeaving()) return;
  borrowedPlayButton.reset();
  TheScreens().Close(*this);
  auto& hub = dynamic_cast<UILayoutState&>(*TheScreens().GetStateInstance("MainHubState"));
  hub.Perform("SetStartGameState");
}

// Starting from an empty table, rank 1 gets 375 trophies and a reward of 4000, rank 15 gets 25 and
// 266. The player is at rank 14, thus place 13, which shows the small list and his own row.
StartParameterPtr LeaguesState::Sample() {
  auto table = std::make_shared<LeaguesStateParam>();
  table->config = TheLeagues().GetLeagueConfig("springCup");
  const Ref<Reward> coins = Manager::Get<CurrencyManager>()->GetDailyDealReward("CURRENCY");
  for (int rank = 1; rank <= 15; ++rank) {
    TheLeagues().currentLeagueLeaderboardData.push_back({.rank = rank,
        .playerName = LeagueBotNames::botNames.at(rank),
        .trophyCount = 400 - 25 * rank,
        .playerSprite = PlayerId::GetSprite("cat"),
        .trophySprite = table->config->trophySprite,
        .rewards = {{4000 / rank, coins}},
        .isPlayer = rank == 14});
  }
  return table;
}
