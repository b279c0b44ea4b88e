// The things on the stage of a DialogueStateConnector.
#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "framework/Manager.h"
#include "screens/CanvasManager.h"
#include "story/GardenManager.h"
#include "story/StoryManager.h"
#include "story/dialogue/Character.h"
#include "story/dialogue/DialogueStateConnector.h"
#include "story/dialogue/PropsRepository.h"
#include "story/dialogue/SpeechBubble.h"
#include "story/garden/RuntimeGardenElement.h"

namespace {

// Stands in a node for no garden element: the thing then goes by its own position.
constexpr const char* noElement = "None";

const PropsRepository& Repository() { return *Manager::Get<StoryManager>()->probsRepo; }

}  // namespace

// The first picture found wins, so for the id "door" one called "doorNew" comes before "doorNEW".
// When none fits, that is logged and the result is null, which callers have to cope with.
Ref<Picture> DialogueStateConnector::GetSprite(const std::string& id) {
  for (const char* newer : {"New", "NEW", ""}) {
    if (const Ref<Picture> sprite = Repository().GetSprite(id + newer)) return sprite;
  }
  LogError("Couldn't find " + id + " sprite, returning null");
  return nullptr;
}

SceneObject* DialogueStateConnector::FindProp(Props& props, const std::string& name) {
  // A reference into the map, so that what the repository makes is remembered under its name. A
  // name it doesn't know keeps an empty entry, is asked for again next time, and gives null.
  Ref<SceneObject>& prop = props[name];
  if (!prop) prop = Repository().GetObject(name);
  return prop.Get();
}

// SpawnObject, AttachObjectToChar, ShowObjectPresentation and ShowCloud come through here to place
// a thing and then show or hide it. With a garden element its middle gives the place, otherwise
// position does. The offset counts only in the garden and only with an element.
void DialogueStateConnector::SetUpObject(SceneObject& object, const std::string& elementName,
    SceneObject& parent, Vec2 position, Vec2 offset, Vec3 scale, Movement action, bool isUI,
    bool showIfFront) {
  const RuntimeGardenElement* element =
      elementName == noElement ? nullptr
                               : Manager::Get<GardenManager>()->GetRuntimeElement(elementName);
  object.SetParent(&parent);
  if (isUI) {
    const SceneObject& speech = *dialogueBubble->Owner().Parent();
    // The order means something only among children of one parent. A thing attached to a person,
    // who is not the parent of the speech, skips this.
    const bool isBelowBubble = !showIfFront && speech.Parent() == &parent;
    // Going to the end first makes the next step exact. From there, with the speech at 4, the
    // thing takes 4 and the speech moves to 5. Were it still at 2, its leaving would shift the
    // speech to 3, and 4 would lie after it.
    object.SetAsLastSibling();
    if (isBelowBubble) object.SetSiblingIndex(speech.SiblingIndex());
    if (element) {
      object.SetWorldPosition(element->Middle());
    } else if (Widget* widget = object.Find<Widget>()) {
      widget->SetAnchoredPosition(position);
    }
  } else {  // it stands in the garden: the whole stage lies before it
    object.SetSiblingIndex(0);
    const Vec3 place = element ? element->Middle() + Vec3(offset, 0) : Vec3(position, 0);
    object.SetWorldPosition(place);
  }
  object.scale = scale;

  const bool isShown = action == Movement::Show;
  if (isShown) object.SetActive(true);
  // With an Animator the object stays active while hiding, since the animation has to be seen.
  // Without one it is switched on or off at once.
  if (const Ref animator = object.FindBelow<Animator>()) {
    animator->ResetTrigger(isShown ? "hide" : "show");  // a node just before may have set it
    animator->Trigger(isShown ? "show" : "hide");
  } else {
    object.SetActive(isShown);
  }
}

void DialogueStateConnector::SpawnObject(const std::string& name, const std::string& elementName,
    Vec2 position, Vec2 offset, Vec3 scale, Movement action, bool isUI) {
  if (SceneObject* object = GetSpawnedObject(name)) {
    SetUpObject(*object, elementName, Owner(), position, offset, scale, action, isUI, false);
  }
}

void DialogueStateConnector::AttachObjectToChar(
    const std::string& who, const std::string& name, Vec2 position, Movement action) {
  Character* character = GetChar(who);
  // Asked for only when the person is on the stage; otherwise GetChar has logged who is missing.
  SceneObject* object = character ? GetAttachedObject(who, name) : nullptr;
  if (!object) return;
  // The person becomes the parent, so the position counts from him and the thing goes where he
  // goes.
  SetUpObject(
      *object, noElement, character->Owner(), position, Vec2(0), Vec3(1), action, true, false);
}

void DialogueStateConnector::ShowObjectPresentation(const std::string& objectName,
    const std::string& spriteName, const std::string& text, Vec2 position, float textYPos,
    Vec2 scale, Vec2 textScale, Movement movement, bool inFront) {
  SceneObject* object = GetSpawnedObject(objectName);
  if (!object) return;
  SetUpObject(*object, noElement, Owner(), position, Vec2(0), Vec3(1), movement, true, inFront);
  // What is leaving keeps its picture and text.
  if (movement == Movement::Hide) return;
  // The object is set up by now, so one without a PresentationObject is on the stage, but gets no
  // picture or text.
  auto* presentation = object->Find<PresentationObject>();
  if (!presentation)
    return LogError("This object: " + objectName + " in not a presentation object");
  presentation->PresentObject(GetSprite(spriteName), text, scale, textScale, textYPos);
}

void DialogueStateConnector::ShowCloud(const std::string& objectName, const std::string& spriteName,
    bool isFlipped, bool useCustomPosition, Vec2 position, Side side, Vec3 scale,
    Movement movement) {
  SceneObject* cloud = GetSpawnedObject(objectName);
  if (!cloud) return;
  // The number of the side picks the place, so this list must follow the order of Side.
  constexpr Vec2 besideHeads[] = {{-160, 200}, {220, 210}, {-60, 185}, {60, 185}};
  const Vec2 place = useCustomPosition ? position : besideHeads[static_cast<int>(side)];
  SetUpObject(*cloud, noElement, Owner(), place, Vec2(0), scale, movement, true, false);

  const bool isLeft = side == Side::Left1 || side == Side::Left2;
  // On the left a cloud is mirrored in any case. isFlipped counts only together with a custom
  // position.
  const bool isMirrored = (isFlipped && useCustomPosition) || isLeft;
  // SetUpObject has just set the scale anew, so this always starts from the value of the node: 2
  // becomes -2, and showing the cloud again doesn't turn it back.
  if (isMirrored) cloud->scale.x *= -1;
  if (movement == Movement::Hide) return;

  const Ref<Image> picture = cloud->FindAllBelow<Image>().at(1);
  // The minus of the cloud and the minus of the picture cancel out. The plain 1 must be set as
  // well, as the same cloud may have been mirrored before.
  picture->Owner().scale.x = isMirrored ? -1 : 1;  // what he thinks of is not mirrored
  if (const Ref<Picture> sprite = GetSprite(spriteName)) return picture->SetPicture(sprite);
  LogError("Cant find sprite \"" + spriteName +
           "\" for thiniking cloud! Please correct spriteName parameter in node.");
}

void DialogueStateConnector::MoveObject(const std::string& objectName, Vec2 position, Vec3 rotation,
    Vec3 scale, float time, TweenEaseType posTween, TweenEaseType rotTween,
    TweenEaseType scaleTween) {
  const std::vector<Ref<SceneObject>> objects = FindObjects(objectName);
  if (objects.empty()) return LogError("There is no object with name: " + objectName);
  const auto timing = [&](TweenEaseType own) {
    // Turning and scaling without an ease of their own take that of the movement: with posTween
    // easeInOutQuad and rotTween notUsed, the turn runs with easeInOutQuad too.
    return Timing{.seconds = time, .ease = own == TweenEaseType::notUsed ? posTween : own};
  };
  // Several objects may bear the name, and they all make the same move.
  for (const Ref<SceneObject>& object : objects) {
    if (Widget* widget = object->Find<Widget>()) {
      MoveAnchoredTo(*widget, position, timing(posTween));
    } else {
      // A thing without a Widget moves in the world and keeps its depth.
      MoveTo(object, Vec3(position, object->WorldPosition().z), timing(posTween));
    }
    ScaleTo(object, scale, timing(scaleTween));
    TurnTo(object, rotation, Space::Local, timing(rotTween));
  }
}

void DialogueStateConnector::ShowFullScreenSprite(const std::string& spriteId, Movement movement) {
  Image& image = *Manager::Get<CanvasManager>()->fullScreenImage;
  // Hiding looks up nothing, so OnStoryEnd can hide without naming a picture and without an error
  // in the log. A picture that isn't found ends like hiding: the image is cleared and switched
  // off.
  const Ref<Picture> sprite = movement == Movement::Show ? GetSprite(spriteId) : nullptr;
  image.SetPicture(sprite);
  if (sprite) image.SetNativeSize();
  image.Owner().SetActive(bool(sprite));
}
