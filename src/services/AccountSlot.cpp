/*
 * Fills the card from one account record, splitting the stored name into the name shown and the
 * avatar behind it.
 */
#include "services/AccountSlot.h"

#include "engine/Image.h"
#include "engine/Text.h"
#include "framework/PlayerId.h"
#include "library/AmountText.h"
#include "model/TranslationsManager.h"

DESCRIBE(AccountSlot, avatar, playerName, level, keysCounter, coinsCounter)

void AccountSlot::Setup(const AccountSlotParams& account) {
  // "Alice@alice" gives the name "Alice" and the avatar "alice"; without an at sign `at` is npos,
  // and substr keeps the whole name.
  const size_t at = account.name.find('@');
  const bool hasAvatar = at != account.name.npos;
  const std::string shownName = account.name.substr(0, at);
  playerName->SetText(shownName.empty() ? Translate("you") : shownName);
  avatar->SetPicture(PlayerId::GetSprite(hasAvatar ? account.name.substr(at + 1) : ""));
  level->SetText(Translate("level") + " " + std::to_string(account.level));
  keysCounter->SetText(AmountText(account.keys));
  coinsCounter->SetText(AmountText(account.currency));
}
