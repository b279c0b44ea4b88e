#pragma once

#include "engine/Component.h"

class Text;

// Counts what a level's special cards bring.
class Purse : public Component {
  COMPONENT(Purse, Component)

 public:
  void Init() { collectedItems = 0; }
  void AddItems(int count);
  void SetPosition() {}

  int collectedItems = 0;
};
