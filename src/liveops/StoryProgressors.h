#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

class Animator;
class Image;
class Picture;
class Text;
struct VisualMissionConfig;

// The pictures of a story in its four forms. `missionSeq` is how many of its missions are done: so
// many pictures are uncovered.

// The place of one picture, with a line about it.
class ProgressElement : public Component {
  COMPONENT(ProgressElement, Component)

 public:
  void Show(const VisualMissionConfig& story, int index);  // hidden when the story has fewer

  Ref<Text> additionalText;
  Ref<SceneObject> check;  // it is done
  Ref<Animator> animator;

 private:
  Ref<Image> image;
};

// Each mission turns a page.
class ComicbookProgressor : public Component {
  COMPONENT(ComicbookProgressor, Component)

 public:
  void Initialize(const VisualMissionConfig& story, int missionSeq, bool animate);
  void OnClose();

 private:
  Ref<Image> currentFrame, nextFrame;  // the one that leaves, and the one below it
  Ref<Animator> connectorAnimator;
};

// Places on a map are searched.
class MapProgressor : public Component {
  COMPONENT(MapProgressor, Component)

 public:
  void Initialize(const VisualMissionConfig& story, int missionSeq);

 private:
  std::vector<Ref<ProgressElement>> mapSlots;
};

// Things fill a shelf.
class ElementProgressor : public Component {
  COMPONENT(ElementProgressor, Component)

 public:
  void Initialize(const VisualMissionConfig& story, int missionSeq);

 private:
  std::vector<Ref<ProgressElement>> visualSlots;
};

// Pieces make a picture. The newest one is put in its place before the player's eyes, once.
class PuzzleProgressor : public Component {
  COMPONENT(PuzzleProgressor, Component)

 public:
  void Initialize(const VisualMissionConfig& story, int missionSeq);

 private:
  std::vector<Ref<SceneObject>> horizontalPuzzleSlotsHolders, squarePuzzleSlotsHolders;  // 3 to 6
};

// ---- Around the pictures

// A step on the way to the last prize.
class ProgressIcon : public Component {
  COMPONENT(ProgressIcon, Component)

 public:
  void UpdateProgressIcon(Ref<Picture> picture);
  void SetInactive();
  void SetActive(bool shouldAnimate);
  void SetDone(bool shouldAnimate);
  void OnClose();

 private:
  void Validate() const override;
  void Show(const Ref<SceneObject>& shown, const char* clip, bool shouldAnimate);

  Ref<SceneObject> inactive, active, done;
  Ref<Image> inactiveImage, activeImage;
  Ref<SceneObject> fireworksParentActive, fireworksParentDone;
  Ref<Animator> animator;
};

class Badge : public Component {
  COMPONENT(Badge, Component)

 public:
  void UpdateBadge(
      Ref<Picture> picture, const std::string& upperText, const std::string& lowerText);

 private:
  Ref<Image> icon;
  Ref<Text> upper, lower;
};
