#pragma once

#include "engine/Component.h"
#include "engine/Material.h"

class Camera;
class DrawList;

// What is drawn first to last in the world. Within a layer the order counts, then the distance to
// the camera, and at last the place in the tree.
enum class SortingLayer { Background, Default, BoardCard, Front };
NAMES(SortingLayer, Background, Default, BoardCard, Front)

// Everything that is drawn: sprites, texts, widgets, particles.
class Graphic : public Component {
  COMPONENT(Graphic, Component)

 public:
  // Adds what it shows, in the object's own space.
  virtual void Draw(DrawList& list) {}

  // A material for this object alone: a copy of the one it wears, made when first asked for.
  Material& OwnMaterial();
  void SetMaterial(Ref<Material> shared);  // null: back to the default

  Color color;
  Ref<Material> material;  // null: the default

  // Its place among others in the world. Below a DrawGroup only the tree counts.
  SortingLayer sortingLayer = SortingLayer::Default;
  int order = 0;

 private:
  std::unique_ptr<Material> ownMaterial_;
};

// Changes how its object and all below it are drawn, within a DrawGroup: clips, masks, fades. What
// it does to the list's tint and matrix ends by itself.
class DrawScope : public Component {
  COMPONENT(DrawScope, Component)

 public:
  virtual void BeginDraw(DrawList& list) {}
  virtual void EndDraw(DrawList& list) {}
};

// What lies below is drawn together, in the order of the tree: parents first, then their children,
// each over the one before. The group itself has one place in the world. Canvases are such.
// Switched off, it hides all that.
class DrawGroup : public DrawScope {
  COMPONENT(DrawGroup, DrawScope)

 public:
  Ref<Camera> camera;  // alone draws it; null: those that see its object's layer
  SortingLayer sortingLayer = SortingLayer::Default;
  int order = 0;
  bool sortsAlone = true;     // inside another group; if not, it is drawn at its place in the tree
  bool aboveCameras = false;  // drawn when all cameras have ended, so that no pass touches it
};
