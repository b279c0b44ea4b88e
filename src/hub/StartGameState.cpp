/*
 * Runs the screen before a level: it shows cost, number and stars, lets the player pick another
 * level on the map, and leads into the level or to a popup. GoToGameplay asks for entry; the
 * answer comes to OnEntered, which loads the level's setup, and StartGameCO then leaves for the
 * loading screen. isEntering is set along this path and blocks closing, switching and a second
 * start. The hub's controls are moved by triggers on its animator, so each way out has to send the
 * fitting one.
 */
#include "hub/StartGameState.h"

#include <fmt/format.h>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/InputField.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/PositionVariables.h"
#include "game/LevelEntry.h"
#include "game/LoadLevelStartParameters.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "hub/MainHubState.h"
#include "levels/LevelGenerator.h"
#include "library/AmountText.h"
#include "liveops/LeaguesManager.h"
#include "model/LevelsModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/LeagueStanding.h"
#include "player/SagaStanding.h"
#include "player/ShopStartParam.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/LiftWidget.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "story/SagaManager.h"
#include "story/saga/SagaMap.h"

DESCRIBE(StartGameStateConnector, creditsAnchor, outsidePanel, costText, freeLevelAmount,
    levelNumText, titleText, paidEntriesObject, freeEntriesObject, inputField, onStars, offStars,
    sagaMap, SetCostText, OnSwitchEnded)
OPTIONAL(StartGameStateConnector, sagaMap)
DESCRIBE(StartGameState, mainHubAnimator, mapTemplateResource, GoToGameplay, CloseWindow)

// ---- The layout

void StartGameStateConnector::Init(const StartGameStateParam& parameter) {
  levelCost = parameter.levelCost;
  levelName = parameter.levelName;
  ShowLevel();
  if (sagaMap) sagaMap->Initialize(true);
}

void StartGameStateConnector::ShowLevel() {
  SetCostText();
  SetLevelText();
  SetProperAmountOfStars();
}

// Behind the last level there is nothing to win or to pay, but something to be proud of.
bool StartGameStateConnector::IsAtGate() const {
  // Without a map there is no gate, and the manager is not even asked.
  return sagaMap && Manager::Get<SagaManager>()->IsSelectedLevelFinishingLevel();
}

void StartGameStateConnector::SetCostText() {
  const int freeEntries = TheLevel().freeEntries;
  costText->SetText(AmountText(levelCost));
  freeLevelAmount->SetText(fmt::format("{} x {}", freeEntries, Translate("start.free")));
  // One of the two is shown: the price at 0 free entries, the free entries otherwise. At the gate
  // both are hidden.
  paidEntriesObject->SetActive(!IsAtGate() && freeEntries == 0);
  freeEntriesObject->SetActive(!IsAtGate() && freeEntries != 0);
}

void StartGameStateConnector::SetLevelText() {
  const std::string number = std::to_string(TheLeagues().GetLevelProgress());
  const std::string place =
      IsAtGate() ? Translate("masters.info.title") : Translate("level") + " " + number;
  // With a map the word for level stands before the number; without one the number stands alone.
  levelNumText->SetText(sagaMap ? place : number);
  TranslationsManager::LocalizeTextHolder(titleText, IsAtGate() ? "no.more.levels" : "start.goal");
  const bool isDeveloper = DeveloperModeBehaviour::get()->isDeveloper;
  // The input field and the title share a place: developers type a level's name where players read
  // the goal.
  inputField->Owner().SetActive(isDeveloper);
  inputField->SetText(levelName);
  titleText->Owner().SetActive(!isDeveloper);
}

void StartGameStateConnector::SetProperAmountOfStars() {
  // With 2 stars, the lit ones 0 and 1 are on and the unlit one 2 is on. The gate shows all three,
  // whatever was won.
  const int stars = IsAtGate() ? 3 : Manager::Get<SagaManager>()->GetNumberOfStars();
  for (int i = 0; i < std::ssize(onStars); ++i) {
    onStars[i]->SetActive(i < stars);
    offStars.at(i)->SetActive(i >= stars);
  }
}

// Only stores the new level and starts hiding. The texts change in OnSwitchEnded, when the layout
// is out of sight, so the player doesn't see them jump.
void StartGameStateConnector::SwitchToOtherLevel(const StartGameStateParam& parameter) {
  levelCost = parameter.levelCost;
  levelName = parameter.levelName;
  isSwitchingLevels = true;
  Get<Animator>().Trigger("Hide");
}

void StartGameStateConnector::HideSagaMap() {
  // Cancels a switch that is under way. Otherwise OnSwitchEnded would bring the window back with
  // "Show" while the screen is closing.
  isSwitchingLevels = false;
  if (sagaMap) sagaMap->HideSagaPanel();
}

void StartGameStateConnector::OnSwitchEnded() {
  // Does nothing unless a switch is under way, so a hide that belongs to closing the window passes
  // without effect.
  if (!std::exchange(isSwitchingLevels, false)) return;
  ShowLevel();
  Get<Animator>().Trigger("Show");
}

std::string StartGameStateConnector::GetLevelName(const std::string& offered) const {
  return DeveloperModeBehaviour::get()->isDeveloper ? inputField->GetText() : offered;
}

// ---- The screen

std::string StartGameState::GetPathToTemplate() const {
  if (App::State<LeagueStanding>().hasOwnLevels) return "screens/StartGameLeague";
  return App::State<SagaStanding>().hasMap ? mapTemplateResource
                                           : UILayoutState::GetPathToTemplate();
}

void StartGameState::Fill(StartGameStateConnector& ui) {
  // The flag may still be set from an earlier entry, and would then block each button of this
  // screen.
  isEntering = false;
  ui.Init(*startParam);
  if (ui.sagaMap) ui.sagaMap->SetListener(Do(&StartGameState::SwitchToOtherLevel));
  ui.outsidePanel->SetListener(Do(&StartGameState::CloseWindow));
  if (startParam->creditsPanel) {
    SceneObject& counter = startParam->creditsPanel->Owner();
    // The hub's counter moves under this layout's anchor, and its position is set to 0 there,
    // because the old one was meant for its former place. borrowedCounter holds on to the loan
    // until FinishState drops it.
    borrowedCounter = LiftWidget(counter, *ui.creditsAnchor);
    counter.Get<Widget>().SetAnchoredPosition({0, 0});
  }
  TriggerHub("HidePart");
}

void StartGameState::UnfreezeState() {
  SolitaireState::UnfreezeState();
  connector()->SetCostText();  // free levels may have been bought
}

void StartGameState::FinishState() { borrowedCounter.reset(); }

void StartGameState::TriggerHub(const char* trigger) const {
  // The variable is empty when no hub has published its animator; the trigger is then skipped.
  if (const Ref<Animator> hub = mainHubAnimator->value) hub->Trigger(trigger);
}

void StartGameState::CloseWindow() {
  // Once entry has been asked for, closing would take the screen away from under the answer.
  if (isEntering || IsLeaving()) return;
  TriggerHub("ShowPart");
  connector()->HideSagaMap();
  Close();
}

void StartGameState::LeaveWithMap(Action then) {
  // Hidden first, because this also cancels a switch between levels that would show the window
  // again during the leave.
  connector()->HideSagaMap();
  Leave(std::move(then));
}

// ---- Another level

void StartGameState::SwitchToOtherLevel(const SagaNode& level) {
  SagaManager& saga = *Manager::Get<SagaManager>();
  // A tap on the level already selected would only play the switch for nothing. The comparison has
  // to come before SetCurrentSagaNode, which changes the selection.
  if (isEntering || IsLeaving() || level.levelNumber == saga.selectedLevel()) return;
  saga.SetCurrentSagaNode(level);
  connector()->sagaMap->MoveAvatar(saga.selectedLevel());

  const LevelsModule& levels = *ModelManager::GetModule<LevelsModule>();
  // Written into startParam and not just shown, because GoToGameplay later takes number and cost
  // from there. For selected level 4 the name is entry 5 of the list, and the cost that of tier 4.
  startParam->levelNum = saga.selectedLevel();
  startParam->levelName = levels.GetLevelNameAt(startParam->levelNum + 1);
  startParam->levelCost = levels.GetEntryCostAmountAtTier(startParam->levelNum);
  connector()->SwitchToOtherLevel(*startParam);
}

// ---- Into the level

void StartGameState::GoToGameplay() {
  if (isEntering) return;
  // Having finished all levels stops the player only when this is neither a replay nor a league.
  // The popup comes on top, and this screen stays below it.
  if (TheLevel().CheckIfPlayerFinishedLevels() && !TheLevel().IsReplay() &&
      !TheLeagues().IsPlayerInLeague()) {
    return GenericPopupStateParameter::Builder("no.more.levels", "no.levels.info")
        .SetAcceptButton("ok")
        .SetCharacter(CharacterPosition::Left, 0)
        .Push();
  }
  // One free entry is enough, whatever the cost; coins are looked at only when there is none.
  const bool canEnter = TheLevel().freeEntries > 0 ||
                        Manager::Get<CurrencyManager>()->HaveEnoughCurrency(startParam->levelCost);
  if (!canEnter) return OnNotEnoughCoins();
  // Keeps what Ask returns: on false the screen stays usable and the player may try again.
  isEntering = LevelEntry::Ask(startParam->levelNum, startParam->levelCost,
      Do(&StartGameState::OnEntered), Do(&StartGameState::OnLevelMissing));
}

void StartGameState::OnEntered(const std::string& levelName) {
  // An empty name means that entry was refused, and is treated as too few coins. The flag is
  // corrected even if the layout has gone, and only then does the method stop.
  isEntering = !levelName.empty();
  if (!connector()) return;
  if (!isEntering) return OnNotEnoughCoins();

  // A developer's typed name replaces the offered one here, before the generator is told which
  // level to load.
  startParam->levelName = connector()->GetLevelName(levelName);
  LevelGenerator::AssignLevelName(startParam->levelName);
  TheLevel().LoadLevelSetup(
      Do(&StartGameState::OnLevelLoaded), 0, Do(&StartGameState::OnLevelMissing));
}

void StartGameState::OnLevelLoaded() { StartGameCO(); }

Routine StartGameState::StartGameCO() {
  if (auto* next = TheScreens().GetStateInstance<LoadLevelState>()) next->FetchPictures();
  Manager::Get<AudioManager>()->PlaySound("general_play_start");
  // Half a second for the sound to be heard before the screen begins to leave.
  co_await Seconds(0.5);
  TriggerHub("HideTop");
  // Runs when the leave is done. The level's parameter is filled from startParam first, and only
  // then are the screens above the hub popped and the hub replaced by the loading screen.
  LeaveWithMap(Do([this] {
    auto level = std::make_shared<MinigameStateParam>();
    level->levelName = startParam->levelName;
    level->levelNum = TheLeagues().GetLevelProgress();  // as the player counts
    level->levelCost = startParam->levelCost;
    TheScreens().PopStatesUntil<MainHubState>();
    TheScreens().SetState<LoadLevelState>(std::make_shared<LoadLevelAndCallbackStartParameter>(
        "Gameplay", MinigameState::type, TheScreens().Do([] {
          // Bound to the screen manager, since this state is gone by the time the loading screen
          // calls it.
          Manager::Get<CanvasManager>()->SetLevelBg(TheLevel().levelBackgroundName);
        }),
        level));
  }));
}

void StartGameState::OnLevelMissing() {
  // Reached from two places, Ask and LoadLevelSetup, both with entry under way, so the flag has to
  // be cleared here.
  isEntering = false;
  TriggerHub("ShowPart");
  LeaveWithMap(Do([] {
    TheScreens().ReplaceState<StartGameState, GenericPopupState>(
        GenericPopupStateParameter::Builder("level.missing.title", "level.missing.description")
            .SetAcceptButton("ok")
            .SetCharacter(CharacterPosition::Left, 1)
            .Build());
  }));
}

// ---- Too few coins

void StartGameState::OnNotEnoughCoins() {
  // The hub's controls go away completely for the popup and the shop. ShowMainHub calls them back,
  // after the shop closes or the offer of friends is done.
  TriggerHub("Hide");
  LeaveWithMap(Do([this] {
    TheScreens().ReplaceState<StartGameState, GenericPopupState>(
        GenericPopupStateParameter::Builder("low.credits.title", "low.credits.info")
            .SetAcceptButton("no.coins.booster.button", Do(&StartGameState::OpenShop))
            .SetExitButton(Do(&StartGameState::OfferFriends))
            .SetCharacter(CharacterPosition::Left, 1)
            .Build());
  }));
}

void StartGameState::OpenShop() {
  auto shop = std::make_shared<ShopStartParam>();
  shop->offersFriends = true;
  // The shop's answer is ignored: the hub's controls return whether or not something was bought.
  shop->onClose = Do([this](bool) { ShowMainHub(); });
  TheScreens().SetState("ShopState", shop);
}

void StartGameState::OfferFriends() {
  CurrencyManager::OfferFriends(Do(&StartGameState::ShowMainHub));
}

void StartGameState::ShowMainHub() { TriggerHub("ShowPart"); }

StartParameterPtr StartGameState::Sample() {
  auto start = std::make_shared<StartGameStateParam>();
  start->levelName = "tut0_noCheater";
  start->levelCost = 100;
  return start;
}
