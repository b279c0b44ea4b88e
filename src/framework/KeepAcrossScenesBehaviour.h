#pragma once

#include "engine/Component.h"

// Keeps its object, with all that stands above it in its scene, when the scene goes.
class KeepAcrossScenesBehaviour : public Component {
  COMPONENT(KeepAcrossScenesBehaviour, Component)

  void OnCreate() override;
};
