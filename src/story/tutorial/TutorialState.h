#pragma once

#include <vector>

#include "engine/Picture.h"
#include "screens/UIConnectedState.h"
#include "story/tutorial/TutorialObject.h"

class BoardCard;
class Button;
class Canvas;
class MaskOperator;
class StarsPanel;
class Text;
class TransformVariable;

struct TutorialStateParam : StartParameter {
  explicit TutorialStateParam(Ref<TutorialObject> tutorial = nullptr)
      : StartParameter(tutorial ? tutorial->canvas : UIStateCanvas::OverlayCanvas, true),
        currentTutorial(tutorial) {}

  Ref<TutorialObject> currentTutorial;
};

// Breaks long sentences of a tutorial into lines of about the same length.
class TutorialCloudScaler : public Component {
  COMPONENT(TutorialCloudScaler, Component)

 public:
  void Scale();

 private:
  Ref<Text> text;
  int maximumLineLength = 32;  // letters, from which on a new line begins
};

// What is seen of a tutorial: Alice's words, the dark with its hole, and a hand that taps on what
// is meant. An invisible button lies over the hole.
class TutorialStateConnector : public UIConnector {
  COMPONENT(TutorialStateConnector, UIConnector)

 public:
  void Init(TutorialObject& tutorial);
  void ShowStep(const TutorialStep& step);
  void OnClickInteractionPlace();
  void ConnectorObjectsHide();
  void HidePanel();  // its words

  bool IsOkButtonVisible() const;
  bool CanBeTapped() const;  // the hole is there, and on the screen

  Ref<Button> interactionPlace;
  Ref<TransformVariable> starTransform;
  Ref<StarsPanel> instatniatedStarsPanel;

 private:
  void Validate() const override;
  void LateUpdate() override;  // the window may change, and what it points at may still move
  void Show(const TutorialView& view);
  void ShowStars();
  void Place();
  bool HasMoved() const;

  std::string GetLockitKey() const;

  // ---- What it points at, in the world
  Vec2 GetInteractionPlacePosition(Vec2 offset) const;
  Ref<BoardCard> FindCard() const;
  Ref<BoardCard> ReturnCardUnderVine() const;
  Ref<BoardCard> ReturnMatchingBoardCard() const;
  Ref<BoardCard> ReturnMatchingBoardCardOnSpecialCard() const;
  void InstaniateArrow();
  void PlaceArrow() const;

  // ---- The hole
  struct Hole {
    Ref<Picture> sprite;
    Vec2 clear;  // the part of it that is not dark
  };
  Hole GetHole() const;
  void DrawBlende(Vec2 position);
  Rect CalculateWorldUIElementRect(Vec2 position, float holeSize) const;  // in pixels
  Canvas& GetCanvas() const;

  Ref<TutorialObject> currentTutorial;
  const TutorialView* shown = nullptr;  // of that tutorial, which lives as long as the game
  Vec2 placedAt{0}, placedOn{0};        // in the world, and on a screen of this size
  Ref<MaskOperator> mask;
  Ref<SceneObject> instaniatedArrow;

  Ref<Text> descriptionText;
  Ref<Button> okButton;
  Ref<SceneObject> tutorialPanel, wholePanelTransform, starsPanelAnchor;
  Ref<TutorialCloudScaler> tutorialCloudScaler;
  Ref<Picture> customShapeSprite, buttonShapeSprite, rectangleShapeSprite;
  Ref<BoardCardAsset> boardCardAsset;  // told which card it points at
  Ref<Template> maskTemplate, arrowTemplate, starsPanelTemplate;
};

// A tutorial is open: the game waits for one tap, in the hole or on OK. Then it goes on by itself.
class TutorialState : public SolitaireState<TutorialStateConnector, TutorialStateParam> {
  COMPONENT(TutorialState, SolitaireState<TutorialStateConnector, TutorialStateParam>)

 public:
  bool hideUiOnPause() const override { return false; }
  void FinishState() override;
  std::string GetPathToTemplate() const override;
  StartParameterPtr Sample() override;

  void CloseOnWin();  // a level is won: a card that should be taken has gone
  void OnCleanState(Action then) { OnCleanStateCallback.push_back(std::move(then)); }

  // ---- The stars, which stay until the last one has flown there
  void SetStarPosition() const;
  void DestroyStarsPanel() const;

 private:
  void Fill(TutorialStateConnector& ui) override;
  void OnInteractionPlaceClick();
  void OnOkClick();
  void TakeTap();
  void CloseOrContinueTutorial();
  void CloseTutorial();

  bool isButtonClicked = false;              // one tap a step
  size_t currentStep = 0;                    // 0: the tutorial's own view
  std::vector<Action> OnCleanStateCallback;  // what its actions want to do when it has gone
  Ref<TransformVariable> starTransform;
};
