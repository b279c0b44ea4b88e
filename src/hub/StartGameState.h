#pragma once

#include <string>
#include <vector>

#include "engine/Hold.h"
#include "screens/UIConnectedState.h"

class AnimatorVariable;
class Button;
class CreditsPanel;
class InputField;
class SagaMap;
struct SagaNode;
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

  // Another level comes: the panel goes, and returns with that one.
  void SwitchToOtherLevel(const StartGameStateParam& parameter);
  void HideSagaMap();  // the popup closes
  void SetCostText();

  int levelCost = 0;
  Ref<SceneObject> creditsAnchor;  // where the borrowed coin counter stands
  Ref<Button> outsidePanel;
  Ref<SagaMap> sagaMap;  // of all levels; not every layout has it

 private:
  void ShowLevel();
  bool IsAtGate() const;
  void SetLevelText();
  void SetProperAmountOfStars();
  void OnSwitchEnded();  // called by the layout when the panel has gone

  Ref<Text> costText, freeLevelAmount, levelNumText, titleText;
  Ref<SceneObject> paidEntriesObject, freeEntriesObject;
  Ref<InputField> inputField;
  std::vector<Ref<SceneObject>> onStars, offStars;  // won on this level, or not yet
  std::string levelName;
  bool isSwitchingLevels = false;
};

// Opens over the garden before a level. The server lets the player in, for a free entry if he has
// one, else for coins; then the way leads through the loading screen into the level.
class StartGameState : public SolitaireState<StartGameStateConnector, StartGameStateParam>,
                       public IClosableUIState {
  COMPONENT(StartGameState, SolitaireState<StartGameStateConnector, StartGameStateParam>)

 public:
  void UnfreezeState() override;
  void FinishState() override;
  void CloseStateOnSystemButton() override { CloseWindow(); }
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next one may look different
  StartParameterPtr Sample() override;

 private:
  void Fill(StartGameStateConnector& ui) override;

  void SwitchToOtherLevel(const SagaNode& level);  // the player has chosen it on the map
  void GoToGameplay();
  void OnEntered(const std::string& levelName);
  void OnLevelLoaded();
  void OnLevelMissing();
  Routine StartGameCO();

  void CloseWindow();
  void OnNotEnoughCoins();
  void OpenShop();
  void OfferFriends();  // instead: they bring coins, too
  void ShowMainHub();
  void TriggerHub(const char* trigger) const;
  void LeaveWithMap(Action then);

  Ref<AnimatorVariable> mainHubAnimator;  // sends the garden's controls away meanwhile
  std::string mapTemplateResource;        // the layout with the map of all levels
  Hold borrowedCounter;
  bool isEntering = false;  // the server has been asked
};
