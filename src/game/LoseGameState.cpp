/*
 * Shows what a lost level has earned and leads either back into the level or home. A retry goes
 * from GoToGameplay through the server's answer in OnEntered and the loaded setup in OnLevelLoaded
 * to Restart, which swaps this screen for the game. buttonClicked is shared by both ways and keeps
 * a second press from starting another one while the first is under way. Going home passes through
 * the loading screen, which unloads the level's scene.
 */
#include "game/LoseGameState.h"

#include <fmt/format.h>

#include "engine/Text.h"
#include "framework/DeveloperModeBehaviour.h"
#include "game/LevelEntry.h"
#include "game/LoadLevelStartParameters.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "levels/LevelGenerator.h"
#include "library/AmountText.h"
#include "model/TranslationsManager.h"
#include "player/CreditsPanel.h"
#include "player/GameplayManager.h"
#include "player/LeagueStanding.h"
#include "player/ShopStartParam.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(LoseGameStateConnector, levelText, cardsCoinsText, streakCoinsText, sumCoinsText, costText,
    freeLevelText, paidEntriesObject, freeEntriesObject, retryButton, finishButton, SetCostText)
DESCRIBE(LoseGameState, GoToGameplay, ExitGame)

// ---- What the player sees

void LoseGameStateConnector::Init(const LoseGameStateParam& lost) {
  // Called again whenever the screen is unfrozen, so all it shows is set anew from the parameter
  // and the current balance.
  creditsPanelInstance().SetCurrency(Manager::Get<CurrencyManager>()->coinsAmount);
  const LeagueStanding& league = App::State<LeagueStanding>();
  levelText->SetText(fmt::format(
      "{} {}", Translate(league.hasOwnLevels ? "level.tournament" : "level"), lost.levelNum));
  cardsCoinsText->SetText(AmountText(lost.cardCoins));
  streakCoinsText->SetText(AmountText(lost.coins));
  // With 125 from cards and 60 from streaks this shows 185.
  sumCoinsText->SetText(AmountText(lost.cardCoins + lost.coins));
  retryButton->SetActive(!league.isOver);
  finishButton->SetActive(league.isOver);
  levelCost = lost.levelCost;
  SetCostText();
}

// Reads the free entries from the game each time, so it can be called again after they change. The
// price and the free entries are both written, but only one of them is visible.
void LoseGameStateConnector::SetCostText() {
  const int freeEntries = TheLevel().freeEntries;
  costText->SetText(AmountText(levelCost));
  freeLevelText->SetText(fmt::format("{} x {}", freeEntries, Translate("lose.free")));
  paidEntriesObject->SetActive(freeEntries == 0);
  freeEntriesObject->SetActive(freeEntries != 0);
}

StartParameterPtr LoseGameState::Sample() {
  // Puts an ended level behind the screen, with made-up amounts in front of it.
  MinigameState::ShowEndedLevel();
  auto lost = std::make_shared<LoseGameStateParam>(UIStateCanvas::OverlayCanvas);
  lost->levelNum = 7, lost->coins = 60, lost->cardCoins = 125, lost->levelCost = 100;
  return lost;
}

void LoseGameState::Fill(LoseGameStateConnector& ui) {
  // The flag may still be set from the last time the screen was open.
  buttonClicked = false;
  ui.Init(*startParam);
  Manager::Get<GameplayManager>()->OnLevelFinished(false);
}

void LoseGameState::UnfreezeState() {
  SolitaireState::UnfreezeState();
  connector()->Init(*startParam);  // something may have been bought
}

void LoseGameState::AnimateDisplayer(int coins, bool showValue) {
  // The balance may change while the screen has no connector; then there is nothing to update.
  if (connector()) connector()->OnCurrencyChange(coins, 1, showValue);
}

void LoseGameState::SetDisplayer(int coins) {
  if (connector()) connector()->creditsPanelInstance().SetCurrency(coins);
}

// ---- Again

void LoseGameState::GoToGameplay() {
  if (App::State<LeagueStanding>().isOver) return ExitGame();  // there is a prize to collect
  if (buttonClicked) return;
  // A free entry, developer mode or enough coins will do. The server has the last word on the
  // coins, in OnEntered.
  const bool canEnter = TheLevel().freeEntries > 0 || DeveloperModeBehaviour::get()->isDeveloper ||
                        Manager::Get<CurrencyManager>()->HaveEnoughCurrency(startParam->levelCost);
  if (!canEnter) return OnNotEnoughCoins();
  // The server counts levels from 0, so the player's level 7 is asked for as 6. If the request
  // isn't sent, the flag stays false and the button can be pressed again.
  buttonClicked = LevelEntry::Ask(startParam->levelNum - 1, startParam->levelCost,
      Do(&LoseGameState::OnEntered), Do(&LoseGameState::GoToGarden));
}

void LoseGameState::OnEntered(const std::string& levelName) {
  // An empty name means that he couldn't pay, so the buttons are freed for another try, whether or
  // not the screen is still there.
  buttonClicked = !levelName.empty();
  if (!connector()) return;
  if (!buttonClicked) return OnNotEnoughCoins();

  // A developer plays the very level he lost, whatever name the server has sent.
  if (!DeveloperModeBehaviour::get()->isDeveloper) startParam->levelName = levelName;
  LevelGenerator::AssignLevelName(startParam->levelName);
  // Loaded while this screen is still open, so that a failure can lead to the garden instead of an
  // empty table.
  TheLevel().LoadLevelSetup(Do(&LoseGameState::OnLevelLoaded), 0, Do(&LoseGameState::GoToGarden));
}

void LoseGameState::OnLevelLoaded() {
  Manager::Get<AudioManager>()->PlaySound("general_play_start");
  // The restart waits until the screen has left.
  Leave(Do(&LoseGameState::Restart));
}

void LoseGameState::Restart() {
  auto level = std::make_shared<MinigameStateParam>();
  level->levelName = startParam->levelName;
  level->levelNum = startParam->levelNum;
  level->levelCost = startParam->levelCost;
  // Tells the game's screen that this is another try at the same table, for which no scene is
  // loaded here.
  level->isRestart = true;
  // LevelEntry has put the new background's name there with the server's answer.
  Manager::Get<CanvasManager>()->SetLevelBg(TheLevel().levelBackgroundName);
  TheScreens().ReplaceState<LoseGameState, MinigameState>(level);
}

// ---- Home

void LoseGameState::ExitGame() {
  // Sets the flag and tests its old value in one step. While a retry is under way this does
  // nothing, so the two ways can't cross.
  if (!std::exchange(buttonClicked, true)) Leave(Do(&LoseGameState::GoToGarden));
}

// Also the way out when the server has no level or the setup can't be loaded. The scene is
// unloaded once the hedge has closed, and the garden's screen opens when the layout's clip has
// ended.
void LoseGameState::GoToGarden() {
  TheScreens().ReplaceState<LoseGameState, LoadLevelState>(
      std::make_shared<LoadLevelOnlyStateStartParameter>(
          "MainHubState", TheLevel().Do(&MinigameManager::UnloadScene), nullptr));
}

// ---- Too few coins: the shop has some, and this screen waits below it

void LoseGameState::OnNotEnoughCoins() {
  // Accepting leads to the shop, leaving the popup to the offer about friends. Neither starts the
  // level: the player has to press the button again.
  GenericPopupStateParameter::Builder(
      "low.credits.title", "low.credits.info", UIStateCanvas::OverlayCanvas)
      .SetAcceptButton("no.coins.booster.button", Do(&LoseGameState::OpenShop))
      .SetExitButton(Do([] { CurrencyManager::OfferFriends({}); }))
      .SetCharacter(CharacterPosition::Left, 1)
      .SetBlockInputType(BlockInputType::All)
      .Push();
}

void LoseGameState::OpenShop() {
  auto shop = std::make_shared<ShopStartParam>(UIStateCanvas::OverlayCanvas);
  // Once the shop is gone and this screen is unfrozen, UnfreezeState shows the new balance.
  shop->closeAfterBuy = shop->offersFriends = true;
  TheScreens().SetState("ShopState", shop);
}
