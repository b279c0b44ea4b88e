/*
 * Registers the kinds of board piece and throws for one that has no template.
 */
#include "mechanics/PieceItems.h"

#include <stdexcept>

DESCRIBE(PieceItem, templateObject, moveAtStart)
DESCRIBE(CardBlockerItem, maxSymbols)
DESCRIBE(ClamCrackerItem)
DESCRIBE(RopeItem)
DESCRIBE(BlanketItem)

void PieceItem::Validate() const {
  if (!templateObject) throw std::runtime_error("There is no template to make the piece of");
}
