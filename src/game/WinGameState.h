#pragma once

#include "screens/UIConnectedState.h"

class Animator;
class Text;

// How a level was won, and what it has brought.
struct WinGameStateParam : StartParameter {
  int initialCoins = 0;  // that the player had before
  int streakCoins = 0, cardsCoins = 0, levelCoins = 0, purseCoins = 0;
  int levelNum = 0;
  bool hadDoubleCurrency = false;
  int starsCount = 0;
  int boostersUsed = 0;
};

class WinGameStateConnector : public UIConnector {
  COMPONENT(WinGameStateConnector, UIConnector)

 public:
  // The layout's clip calls them, one after the other.
  void LandNextStar();  // nothing when all that were won have landed
  void CountCoins();
  void CountSum();

  WinGameStateParam result;
  Ref<Text> cardsCoinsText, streakCoinsText, levelCoinsText, sumText;
  std::vector<Ref<Animator>> stars;

 private:
  void Validate() const override;
  int landedStars = 0;
};

class WinGameState : public SolitaireState<WinGameStateConnector, WinGameStateParam> {
  COMPONENT(WinGameState, SolitaireState<WinGameStateConnector, WinGameStateParam>)

 public:
  StartParameterPtr Sample() override;

 private:
  void Fill(WinGameStateConnector& ui) override;
  void Continue();
};
