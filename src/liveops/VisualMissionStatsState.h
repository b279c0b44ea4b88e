#pragma once

#include "liveops/MissionsStatState.h"

class Badge;
class ComicbookProgressor;
class ElementProgressor;
class ListLayout;
class MapProgressor;
class ProgressIcon;
class PuzzleProgressor;

// The same with the story of the series: its pictures as far as they are uncovered, what is said
// about them, and the way to its prize.
class VisualMissionsStatsStateConnector : public MissionsStatStateConnector {
  COMPONENT(VisualMissionsStatsStateConnector, MissionsStatStateConnector)

 public:
  void Init(const MissionsStatStateParam& shown) override;
  void OnClose();

 private:
  void Update() override;
  void ShowLatePictures();
  void ShowMissionIcons(const MissionsStatStateParam& shown);
  void ShowTexts();
  void ShowSteps();
  void ShowPictures();

  std::shared_ptr<const VisualMissionConfig> config;
  int progress = 0;  // missions that are done

  Ref<Text> timeLeft, title, leftText, rightText, topText, bottomText;
  Ref<SceneObject> topCaption, bottomCaption;
  Ref<Image> background, ribbon, ribbonFrame;
  Ref<Badge> leftBadge, rightBadge;
  Ref<Animator> iconAnimator;  // the finished mission's picture makes room for the next one's
  Ref<Image> nextMissionIcon;

  Ref<Slider> progressSlider;
  Ref<ListLayout> progressRow;
  std::vector<Ref<ProgressIcon>> progressIcons;
  Ref<Image> finalRewardIcon;

  Ref<ComicbookProgressor> comicbookProgressor;
  Ref<MapProgressor> mapProgressor;
  Ref<ElementProgressor> elementProgressor;
  Ref<PuzzleProgressor> puzzleProgressor;
};

class VisualMissionStatsState : public MissionsStatState {
  COMPONENT(VisualMissionStatsState, MissionsStatState)

 public:
  void Hide(Action callback = {}, int layer = 0) override;
  StartParameterPtr Sample() override;
};
