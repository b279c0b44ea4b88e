/*
 * Climbs from its object to the topmost parent and keeps that one, and so the whole tree.
 */
#include "framework/KeepAcrossScenesBehaviour.h"

#include "library/TransformExtensions.h"

DESCRIBE(KeepAcrossScenesBehaviour)

void KeepAcrossScenesBehaviour::OnCreate() {
  SceneObject* top = &Owner();
  while (SceneObject* parent = TransformExtensions::GetParent(*top)) top = parent;
  top->KeepAcrossScenes();
}
