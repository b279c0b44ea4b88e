#pragma once

#include <string>

#include "engine/Hold.h"
#include "screens/UIConnectedState.h"

class AnimatorVariable;
class Button;
class CreditsPanel;
class InputField;
class Text;

// Which level is next, and what it costs.
struct StartGameStateParam : StartParameter {
  using StartParameter::StartParameter;

  int levelNum = 0;  // counts from 0
  std::string levelName;
  int levelCost = 0;
  Ref<CreditsPanel> creditsPanel;  // the garden's, which the popup borrows
};

class StartGameStateConnector : public UIConnector {
  COMPONENT(StartGameStateConnector, UIConnector)

 public:
  void Init(const StartGameStateParam& parameter);
  std::string GetLevelName(const std::string& offered) const;  // developers may type another one

  int levelCost = 0;
  Ref<SceneObject> creditsAnchor;  // where the borrowed coin counter stands
  Ref<Button> outsidePanel;

 private:
  void SetCostText();
  void SetLevelText(const std::string& levelName);

  Ref<Text> costText, freeLevelAmount, levelNumText, titleText;
  Ref<SceneObject> paidEntriesObject, freeEntriesObject;
  Ref<InputField> inputField;
};

// Opens over the garden before a level. The server lets the player in, for a free entry if he has
// one, else for coins; then the way leads through the loading screen into the level.
class StartGameState : public SolitaireState<StartGameStateConnector, StartGameStateParam>,
                       public IClosableUIState {
  COMPONENT(StartGameState, SolitaireState<StartGameStateConnector, StartGameStateParam>)

 public:
  void FinishState() override;
  void CloseStateOnSystemButton() override { CloseWindow(); }
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // a league's levels look different
  StartParameterPtr Sample() override;

 private:
  void Fill(StartGameStateConnector& ui) override;

  void GoToGameplay();
  void OnEntered(const std::string& levelName);
  void OnLevelLoaded();
  void OnLevelMissing();
  Routine StartGameCO();

  void CloseWindow();
  void OnNotEnoughCoins();
  void OpenShop();
  void ShowMainHub();
  void TriggerHub(const char* trigger) const;

  Ref<AnimatorVariable> mainHubAnimator;  // sends the garden's controls away meanwhile
  Hold borrowedCounter;
  bool isEntering = false;  // the server has been asked
};
