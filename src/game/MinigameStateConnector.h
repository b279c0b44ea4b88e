#pragma once

#include <vector>

#include "player/CurrencyDisplayerUIConnector.h"

class Booster;
class BoosterCardPanel;
class Button;
struct Card;
struct MinigameStateParam;
class Purse;
class StarProgressBar;
class StreakUI;
class Picture;
class Template;
class Text;
class UndoButton;
class Vector3Variable;

// The widgets of a level: counters, stars, boosters, the panel that is shown when the talon is
// empty.
class MinigameStateConnector : public CurrencyDisplayerUIConnector {
  COMPONENT(MinigameStateConnector, CurrencyDisplayerUIConnector)

 public:
  void Init(const MinigameStateParam& parameter);
  void EnableLevelSettingsButton(bool enabled);
  void DisableExtraCardBooster();  // and the talon for a moment: cards are on their way to it
  void EnableExtraCardBooster();
  void OnLosePanelShown();  // called by its clip
  void PublishPositions();  // where rewards start, and boosters lie
  void ShowCardsPrompt(const std::vector<Card>& cards, const Action& callback);  // to choose from
  StreakUI* streakUI() const;
  void ShowPrompt(const std::string& title, const std::string& text, Ref<Picture> picture);  // keys
  void HidePrompt();
  Booster* GetBoosterWithId(const std::string& id) const;  // null when the level has no such button
  void InvokeBoosterWithId(const std::string& id);         // as if it was tapped
  void PlayPowerUpAnimation(const std::string& id);        // it would help now

  Ref<Button> levelSettingsButton, endButton;
  Ref<Text> quitButtonText, levelText;
  Ref<Button> startDebugButton, winButton, nextSeedButton;  // for developers
  Ref<Text> difficultyText;
  Ref<SceneObject> losePanel, gradingBarObject;
  Ref<StarProgressBar> starProgressBar;
  Ref<UndoButton> undoButton;
  std::vector<Ref<Booster>> boosters;
  Ref<Booster> extraCardsBooster;
  Ref<Purse> purse;
  Ref<BoosterCardPanel> boosterPrompt;
  Ref<Template> cardPromptTemplate;
  Ref<SceneObject> cardPromptParent;
  Ref<SceneObject> rewardSpawnTrans;
  Ref<Vector3Variable> rewardPosition, starBarPosition;
  float showLosePanelDelay = 1;  // seconds
  float currenyChangeAnimationTime = 1;
  int numberOfLevelsWithDisabledCreditsPanel = 1;  // new players see their coins after so many

 private:
  void LateUpdate() override { PublishPositions(); }  // the window may change
  void Validate() const override;
};
