/*
 * Shows what a player would lose by giving up a level. Fill chooses the text by the type of the
 * stake and fills in the amount and the item; Quit closes the window and runs the action that the
 * caller passed in.
 */
#include "economy/PurseState.h"

#include <fmt/format.h>

#include "engine/Image.h"
#include "engine/Text.h"
#include "game/MinigameState.h"
#include "library/AmountText.h"
#include "model/TranslationsManager.h"
#include "screens/BlockInputType.h"
#include "screens/StateMachineManager.h"

DESCRIBE(PurseStateConnector, purseIcon, itemIcon, descriptionText, counterText)
DESCRIBE(PurseState, Quit)

// In the order of PurseStateType.
static constexpr const char* descriptionKeys[] = {"purse.lost.description.item",
    "purse.sc.lost.description", "purse.tournament.description.levels.in.row.lost",
    "purse.mission.description.progresslost"};

void PurseState::Fill(PurseStateConnector& ui) {
  const PurseStateParam& stake = *startParam;
  // The member holds the lock until FinishState resets it.
  inputLock = App::State<InputLocks>().Take(BlockInputType::All);

  const std::string amount = AmountText(stake.purseItemsNumber);
  ui.descriptionText->SetText(Manager::Get<TranslationsManager>()->GetAndFillTheText(
      descriptionKeys[static_cast<int>(stake.type)],
      {amount, Translate("purse.item." + stake.itemId)}));
  const bool isMission = stake.type == PurseStateType::Mission;
  // A mission shows its goal too, such as "12 / 50".
  ui.counterText->SetText(isMission ? fmt::format("{} / {}", amount, stake.missionGoal) : amount);

  ui.purseIcon->Owner().SetActive(stake.itemId == "coins");
  ui.itemIcon->Owner().SetActive(bool(stake.sprite));
  if (stake.sprite) ui.itemIcon->SetPicture(stake.sprite);
}

void PurseState::Quit() {
  Leave(Do([this] {
    // The window is closed before the action runs, so the action does not start beneath it.
    TheScreens().Close(*this);
    startParam->action();
  }));
}

StartParameterPtr PurseState::Sample() {
  MinigameState::ShowEndedLevel();
  auto stake = std::make_shared<PurseStateParam>(UIStateCanvas::OverlayCanvas);
  stake->purseItemsNumber = 350;
  stake->itemId = "coins";
  return stake;
}
