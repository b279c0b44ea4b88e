/*
 * Keeps the visible state of a dialogue in one object, so that nodes can change it step by step
 * through Stage(). A side selects one of four slots for people, and a name finds a prop again,
 * which lets a later node reach what an earlier one put there. Methods that take an onFinish or a
 * callback can tell the caller when to go on; the others return without such a sign. Nodes reach
 * the speech bubble directly, through the public member.
 */
#pragma once

#include <map>
#include <string>

#include "engine/Tween.h"
#include "screens/UIConnector.h"
#include "story/AppearanceType.h"
#include "story/dialogue/DialogueTransitions.h"
#include "story/dialogue/PhoneActions.h"

// Names are enough here, as the class only holds Refs and pointers to these types. A file that
// calls their methods includes their headers itself, as PeopleActions.cpp does with
// SpeechBubble.h.
class Animator;
class CanvasGroup;
class ComunicatorPopup;
class DeccorationBubble;
class DialogueBackground;
class NewTaskPanel;
class RuntimeGardenElement;
class SimpleChoiceDialogue;
class SpeechBubble;
class TelephoneFrame;
class Text;
namespace DialogueEngine {
class Character;
}

// The stage of a dialogue. Its nodes play on it: people come and go, speak, hold things, call.
class DialogueStateConnector : public UIConnector {
  COMPONENT(DialogueStateConnector, UIConnector)

 public:
  using Side = DialogueEngine::Side;
  using Movement = DialogueEngine::Movement;
  using Character = DialogueEngine::Character;

  void OnStoryStart();
  void OnStoryEnd();  // people and things leave, whatever was going on
  void ShowNext(bool on);
  void ShowSkip(bool on);
  void SetActiveEventEater(bool on);  // whether the stage takes taps
  void SetDecorationEventEaterActive(bool on);

  // ---- People
  void ShowCharacterAtPoint(
      Character& character, const std::string& pose, float barsHeight, Side side);
  void DeactiveCharacter(Side side);
  // Takes a side and not a person, so the speaker has to be placed there first. SpeakAction keeps
  // this order.
  void SetCharFront(Side side);  // he speaks, the others listen
  Character* GetChar(const std::string& who);

  // ---- Things
  void SpawnObject(const std::string& name, const std::string& elementName, Vec2 position,
      Vec2 offset, Vec3 scale, Movement action, bool isUI);
  // The holder and the name together identify the thing, so two people can each hold one of the
  // same name.
  void AttachObjectToChar(
      const std::string& who, const std::string& name, Vec2 position, Movement action);
  void ShowObjectPresentation(const std::string& objectName, const std::string& spriteName,
      const std::string& text, Vec2 position, float textYPos, Vec2 scale, Vec2 textScale,
      Movement movement, bool inFront);
  void ShowCloud(const std::string& objectName, const std::string& spriteName, bool isFlipped,
      bool useCustomPosition, Vec2 position, Side side, Vec3 scale, Movement movement);
  // One time serves position, rotation and scale, while each of them has its own ease.
  void MoveObject(const std::string& objectName, Vec2 position, Vec3 rotation, Vec3 scale,
      float time, TweenEaseType posTween, TweenEaseType rotTween, TweenEaseType scaleTween);
  void ShowFullScreenSprite(const std::string& spriteId, Movement movement);

  // ---- The scene
  void BackgroundAction(const std::string& back, const DBackground::BackgroundInit& init);
  void UseTransition(
      const std::string& transition, Movement action, Action onFinish, float duration);
  void ShowTitleText(const std::string& text, Movement action, Action onFinish, float duration,
      bool waitUntilEnds);

  // ---- The garden and the notebook
  void ActivateClickableObject(const std::string& id, const std::string& title, Vec2 offset,
      float angle, Callback<int> onFinish);
  // BlinkingObject hands its own completion in as onFinish, so the story stays at that node until
  // this is called.
  void ActivateBlinkingObject(const std::string& id, Callback<int> onFinish);
  void ShowDecotarion(const std::string& id, const std::string& group, Movement action,
      AppearanceType appearance, float time, bool isOnTop, Callback<int> onFinish);
  void ShowNewTask(const std::string& taskId);
  void HideNewTask();

  // ---- The phone. A missing person has no face.
  void ShowTelephone(const std::string& bgId, Movement movement);
  void MoveTelephoneFrame(float time, float prc, TweenEaseType ease);
  void ChangeTelephoneBackground(
      Movement action, DialogueEngine::TelephoneBackground background, const std::string& bgId);
  // The name comes separately from the person, so there is still something to call him by when
  // character is null.
  void ShowTelephonePopup(Character* character, const std::string& who);
  void ShowEmailPopup(Character* character, const std::string& from, const std::string& title,
      const std::string& text);
  void ShowMessengerPopup(Character* character, const std::string& from);
  void ShowMessengerMessage(const std::string& message, Character* character);
  // Hiding takes a callback and showing does not: a step that must follow the popup's departure
  // belongs in the callback.
  void HideTelephonePopup(Action callback);
  void HideEmailPopup(Action callback);
  void HideMessengerPopup(Action callback);

  // Public because SpeakAction and ControllSpeachBubble call it without a method of the stage in
  // between.
  Ref<SpeechBubble> dialogueBubble;
  Ref<SimpleChoiceDialogue> simpleChoice;
  Ref<DBackground> backgroundObject;  // what lies behind the people, if not the garden alone

 private:
  using Props = std::map<std::string, Ref<SceneObject>>;

  void Validate() const override;

  // References to the members of one side, not copies: assigning through a Place changes the
  // connector's own slots. It must therefore not outlive the connector, and one Place can't be
  // assigned to another.
  struct Place {
    Ref<SceneObject>&main, &alternative;
    Ref<Character>& character;
  };
  // Turns a side into its three members, so that code working on a Place is the same for each of
  // the four slots.
  Place PlaceOf(Side side);
  void ShowCharacter(Character& character, Side side);
  void SwapCharacter(Character& character, Side side);
  void FadeShade();  // it lifts people from the garden; without them nothing veils the view

  // Looks only among the things nobody holds; one in somebody's hand is not found here, even under
  // the same name.
  SceneObject* GetSpawnedObject(const std::string& name) { return FindProp(objects, name); }
  // The [] adds an empty entry for a person who holds nothing yet, so even a lookup can make the
  // map grow and this method can't be const. References to other people's entries stay valid, as
  // std::map doesn't move them.
  SceneObject* GetAttachedObject(const std::string& who, const std::string& name) {
    return FindProp(attachedObjects[who], name);
  }
  static SceneObject* FindProp(Props& props, const std::string& name);
  // It isn't given the prop's own name, so filing the object in one of the maps is left to the
  // caller.
  void SetUpObject(SceneObject& object, const std::string& elementName, SceneObject& parent,
      Vec2 position, Vec2 offset, Vec3 scale, Movement action, bool isUI, bool showIfFront);
  static Ref<Picture> GetSprite(const std::string& id);
  // What init must contain depends on the kind of background: an ImageBackground reads spriteName,
  // while a BlurBackground ignores the values.
  void SetBackground(const std::string& back, const DBackground::BackgroundInit& init);
  void ShowArrow(bool on);
  void StopWaitingForElement();

  // Each side has two places: who is replaced leaves from the main one, the new one stands at the
  // alternative.
  Ref<SceneObject> charPositionLeft1, charPositionLeft1Alternative, charPositionLeft2,
      charPositionLeft2Alternative, charPositionRight1, charPositionRight1Alternative,
      charPositionRight2, charPositionRight2Alternative;
  // One person for each side, against two positions: four people, eight positions.
  Ref<Character> leftChar1, leftChar2, rightChar1, rightChar2;

  // Two steps lead to a thing: attachedObjects["Alice"]["Cup"] is a different one from
  // objects["Cup"].
  std::map<std::string, Props> attachedObjects;  // by the person who holds them
  Props objects;

  Ref<SceneObject> mainButton, skipButton, next;
  Ref<DialogueBackground> background;  // the bars
  Ref<CanvasGroup> shade;
  Tween shadeFade;
  Ref<TelephoneFrame> telephone;
  Ref<ComunicatorPopup> communicatorPopup;
  Ref<SceneObject> backgroundPosition, transitionPosition;
  // An ImageTransition destroys its object at the end of Hide, so a cover serves for one showing
  // and one hiding.
  Ref<DTransition> currentTransition;
  Ref<Text> titleText, telephoneCallingText, clickableObjectTitleText;
  Ref<Animator> clickableObjectTitleArrow;
  Ref<RuntimeGardenElement> awaitedElement;  // the player shall tap on it
  std::vector<Ref<RuntimeGardenElement>> glowingElements;
  Ref<DeccorationBubble> decorationBubble;
  Ref<NewTaskPanel> taskPanel;
};
