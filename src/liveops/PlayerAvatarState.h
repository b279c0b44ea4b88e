/*
 * Declares the screen for the player's name and picture, and the connector with the parts of its
 * layout that the state fills and reads.
 */
#pragma once

#include <string>
#include <vector>

#include "screens/UIConnectedState.h"

class Image;
class InputField;
class PlayerAvatarSlot;

class PlayerAvatarStateConnector : public UIConnector {
  COMPONENT(PlayerAvatarStateConnector, UIConnector)

 public:
  Ref<InputField> playerNameInput;
  Ref<Image> chosenAvatar;
  // Each character gets its own instance of the slot template below this object.
  Ref<SceneObject> avatarSlotParent;
  Ref<Template> slotTemplate;
  std::vector<std::string> defaulfCharacters;  // that the player can choose from
};

// Under which name and picture other players see this one.
class PlayerAvatarState : public SolitaireState<PlayerAvatarStateConnector>,
                          public IClosableUIState {
  COMPONENT(PlayerAvatarState, SolitaireState<PlayerAvatarStateConnector>)

 public:
  void CloseStateOnSystemButton() override { Close(); }

 private:
  void Fill(PlayerAvatarStateConnector& ui) override;
  void Select(PlayerAvatarSlot& slot);
  void Accept();
  // Doesn't check the name itself: Accept does so before the call.
  void TakeName(const std::string& name);

  // Null while no slot is marked, as when the player's character isn't among the defaults.
  // TakeName then keeps the character he has.
  Ref<PlayerAvatarSlot> selectedSlot;
};
