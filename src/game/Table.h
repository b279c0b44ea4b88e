#pragma once

#include "engine/Component.h"

// What lies on the table: as large as the cards are on this screen, and as close to its lower edge.
class Table : public Component {
  COMPONENT(Table, Component)

 private:
  void OnCreate() override;
};
