#pragma once

#include <string>
#include <vector>

#include "engine/Content.h"
#include "engine/Picture.h"

// A kind of thing that levels can place: card kinds, blockers, clams, ropes.
class BoardItem : public Asset {
  COMPONENT(BoardItem, Asset)

 public:
  std::string id;           // in level files and faces, like "card.wild"
  std::string templateTag;  // the pool that its objects come from
  Ref<Picture> sprite;      // of a card kind: its back
  float cursorScale = 1;    // for the level editor
};

// All kinds that levels can name.
class BoardItemsList : public Asset {
  COMPONENT(BoardItemsList, Asset)

 public:
  void Validate() const override;

  std::vector<Ref<BoardItem>> items;
};
