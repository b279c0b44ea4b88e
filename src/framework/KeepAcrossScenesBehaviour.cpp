#include "framework/KeepAcrossScenesBehaviour.h"

#include "engine/Scenes.h"

DESCRIBE(KeepAcrossScenesBehaviour)

void KeepAcrossScenesBehaviour::OnCreate() {
  const Scenes& scenes = App::State<Scenes>();
  SceneObject* top = &Owner();
  while (top->Parent() != &scenes.World() && !scenes.IsSceneRoot(*top->Parent())) {
    top = top->Parent();
  }
  top->KeepAcrossScenes();
}
