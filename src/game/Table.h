#pragma once

#include "engine/Component.h"

// What lies on the table: as large as the cards are on this screen, and as close to its lower edge,
// also when the window changes.
class Table : public Component {
  COMPONENT(Table, Component)

 private:
  void OnCreate() override;
  void LateUpdate() override;
  float Height() const;  // over the middle of the board
};
