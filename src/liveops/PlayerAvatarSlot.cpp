/*
 * Dresses one slot for a character: picture, click, and the look of a locked or an open one. The
 * frame of the chosen slot is switched apart from that, through ShowSelected.
 */
#include "liveops/PlayerAvatarSlot.h"

#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "framework/PlayerId.h"
#include "screens/ButtonExtension.h"

DESCRIBE(PlayerAvatarSlot, avatarImage, activeFrame, padlock, lockedText, disabledColor)

void PlayerAvatarSlot::Init(const std::string& character, bool unlocked, Action onSelected) {
  characterName = character;
  // A missing picture is only logged. The slot is set up all the same, with what GetSprite gives.
  if (!Picture::Exists("avatars/" + character)) {
    LogError("Charater " + character + " does not have a avater/phone sprite");
  }
  avatarImage->SetPicture(PlayerId::GetSprite(character));
  Button& button = Get<Button>();
  ButtonExtension::AddClickListener(button, std::move(onSelected), true);

  button.interactable = unlocked;
  padlock->SetActive(!unlocked);
  lockedText->SetActive(!unlocked);
  if (!unlocked) avatarImage->color = disabledColor;
  // Each slot starts unmarked, so the caller marks the chosen one after Init.
  ShowSelected(false);
}

void PlayerAvatarSlot::ShowSelected(bool selected) { activeFrame->SetActive(selected); }
