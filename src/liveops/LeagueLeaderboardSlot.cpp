/*
 * Fills one row of the table from its data, and switches the parts that depend on who stands there
 * and on which place.
 */
#include "liveops/LeagueLeaderboardSlot.h"

#include "economy/WheelOfFortuneSlot.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "library/AmountText.h"
#include "liveops/LeagueLeaderboardSlotData.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"

DESCRIBE(LeagueLeaderboardSlot, rankText, nameText, trophyText, avatarImage, trophyImage,
    background, playerBg, otherBg, medals, rewardslots, editNameButton)

void LeagueLeaderboardSlot::Init(const LeagueLeaderboardSlotData& row) {
  background->SetPicture(row.isPlayer ? playerBg : otherBg);
  editNameButton->Owner().SetActive(row.isPlayer);
  ButtonExtension::AddClickListener(
      editNameButton, Do([] { TheScreens().PushState("PlayerAvatarState"); }), true);

  // Counts from zero to match the medals. With three medals, rank 3 gives place 2, which lights
  // the last medal and hides the number; rank 4 gives 3, which shows the number and no medal.
  const size_t place = row.rank - 1;
  rankText->SetText(std::to_string(row.rank));
  rankText->Owner().SetActive(place >= medals.size());
  for (size_t i = 0; i < medals.size(); ++i) medals[i]->SetActive(i == place);

  nameText->SetText(row.playerName);
  trophyText->SetText(AmountText(row.trophyCount));
  avatarImage->SetPicture(row.playerSprite);
  trophyImage->SetPicture(row.trophySprite);
  for (size_t i = 0; i < rewardslots.size(); ++i) {
    // Slots without a reward are switched off, and rewards beyond the last slot are not shown.
    const bool isWon = i < row.rewards.size();
    rewardslots[i]->Owner().SetActive(isWon);
    if (isWon) rewardslots[i]->InitSlot(row.rewards[i]);
  }
}
