#pragma once

#include <chrono>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Hold.h"
#include "library/Misc.h"
#include "screens/BlockInputType.h"
#include "screens/UIConnectedState.h"

class Animator;
class Button;
class Text;
class TransformVariable;

enum class CharacterPosition { Left = 0, Right = 1 };

// What a message or question says and does; made with its Builder:
//
//   GenericPopupStateParameter::Builder("low.credits.title", "no.coins.info")
//       .SetAcceptButton("shop", Do(&Hub::OpenShop))
//       .SetExitButton()
//       .SetCharacter(CharacterPosition::Left, 1)
//       .Push();
//
// Accept and cancel hide the popup and run their action, which closes it or opens the next screen
// in its place. Without any action the popup closes by itself.
struct GenericPopupStateParameter : StartParameter {
  class Builder;
  using LocalTime = Misc::LocalTime;
  using StartParameter::StartParameter;

  std::string descriptionKey, titleKey;

  std::string acceptButtonKey;
  Action onAccept;             // when the popup has hidden
  Action onAcceptButtonClick;  // at once
  std::string cancelButtonKey;
  Action onCancel;  // its presence makes the button appear

  Ref<SceneObject> content;  // to be placed between text and buttons; it goes with the popup
  bool showExitButton = false;
  Action exitButtonAction;  // after the popup has closed by its X

  // An arrow that points at the hub's play button, which is lifted above the popup and works there.
  bool isArrowVisible = false;
  Vec2 tapArrowOffset{0};
  Vec3 tapArrowPosition{0};    // in the world
  float tapArrowRotation = 0;  // degrees

  bool showCharacter = false;
  CharacterPosition characterPosition = CharacterPosition::Left;
  int characterSpriteIndex = 0;  // of the layout's people; negative: nobody looks out

  bool showTimer = false;
  LocalTime startTime{};  // the countdown runs to it

  int popupType = 0;  // which layout: 0 the usual one, 1 can't wait, 2 has an arrow
  BlockInputType blockInputType = BlockInputType::None;  // in a level, while it is open
  bool playHideAnimation = true;
};

class GenericPopupStateParameter::Builder {
 public:
  Builder(std::string_view titleKey, std::string_view descriptionKey,
      UIStateCanvas canvas = UIStateCanvas::Canvas, bool openedAutomatically = true);

  Builder& SetAcceptButton(
      std::string_view acceptButtonKey, Action onAccept = {}, Action onAcceptButtonClick = {});
  Builder& SetCancelButton(std::string_view cancelButtonKey, Action onCancel);
  Builder& SetExitButton(Action exitButtonAction = {});
  Builder& SetArrow(Vec3 tapArrowPosition, Vec2 tapArrowOffset = Vec2(0), float rotation = 0);
  Builder& SetCharacter(CharacterPosition position, int characterSpriteIndex);
  Builder& SetTimer(LocalTime startTime);
  Builder& MakeOrange();
  Builder& SetBlockInputType(BlockInputType blockInputType);
  Builder& SetContent(Ref<SceneObject> content);
  Builder& DontPlayHideAnimation();

  std::shared_ptr<GenericPopupStateParameter> Build() const;
  void Push() const;  // opens it above the present screen

 private:
  GenericPopupStateParameter made;
};

class GenericPopupStateConnector : public UIConnector {
  COMPONENT(GenericPopupStateConnector, UIConnector)

 public:
  void Init(const GenericPopupStateParameter& parameter);
  void ShowRemaining(std::chrono::seconds left);
  void HideArrow();
  void HidePlayButton();  // puts it back into the hub

  Ref<Text> timerText;
  Ref<SceneObject> timer;
  Ref<Button> acceptButton, cancelButton, exitButton;
  Ref<Button> playButton;  // the hub's, while it is lifted

 private:
  void SetTexts(const GenericPopupStateParameter& parameter);
  void ShowCharacter(const GenericPopupStateParameter& parameter);
  void ShowArrow(const GenericPopupStateParameter& parameter);
  void LiftPlayButton();

  Ref<Text> titleText, descriptionText, acceptText, cancelText;
  Ref<SceneObject> window;                   // out of which somebody looks
  std::vector<Ref<SceneObject>> characters;  // one for each characterSpriteIndex
  std::vector<Ref<SceneObject>> besides;     // what makes room for the window
  Ref<SceneObject> contentParent;
  Ref<Template> tapArrowTemplate;
  Ref<TransformVariable> playButtonTransform;

  Ref<Animator> arrow;
  Hold liftedPlayButton;
};

class GenericPopupState
    : public SolitaireState<GenericPopupStateConnector, GenericPopupStateParameter>,
      public IClosableUIState {
  COMPONENT(
      GenericPopupState, SolitaireState<GenericPopupStateConnector, GenericPopupStateParameter>)

 public:
  void UpdateState() override;
  void FinishState() override;
  void CloseStateOnSystemButton() override;
  std::string GetPathToTemplate() const override;
  bool setTemplateToNull() const override { return true; }  // the next one may look otherwise
  StartParameterPtr Sample() override;

 private:
  void Fill(GenericPopupStateConnector& ui) override;
  void OnAcceptClicked();
  void OnCancelClicked();
  void OnClose();
  void OnButtonClicked(Action action);
  void PlayFromHub();

  std::vector<std::string> templatesPaths;  // by popupType
  Hold inputLock;
};
