/*
 * Decides which graphics a mask counts for; backOrder itself lies outside the range, frontOrder
 * inside.
 */
#include "engine/SpriteMask.h"

DESCRIBE(SpriteMask, picture, customRange, sortingLayer, backOrder, frontOrder)

bool SpriteMask::Covers(const Graphic& graphic) const {
  if (!customRange) return true;
  return graphic.sortingLayer == sortingLayer && graphic.order > backOrder &&
         graphic.order <= frontOrder;
}
