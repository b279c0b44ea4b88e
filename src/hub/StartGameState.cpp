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
#include "model/TranslationsManager.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/LeagueStanding.h"
#include "player/ShopStartParam.h"
#include "screens/CanvasManager.h"
#include "screens/GenericPopupState.h"
#include "screens/LiftWidget.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(StartGameStateConnector, creditsAnchor, outsidePanel, costText, freeLevelAmount,
    levelNumText, titleText, paidEntriesObject, freeEntriesObject, inputField)
DESCRIBE(StartGameState, mainHubAnimator, GoToGameplay, CloseWindow)

// ---- The layout

void StartGameStateConnector::Init(const StartGameStateParam& parameter) {
  levelCost = parameter.levelCost;
  SetCostText();
  SetLevelText(parameter.levelName);
}

void StartGameStateConnector::SetCostText() {
  const int freeEntries = Manager::Get<MinigameManager>()->freeEntries;
  costText->SetText(AmountText(levelCost));
  freeLevelAmount->SetText(fmt::format("{} x {}", freeEntries, Translate("start.free")));
  paidEntriesObject->SetActive(freeEntries == 0);
  freeEntriesObject->SetActive(freeEntries != 0);
}

void StartGameStateConnector::SetLevelText(const std::string& levelName) {
  levelNumText->SetText(std::to_string(Manager::Get<LeaguesManager>()->GetLevelProgress()));
  const bool isDeveloper = DeveloperModeBehaviour::get()->isDeveloper;
  inputField->Owner().SetActive(isDeveloper);
  inputField->SetText(levelName);
  titleText->Owner().SetActive(!isDeveloper);
}

std::string StartGameStateConnector::GetLevelName(const std::string& offered) const {
  return DeveloperModeBehaviour::get()->isDeveloper ? inputField->GetText() : offered;
}

// ---- The screen

std::string StartGameState::GetPathToTemplate() const {
  return App::State<LeagueStanding>().hasOwnLevels ? "screens/StartGameLeague"
                                                   : UILayoutState::GetPathToTemplate();
}

void StartGameState::Fill(StartGameStateConnector& ui) {
  isEntering = false;
  ui.Init(*startParam);
  ui.outsidePanel->SetListener(Do(&StartGameState::CloseWindow));
  if (startParam->creditsPanel) {
    SceneObject& counter = startParam->creditsPanel->Owner();
    borrowedCounter = LiftWidget(counter, *ui.creditsAnchor);
    counter.Get<Widget>().SetAnchoredPosition({0, 0});
  }
  TriggerHub("HidePart");
}

void StartGameState::FinishState() { borrowedCounter.reset(); }

void StartGameState::TriggerHub(const char* trigger) const {
  if (const Ref<Animator> hub = mainHubAnimator->value) hub->Trigger(trigger);
}

void StartGameState::CloseWindow() {
  if (isEntering || IsLeaving()) return;
  TriggerHub("ShowPart");
  Close();
}

// ---- Into the level

void StartGameState::GoToGameplay() {
  if (isEntering) return;
  const bool canEnter = Manager::Get<MinigameManager>()->freeEntries > 0 ||
                        Manager::Get<CurrencyManager>()->HaveEnoughCurrency(startParam->levelCost);
  if (!canEnter) return OnNotEnoughCoins();
  isEntering =
      LevelEntry::Ask(startParam->levelNum, startParam->levelCost, Do(&StartGameState::OnEntered));
}

void StartGameState::OnEntered(const std::string& levelName) {
  isEntering = !levelName.empty();
  if (!isEntering || !connector()) return;  // refused: the player may try again

  startParam->levelName = connector()->GetLevelName(levelName);
  LevelGenerator::AssignLevelName(startParam->levelName);
  TheLevel().LoadLevelSetup(
      Do(&StartGameState::OnLevelLoaded), 0, Do(&StartGameState::OnLevelMissing));
}

void StartGameState::OnLevelLoaded() { StartGameCO(); }

Routine StartGameState::StartGameCO() {
  Manager::Get<AudioManager>()->PlaySound("general_play_start");
  co_await Seconds(0.5);
  TriggerHub("HideTop");
  Leave(Do([this] {
    auto level = std::make_shared<MinigameStateParam>();
    level->levelName = startParam->levelName;
    level->levelNum = Manager::Get<LeaguesManager>()->GetLevelProgress();  // as the player counts
    level->levelCost = startParam->levelCost;
    TheScreens().PopStatesUntil<MainHubState>();
    TheScreens().SetState<LoadLevelState>(std::make_shared<LoadLevelAndCallbackStartParameter>(
        "Gameplay", MinigameState::type, TheScreens().Do([] {
          Manager::Get<CanvasManager>()->SetLevelBg(TheLevel().levelBackgroundName);
        }),
        level));
  }));
}

void StartGameState::OnLevelMissing() {
  isEntering = false;
  TriggerHub("ShowPart");
  Leave(Do([] {
    TheScreens().PopState();
    GenericPopupStateParameter::Builder("level.missing.title", "level.missing.description")
        .SetAcceptButton("ok")
        .SetCharacter(CharacterPosition::Left, 1)
        .Push();
  }));
}

// ---- Too few coins

void StartGameState::OnNotEnoughCoins() {
  Leave(Do([this] {
    TheScreens().SetState<GenericPopupState>(
        GenericPopupStateParameter::Builder("low.credits.title", "low.credits.info")
            .SetAcceptButton("no.coins.booster.button", Do(&StartGameState::OpenShop))
            .SetExitButton(Do(&StartGameState::ShowMainHub))
            .SetCharacter(CharacterPosition::Left, 1)
            .Build());
  }));
}

void StartGameState::OpenShop() {
  auto shop = std::make_shared<ShopStartParam>();
  shop->onClose = Do([this](bool) { ShowMainHub(); });
  TheScreens().SetState("ShopState", shop);
}

void StartGameState::ShowMainHub() { TriggerHub("ShowPart"); }

StartParameterPtr StartGameState::Sample() {
  auto start = std::make_shared<StartGameStateParam>();
  start->levelName = "tut0_noCheater";
  start->levelCost = 100;
  return start;
}
