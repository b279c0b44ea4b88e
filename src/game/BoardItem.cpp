/*
 * Checks the list of placeable kinds when it is validated: no entry may be empty, and no two may
 * share an id.
 */
#include "game/BoardItem.h"

#include <algorithm>
#include <stdexcept>

#include "engine/Distinct.h"

DESCRIBE(BoardItem, id, templateTag, sprite, cursorScale)
OPTIONAL(BoardItem, sprite)
DESCRIBE(BoardItemsList, items)

void BoardItemsList::Validate() const {
  if (std::ranges::any_of(items, [](const Ref<BoardItem>& item) { return !item; })) {
    throw std::runtime_error("There is an item missing in items list");
  }
  NeedDistinct(items, &BoardItem::id);
}
