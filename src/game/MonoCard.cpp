/*
 * Shows a number on a card through one label, either as extra cards or as coins, so the later call
 * replaces the earlier text.
 */
#include "game/MonoCard.h"

#include "engine/WorldText.h"
#include "game/BoardCardItem.h"

DESCRIBE(MonoCard, extraCardsText)

void MonoCard::ResetCard() {
  extraCardsText->Owner().SetActive(false);
  // ShowText doesn't touch the alpha, so a faded label becomes opaque again here.
  extraCardsText->color.a = 1;
}

static void ShowText(WorldText& label, const std::string& text) {
  label.Owner().SetActive(true);
  label.SetText(text);
}

void MonoCard::SetExtraCardsText(int cards) {
  ShowText(*extraCardsText, "+" + std::to_string(cards));
}
void MonoCard::SetScValue(int coins) { ShowText(*extraCardsText, std::to_string(coins)); }
void MonoCard::SetExtraCardsTextSortingOrder(int order) { extraCardsText->order = order; }
