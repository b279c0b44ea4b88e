#pragma once

#include <vector>

#include "economy/DailyDealManager.h"
#include "player/CreditsScreen.h"

class Animator;
class Button;
class Image;
class Text;
class Vector3Variable;

// One of its three cards.
class DailyDealCard : public Component {
  COMPONENT(DailyDealCard, Component)

 public:
  void InitCard(Action picked);  // they have been shuffled: it may be taken
  void SetCard(const DailyDealContent& content, bool shouldUseAlternativeMainIcon);
  void ShowYellow();  // what it holds, also if it wasn't taken
  void ClaimReward();

 private:
  void Validate() const override;

  Ref<Animator> animator;
  Ref<Button> button;
  Ref<Image> claimSuite, restSuite, mainIconImage;
  std::vector<Ref<Image>> rewardImages;
  std::vector<Ref<Text>> rewardTexts;
  Ref<Picture> rareSuit, alternativeMainIcon;
  Ref<Vector3Variable> coinsSpawnPosition;  // coins burst out there

  DailyDealContent content;
  bool isRewardChosen = false;
};

class DailyDealStateConnector : public UIConnector {
  COMPONENT(DailyDealStateConnector, UIConnector)

 public:
  Ref<CreditsPanel> creditsPanel;
  Action onEnd;  // the player has seen everything

 private:
  void Validate() const override;

  // Called by the layout's clip.
  void PlayShuffleSound();
  void InitCards();

  void OnCardPicked(DailyDealCard& card);
  void ShowRest(DailyDealCard& picked);

  std::vector<Ref<DailyDealCard>> cards;
  Ref<SceneObject> hint;                        // "Pick a card!"
  float showRestDelay = 2, rewardShowTime = 2;  // seconds
};

class DailyDealState : public CreditsScreen<DailyDealStateConnector> {
  COMPONENT(DailyDealState, CreditsScreen<DailyDealStateConnector>)

 public:
  void FinishState() override;
  bool hideUiOnPause() const override { return false; }
  StartParameterPtr Sample() override;

 private:
  void Fill(DailyDealStateConnector& ui) override;
};
