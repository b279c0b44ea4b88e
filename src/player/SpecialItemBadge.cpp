/*
 * Init sets the picture and a count such as "3x" for a delta of 3; the getters read itemIcon, so
 * GetSprite follows its current picture.
 */
#include "player/SpecialItemBadge.h"

#include "engine/Image.h"
#include "engine/Text.h"

DESCRIBE(SpecialItemBadge, itemIcon, itemCountText)

void SpecialItemBadge::Init(Ref<Picture> sprite, int delta) {
  Owner().SetActive(sprite && delta != 0);
  if (!sprite || delta <= 0) return;
  itemIcon->SetPicture(sprite);
  itemCountText->SetText(std::to_string(delta) + "x");
}

SceneObject& SpecialItemBadge::GetIconAnchor() const { return itemIcon->Owner(); }
Ref<Picture> SpecialItemBadge::GetSprite() const { return itemIcon->picture; }
