#pragma once

#include "game/MemoryManager.h"

class PoolableCard : public Poolable {
  COMPONENT(PoolableCard, Poolable)

 public:
  void ResetPoolable() override;  // as large as cards are on this screen, out of view
};
