/*
 * Holds the widgets of a level and turns the wishes of the state into labels, animations, locks
 * and sounds. Init sets everything up for the level and publishes the positions of rewards, star
 * bar and boosters, which LateUpdate then refreshes, so that others can read them without knowing
 * this layout. Boosters are found by the id of their item. The prompt and the lose panel both
 * switch the extra card booster, and switching it off also locks the talon for a moment.
 */
#include "game/MinigameStateConnector.h"

#include <algorithm>
#include <cmath>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Content.h"
#include "engine/Text.h"
#include "engine/Timer.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/PositionVariables.h"
#include "game/CardPromptButton.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/PowerUpHints.h"
#include "game/StarProgressBar.h"
#include "game/UndoButton.h"
#include "library/AmountText.h"
#include "mechanics/Booster.h"
#include "mechanics/BoosterCardPanel.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/SpecialItemsManager.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/StreakUI.h"
#include "model/BoosterModule.h"
#include "model/FeaturesModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "player/Purse.h"
#include "player/TutorialProgress.h"
#include "sound/AudioManager.h"

DESCRIBE(MinigameStateConnector, levelSettingsButton, endButton, quitButtonText, levelText,
    startDebugButton, winButton, nextSeedButton, difficultyText, losePanel, gradingBarObject,
    starProgressBar, undoButton, boosters, extraCardsBooster, cardPromptTemplate, cardPromptParent,
    purse, boosterPrompt, rewardSpawnTrans, rewardPosition, starBarPosition, showLosePanelDelay,
    currenyChangeAnimationTime, numberOfLevelsWithDisabledCreditsPanel, OnLosePanelShown)
OPTIONAL(MinigameStateConnector, levelText, extraCardsBooster, purse)

// Seconds for which the talon is locked while cards are on their way to it.
constexpr double talonLockSeconds = 0.7;
constexpr float rewardDepth = -5;

void MinigameStateConnector::Validate() const {
  AssertNotNull({levelSettingsButton, endButton, quitButtonText, losePanel, starProgressBar,
      undoButton, rewardSpawnTrans, rewardPosition, starBarPosition});
}

static void TakePlace(Widget& widget, const Widget& of) {
  // Parent, anchors and pivot come first, because the anchored position is measured against them;
  // the same numbers under another parent would mean another place.
  widget.Owner().SetParent(of.Owner().Parent());
  widget.SetAnchors(of.GetAnchors());
  widget.SetPivot(of.Pivot());
  widget.SetAnchoredPosition(of.AnchoredPosition());
}

void MinigameStateConnector::Init(const MinigameStateParam& parameter) {
  if (StreakUI* streak = streakUI()) streak->Init();
  for (const Ref<Booster>& booster : boosters) booster->Init();
  // In this mode WILD_CARD moves to the place of SHOVEL. Both boosters have to be in the list, as
  // the results of the search are used directly.
  if (ModelManager::GetModule<BoosterModule>()->IsWindAPowerUp()) {
    TakePlace(
        GetBoosterWithId("WILD_CARD")->Get<Widget>(), GetBoosterWithId("SHOVEL")->Get<Widget>());
  }
  TranslationsManager::LocalizeTextHolder(quitButtonText, "game.over.return.button");
  if (levelText) levelText->SetText(std::to_string(parameter.levelNum));
  if (purse) {
    // The purse is seen only when the level has the ScCard mechanic or special items are
    // collected; it is initialised in both cases.
    purse->Owner().SetActive(
        Manager::Get<SpecialMechanicsManager>()->HasMechanic(GameMechanic::ScCard) ||
        Manager::Get<SpecialItemsManager>()->ShouldItemPurseBeEnabled());
    purse->Init();
  }
  starProgressBar->ResetStarProgress();
  // Done here too, so that the positions are valid before the first LateUpdate.
  PublishPositions();

  const int progress = TheLevel().levelProgress;
  // With the default limit of 1, a player who is being taught has no credits panel at progress 0
  // and gets it from progress 1 on.
  if (App::State<TutorialProgress>().isTeaching &&
      progress < numberOfLevelsWithDisabledCreditsPanel) {
    creditsPanelAnchor->SetActive(false);  // one thing after the other
  }
  // What follows locks the settings button, and only for the first play of the initial tutorial
  // level; a replay or a developer keeps it.
  if (!TheLevel().IsInitialTutorialLevel() || TheLevel().IsReplay()) return;
  if (DeveloperModeBehaviour::get()->isDeveloper) return;
  // Nobody leaves a lesson that he hasn't had: the story waits at its end.
  levelSettingsButton->Get<Animator>().Trigger("Disabled");
  levelSettingsButton->interactable = false;
}

// Searched anew on each call, and null when the layout has none, so callers test the result.
StreakUI* MinigameStateConnector::streakUI() const { return FindBelow<StreakUI>(true).Get(); }

// ---- Boosters

void MinigameStateConnector::ShowPrompt(
    const std::string& title, const std::string& text, Ref<Picture> picture) {
  boosterPrompt->ShowPrompt(title, text, picture);
  // Goes with the call in HidePrompt: the booster is off just as long as the prompt is open, and
  // the talon is locked briefly at the start.
  DisableExtraCardBooster();
  Manager::Get<AudioManager>()->PlaySound("game_power_purchase");
}

void MinigameStateConnector::HidePrompt() {
  boosterPrompt->HidePrompt();
  EnableExtraCardBooster();
}

Booster* MinigameStateConnector::GetBoosterWithId(const std::string& id) const {
  // The first match counts if two boosters share an id. Each entry needs its boosterItem, since
  // the id is read from it.
  const auto booster = std::ranges::find_if(
      boosters, [&id](const Ref<Booster>& each) { return each->boosterItem->id == id; });
  return booster == boosters.end() ? nullptr : booster->Get();
}

void MinigameStateConnector::InvokeBoosterWithId(const std::string& id) {
  if (Booster* booster = GetBoosterWithId(id)) booster->UseBoost();
}

void MinigameStateConnector::PlayPowerUpAnimation(const std::string& id) {
  const bool jumps =
      ModelManager::GetModule<FeaturesModule>()->IsAlternativePowerUpAnimationEnabled();
  const Booster* booster = GetBoosterWithId(id);
  // An unknown id and a booster that is switched off are both passed over silently.
  if (booster && booster->Owner().IsActive()) {
    booster->Get<Animator>().Trigger(jumps ? "Jump" : "Shake");
  }
}

void MinigameStateConnector::EnableLevelSettingsButton(bool enabled) {
  // In the initial tutorial level the choice made by Init stands, so a later call can't unlock the
  // button in the middle of the lesson.
  if (!TheLevel().IsInitialTutorialLevel()) {
    levelSettingsButton->interactable = enabled;
  }
}

void MinigameStateConnector::DisableExtraCardBooster() {
  if (extraCardsBooster) extraCardsBooster->DisableBooster();
  // The game's own timer: the lock ends also when this layout has gone by then.
  MinigameManager& game = TheLevel();
  // The function itself does nothing: it carries the lock in its capture, and the talon is free
  // again when the timer lets go of it after 0.7 seconds.
  After(talonLockSeconds, game.Do([lock = game.LockInput(BlockInputType::Talon)] {}));
}

void MinigameStateConnector::EnableExtraCardBooster() {
  if (extraCardsBooster) extraCardsBooster->EnableBooster();
}

// More cards may be what helps now.
void MinigameStateConnector::OnLosePanelShown() {
  TheLevel().powerUpHints().HandlePowerUpAnimation();
}

void MinigameStateConnector::ShowCardsPrompt(
    const std::vector<Card>& cards, const Action& callback) {
  SceneObject& row = *cardPromptParent;
  const int count = static_cast<int>(cards.size());
  while (row.ChildCount() < count) cardPromptTemplate->Instantiate(&row);
  // Buttons are reused and only hidden when there are too many: after a prompt with 5 cards, one
  // with 3 creates none, fills the children 0 to 2 and hides 3 and 4.
  for (int i = 0; i < row.ChildCount(); ++i) {
    row.Child(i).SetActive(i < count);
    if (i < count) row.Child(i).Get<CardPromptButton>().Init(cards[i], callback);
  }
  ScaleTo(row, Vec3(1), {.seconds = 0.5f});
}

void MinigameStateConnector::PublishPositions() {
  rewardPosition->value = rewardSpawnTrans->WorldPosition();
  // Set after the whole position was copied, which would overwrite it: x and y follow the widget,
  // z is always rewardDepth.
  rewardPosition->value.z = rewardDepth;
  starBarPosition->value = starProgressBar->Get<Widget>().WorldCenter();
  for (const Ref<Booster>& booster : boosters) booster->SetPosition();
}
