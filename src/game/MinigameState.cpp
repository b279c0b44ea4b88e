/*
 * Runs the screen of one level, from filling its widgets to handing over to the result screen.
 * Filling prepares the level, and a short coroutine then raises the start event. Giving up goes
 * through a question about what would be lost, if there is anything, then the resignation itself,
 * the cards blown away, the hidden screen and the lose screen; the level's gameFinished flag keeps
 * this from running twice. The lose panel and the prompt of a tool share two flags and a timer, so
 * that the panel gives way to the prompt and returns after it.
 */
#include "game/MinigameState.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/GameEvent.h"
#include "game/BoardCard.h"
#include "game/LoseGameState.h"
#include "game/MinigameCardController.h"
#include "game/MinigameManager.h"
#include "game/MinigameResultController.h"
#include "game/StarProgressBar.h"
#include "game/UndoButton.h"
#include "levels/DifficultyManager.h"
#include "levels/MinigameBotController.h"
#include "library/Misc.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/SpecialItemsManager.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/StreakManager.h"
#include "mechanics/StreakUI.h"
#include "net/StatsManager.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/Purse.h"
#include "player/PurseStateParam.h"
#include "player/SolitaireEventsSender.h"
#include "player/TutorialProgress.h"
#include "presentation/ScreenEffectsManager.h"
#include "presentation/TweeningManager.h"
#include "screens/ButtonExtension.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(MinigameState, startGameEvent, gameOverEvent, windEffect, StartDebugGame, WinAtOnce,
    PlayNextSeed)

// Seconds until the hedge has opened so far that the player sees the first cards come.
constexpr double startEffectSeconds = 0.25;

// ---- The start

void MinigameState::ShowEndedLevel() {
  App::State<Scenes>().Load("Gameplay");
  TheScreens().PopState();
}

void MinigameState::StartState(StartParameterPtr startParameter) {
  // Both flags start afresh with each run, or a panel noted in the former game would keep
  // ShowLosePanel from working in this one.
  isLosePanelShown = isPromptShown = false;
  Manager::Get<SpecialMechanicsManager>()->ClearLists();
  TheLevel().startTimeStamp = Misc::GetTimeStamp();
  Manager::Get<StatsManager>()->SetCurrentMode(GameMode::Minigame);
  SolitaireState::StartState(std::move(startParameter));
}

void MinigameState::Fill(MinigameStateConnector& ui) {
  if (startParam->levelName.empty()) startParam->levelName = BACKUP_LEVEL_NAME;
  ButtonExtension::AddClickListener(ui.endButton, Do(&MinigameState::GameOver), true);
  // A restart has to reset the running game before InitManager sets the level up again and the
  // widgets read from it.
  if (startParam->isRestart) TheLevel().RestartGameNormal();
  TheLevel().InitManager();
  ui.Init(*startParam);
  Manager::Get<TweeningManager>()->TakeLosePanel(*ui.losePanel);
  const int coins = Manager::Get<CurrencyManager>()->coinsAmount;
  SetDisplayer(coins);
  // Reading the entry fee also sets it to 0, so that a later Fill doesn't report it again. The
  // balance is sent as it was before paying: with 500 coins now and 100 paid, the event gets 600
  // and -100.
  const int paid = std::exchange(TheLevel().entryPaid, 0);
  Manager::Get<SolitaireEventsSender>()->SendStartgameStat(coins + paid, -paid);

  StartEffectsCO();
  ButtonExtension::AddClickListener(ui.levelSettingsButton, Do(&MinigameState::OpenSettings), true);
  Manager::Get<AudioManager>()->PlayProperMusic(MusicType::Minigame);
  // The button starts locked and stays so until EnableLevelSettingsButton(true) is called.
  // CloseStateOnSystemButton looks at the same flag, so the system button is locked with it.
  EnableLevelSettingsButton(false);
}

void MinigameState::OpenSettings() {
  // When this state is the host of the next lesson, the press is dropped, so that the settings
  // don't cover the lesson.
  const bool isLessonNext = App::State<TutorialProgress>().nextHost == this;
  if (!isLessonNext) TheScreens().PushState("LevelSettingsState");
}

Routine MinigameState::StartEffectsCO() {
  // Held as a Ref across the wait, because the widgets may be gone when the coroutine goes on; it
  // is tested again before anything is touched.
  const Ref<MinigameStateConnector> ui = connector();
  ui->Owner().SetActive(true);
  ui->Get<Animator>().Trigger("Show");
  co_await Seconds(startEffectSeconds);
  if (!ui || TheLevel().gameFinished()) co_return;  // the level has been left, or given up
  if (ScreenEffectsManager* effects = Manager::Get<ScreenEffectsManager>()) {
    effects->ZoomInBackground();
  }
  ShowDeveloperTools();
  startGameEvent->Raise();
}

void MinigameState::UnfreezeState() {
  // A state that lay on top may have set another mode or changed the coins, so both are set again
  // here.
  Manager::Get<StatsManager>()->SetCurrentMode(GameMode::Minigame);
  SolitaireState::UnfreezeState();
  SetDisplayer(Manager::Get<CurrencyManager>()->coinsAmount);
}

void MinigameState::CloseStateOnSystemButton() {
  if (connector()->levelSettingsButton->interactable) connector()->levelSettingsButton->Press();
}

// ---- The end of a lost game

void MinigameState::ShowLosePanel() {
  // The flag is set at once, not when the panel appears, so a second call during the delay starts
  // no second timer. In a finished level the first test ends the method and the flag stays as it
  // is.
  if (TheLevel().gameFinished() || std::exchange(isLosePanelShown, true)) return;
  losePanelTimer =
      After(connector()->showLosePanelDelay, connector()->Do([this] { ShowLosePanelNow(); }));
}

void MinigameState::ShowLosePanelNow() {
  if (isPromptShown) return;  // it comes when the player has used his tool
  connector()->EnableExtraCardBooster();
  MoveLosePanel("ShowPanel", "HidePanel");
}

void MinigameState::HideLosePanel() {
  // Flag and timer are cleared before the test for the widgets, so that a panel still waiting for
  // its delay is called off in either case.
  isLosePanelShown = false;
  losePanelTimer.Cancel();
  if (!connector()) return;
  connector()->DisableExtraCardBooster();
  MoveLosePanel("HidePanel", "ShowPanel");
}

void MinigameState::MoveLosePanel(const char* trigger, const char* former) {
  Animator& animator = connector()->Get<Animator>();
  // The opposite trigger is cleared first; one that is still pending could otherwise move the
  // panel straight back.
  animator.ResetTrigger(former);
  animator.Trigger(trigger);
}

void MinigameState::GameOver() {
  // The card that wins the level may still be in the air.
  if (!TheLevel().cardsMovingToPile.IsFree()) TheLevel().HandleWinConditions();
  // HandleWinConditions may just have finished the level as won; then there is nothing to give up.
  if (TheLevel().gameFinished()) return;
  const std::shared_ptr<PurseStateParam> stake = WhatIsAtStake();
  // With nothing to lose the game ends right away. Otherwise PurseState gets EndGame as its
  // action, and the level goes on unfinished until that action runs.
  if (!stake) return EndGame();
  stake->action = Do(&MinigameState::EndGame);
  TheScreens().PushState("PurseState", stake);
}

std::shared_ptr<PurseStateParam> MinigameState::WhatIsAtStake() const {
  const LevelStakes& others = App::State<LevelStakes>();
  // The mission is asked before the competition, and the first stake found is the one shown; the
  // purse counts only when neither has one. Either function may be unset.
  for (const LevelStakes::Ask& ask : {others.ofMission, others.ofCompetition}) {
    if (const auto stake = ask ? ask() : nullptr) return stake;
  }
  const Ref<Purse> purse = TheLevel().purse();
  const SpecialItemsManager& items = *Manager::Get<SpecialItemsManager>();
  const bool hasItems = items.ShouldItemPurseBeEnabled();
  // Special items take precedence over the purse: with 3 items and 5 in the purse, 3 is shown.
  // Without special items and without a purse the count is 0, and the result is null.
  const int collected = hasItems ? items.collectedItems : purse ? purse->collectedItems : 0;
  if (collected <= 0) return nullptr;

  auto stake = std::make_shared<PurseStateParam>(UIStateCanvas::OverlayCanvas, true);
  stake->type = hasItems ? PurseStateType::SpecialItem : PurseStateType::Coins;
  stake->purseItemsNumber = collected;
  stake->itemId = hasItems ? items.GetSpecialItemId() : "coins";
  if (hasItems) stake->sprite = items.GetSpecialItemSprite();
  return stake;
}

void MinigameState::EndGame() {
  // Tested again, since this also runs as the action of PurseState, some time after GameOver made
  // its own test.
  if (TheLevel().gameFinished()) return;
  // Set before the event is raised, so that its listeners already find the level finished and
  // ShowLosePanel brings no new panel.
  TheLevel().SetGameFinished(true);
  gameOverEvent->Raise();
  TheLevel().minigameCardController().HideLosePanel();
  // Streak coins are counted on top of the balance: 400 coins and a streak sum of 30 are sent as
  // 430.
  Manager::Get<SolitaireEventsSender>()->SendFinishGameStat("Resign",
      Manager::Get<CurrencyManager>()->coinsAmount +
          Manager::Get<StreakManager>()->streakCoinsRewardSum,
      0);
  TheLevel().OnLoseSaveResult();
  Manager::Get<BoosterManager>()->EnableWind({}, *windEffect, false, false, {});
  // The steps are chained by callbacks: the screen hides only after the cards have been blown
  // away, and the lose screen comes only after the hiding.
  Manager::Get<TweeningManager>()->BlowLoseCards(
      Do([this] { Hide(Do(&MinigameState::ShowLoseScreen)); }));
}

void MinigameState::ShowLoseScreen() {
  // The result screen gets its own copy of these values, as this state is replaced by the last
  // call.
  auto result = std::make_shared<LoseGameStateParam>(UIStateCanvas::OverlayCanvas);
  result->levelName = startParam->levelName;
  result->levelNum = startParam->levelNum;
  result->coins = Manager::Get<StreakManager>()->streakCoinsRewardSum;
  result->cardCoins = TheLevel().minigameResultController().cardScoreSum;
  result->levelCost = startParam->levelCost;
  TheScreens().ReplaceState<MinigameState, LoseGameState>(result);
}

// ---- For developers

void MinigameState::ShowDeveloperTools() {
  if (!DeveloperModeBehaviour::get()->isDeveloper || TheLevel().botEnabled()) return;
  const MinigameStateConnector& ui = *connector();
  const int difficulty = Manager::Get<DifficultyManager>()->currentDifficulty;
  ui.difficultyText->SetText("Difficlty: " + std::to_string(difficulty));
  ui.difficultyText->Owner().SetActive(true);
  for (const Ref<Button>& button : {ui.startDebugButton, ui.winButton, ui.nextSeedButton}) {
    button->Owner().SetActive(true);
  }
}

void MinigameState::StartDebugGame() {
  connector()->startDebugButton->Owner().SetActive(false);
  TheLevel().StartDebugGame();
}

void MinigameState::WinAtOnce() {
  // Walks a copy, so that the loop holds even if SetState changes boardCards.
  for (const Ref<BoardCard>& card : std::vector(TheLevel().boardCards)) {
    card->SetState(CardState::Pile);
  }
  TheLevel().HandleWinConditions();
}

void MinigameState::PlayNextSeed() {
  if (TheLevel().gameFinished()) return;  // it is being paid
  TheLevel().minigameBotController().SetNextSeedFromList();
  // The copy keeps the level and its cost; isRestart makes the next Fill call RestartGameNormal.
  // The seed has to be chosen before, as SetState begins the new run.
  auto again = std::make_shared<MinigameStateParam>(*startParam);
  again->isRestart = true;
  TheScreens().SetState<MinigameState>(again);
}

// ---- Widgets

void MinigameState::EnableLevelSettingsButton(bool enabled) {
  if (connector()) connector()->EnableLevelSettingsButton(enabled);
}
void MinigameState::ShowUndoButton() {
  if (connector()) connector()->undoButton->Show();
}
void MinigameState::ShowPrompt(
    const std::string& title, const std::string& text, Ref<Picture> picture) {
  if (!connector()) return;
  connector()->ShowPrompt(title, text, picture);
  isPromptShown = true;
  // Only the panel moves away; isLosePanelShown stays true, so that HidePrompt knows to bring it
  // back.
  if (isLosePanelShown) MoveLosePanel("HidePanel", "ShowPanel");  // it would cover the words
}
void MinigameState::HidePrompt() {
  if (!connector()) return;
  connector()->HidePrompt();
  const bool wasShown = std::exchange(isPromptShown, false);
  // Brings back a panel that the prompt held up. With a delay of 1 s, a prompt closed after 0.4 s
  // leaves the showing to the timer; closed after 1.5 s, the timer has already passed without
  // effect, and the panel is shown here.
  if (wasShown && isLosePanelShown && !losePanelTimer.IsRunning()) ShowLosePanelNow();
}
void MinigameState::PlayPowerUpAnimation(const std::string& boosterId) {
  if (connector()) connector()->PlayPowerUpAnimation(boosterId);
}
void MinigameState::HideUndoButton() {
  if (connector()) connector()->undoButton->Hide();
}

Booster* MinigameState::FindBooster(const BoosterItem& item) const {
  return connector() ? connector()->GetBoosterWithId(item.id) : nullptr;
}

void MinigameState::UpdateStarProgress(
    float current, int fromStar, int toStar, float minimum, float maximum) {
  if (!connector()) return;
  connector()->starProgressBar->UpdateStarProgress(current, fromStar, toStar, minimum, maximum);
}
void MinigameState::SetStar(int star, bool value) {
  if (connector()) connector()->starProgressBar->SetStar(star, value);
}
void MinigameState::ShowCardsPrompt(const std::vector<Card>& cards, const Action& callback) {
  connector()->ShowCardsPrompt(cards, callback);
}
void MinigameState::DisableGradingPanel() { connector()->gradingBarObject->SetActive(false); }
void MinigameState::DisableStreakPanel() {
  // Null both without widgets and when the layout has no streak display.
  if (StreakUI* streak = streakUI()) streak->Owner().SetActive(false);
}

void MinigameState::UpdateScore(int score) {
  // Score and coins go to the same panel, so it shows whichever was set last.
  connector()->creditsPanelInstance().SetCurrency(score);
}
void MinigameState::SetDisplayer(int coins) {
  if (connector()) connector()->creditsPanelInstance().SetCurrency(coins);
}
void MinigameState::AnimateDisplayer(int coins, bool showValue) {
  if (!connector()) return;
  connector()->OnCurrencyChange(coins, connector()->currenyChangeAnimationTime, showValue);
}
