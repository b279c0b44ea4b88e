/*
 * Lets the player set his name and choose one of the default characters. Fill makes a slot for
 * each character. Select moves the mark and the shown picture, on a click or from Fill for the
 * present character. The choice is stored only when Accept finds the name valid and calls
 * TakeName, which also sends word of it.
 */
#include "liveops/PlayerAvatarState.h"

#include "engine/App.h"
#include "engine/Image.h"
#include "engine/InputField.h"
#include "engine/Preferences.h"
#include "framework/PlayerId.h"
#include "liveops/LeaguesManager.h"
#include "liveops/NameRules.h"
#include "liveops/PlayerAvatarSlot.h"
#include "net/NetworkManager.h"

DESCRIBE(PlayerAvatarStateConnector, playerNameInput, chosenAvatar, avatarSlotParent, slotTemplate,
    defaulfCharacters)
DESCRIBE(PlayerAvatarState, Accept)

void PlayerAvatarState::Fill(PlayerAvatarStateConnector& ui) {
  selectedSlot = nullptr;
  ui.playerNameInput->SetText(PlayerId::GetDisplayName());
  ui.chosenAvatar->SetPicture(PlayerId::GetPlayerSprite());

  for (const std::string& character : ui.defaulfCharacters) {
    auto& slot = ui.slotTemplate->Instantiate(&*ui.avatarSlotParent).Get<PlayerAvatarSlot>();
    // The captured reference is to the component, not to the loop's variable, so it still holds
    // after the loop has gone on.
    slot.Init(character, true, slot.Do([this, &slot] { Select(slot); }));
    if (character == PlayerId::GetPlayerCharacter()) Select(slot);
  }
  TheLeagues().SetNameWasSet();  // he has seen where; nobody asks again
}

void PlayerAvatarState::Select(PlayerAvatarSlot& slot) {
  // The old mark goes first, so a second click on the same slot leaves it marked.
  if (selectedSlot) selectedSlot->ShowSelected(false);
  selectedSlot = slot;
  slot.ShowSelected(true);
  connector()->chosenAvatar->SetPicture(slot.avatarImage->picture);
}

void PlayerAvatarState::Accept() {
  InputField& field = *connector()->playerNameInput;
  if (CheckIfNameIsValid(field.GetText())) {
    TakeName(field.GetText());
    Close();
  } else {
    // A refused name empties the field, and the screen stays open for another try.
    field.SetText("");
  }
  TheLeagues().RefreshLeaderboard();
}

void PlayerAvatarState::TakeName(const std::string& name) {
  const std::string character =
      selectedSlot ? selectedSlot->characterName : PlayerId::GetPlayerCharacter();
  Preferences& stored = App::Current().preferences();
  // Name and character share one string: Ann with the character Fox becomes "Ann@Fox".
  // CheckIfNameIsValid refuses an at sign in the name, so the first one is the border.
  stored.SetString("player name", name + "@" + character);
  stored.SetInt("player.changed.name", 1);
  Manager::Get<NetworkManager>()->SendPlayerNameNotification();
}
