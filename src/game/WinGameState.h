#pragma once

#include "engine/Content.h"
#include "screens/UIConnectedState.h"

class Animator;
class CoinsEffect;
class CreditsPanel;
class SpecialItemBadge;
class Template;
class Text;
class Vector3Variable;

// How a level was won, and what it has brought.
struct WinGameStateParam : StartParameter {
  int GetSum() const { return streakCoins + cardsCoins + levelCoins + purseCoins; }
  int GetLevelSum() const;  // what the purse has not had yet: the streaks were paid in the level

  int initialCoins = 0;  // that the player had before
  int streakCoins = 0, cardsCoins = 0, levelCoins = 0, purseCoins = 0;
  int levelNum = 0;  // counts from 1
  bool hadDoubleCurrency = false;
  int starsCount = 0;
  int starsBefore = 0;    // that this level had already
  int boostersUsed = 0;   // without undos
  bool isReplay = false;  // the player had won it before: the garden gets no star
};

// Its layout tells the story of the win: its clips call the operations here when their time has
// come. As many stars fall as its animator's number "Stars" says.
class WinGameStateConnector : public UIConnector {
  COMPONENT(WinGameStateConnector, UIConnector)

 public:
  void Init(const WinGameStateParam& won);

  WinGameStateParam parameter;
  Ref<SceneObject> keyAnchor;   // from there the level's star flies to the garden
  Ref<SceneObject> keysParent;  // says so
  std::vector<Ref<SceneObject>> winStarAnchors;
  Ref<SpecialItemBadge> specialItemBadge;
  Ref<CreditsPanel> creditsPanel;

 private:
  void Validate() const override;

  // Called by the layout's clips.
  void LandNextStar();
  void OnStarsLanded();
  void CountCoins();
  void CountSum();
  void ThrowCoins();           // towards the purse
  void AnimateCoinsCounter();  // they have arrived

  Ref<Animator> animator;
  Ref<Text> titleText, levelCoinsText, streakCoinsText, cardsCoinsText, purseCoinsText,
      sumCoinsText;
  Ref<SceneObject> purseCoinsLabel;  // only levels with a purse show it
  Ref<Template> coinsTemplate;
  std::vector<Binding> starsLanded;  // what else of the layout waits for them
  size_t landedStars = 0;
};

class WinGameState : public SolitaireState<WinGameStateConnector, WinGameStateParam>,
                     public IClosableUIState {
  COMPONENT(WinGameState, SolitaireState<WinGameStateConnector, WinGameStateParam>)

 public:
  void FinishState() override;
  bool hideUiOnPause() const override { return false; }
  void CloseStateOnSystemButton() override { LevelFinishRequest(); }
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next one may have no map
  StartParameterPtr Sample() override;

 private:
  void Fill(WinGameStateConnector& ui) override;
  void OnQuit() override;
  void SaveResult(Action then);
  void LevelFinishRequest();  // the player goes on: the server hears of the win
  void TakeAlong();
  void GoToGarden();

  Ref<Vector3Variable> starsPanelPosition, leaguePanelPosition;  // in the garden
  std::string mapTemplateResource;  // the layout with the map of all levels
  bool buttonClicked = false;
};
