/*
 * Hands out one shared component, looking for it in the scenes first and creating it only if none
 * is found.
 */
#include "framework/RoutineProvider.h"

#include "engine/App.h"

DESCRIBE(RoutineProvider)

static Ref<RoutineProvider>& Registered() { return App::State<Ref<RoutineProvider>>(); }

RoutineProvider& RoutineProvider::instance() {
  if (!Registered()) Registered() = FindInWorld<RoutineProvider>();
  // Nothing is assigned here, because OnCreate registers the new component while it is added.
  if (!Registered()) {
    SceneObject::Create("RoutineProvider").Add<RoutineProvider>().Owner().KeepAcrossScenes();
  }
  return *Registered();
}

void RoutineProvider::OnCreate() { Registered() = this; }
