#pragma once

#include "screens/State.h"

// It stands here because screens below the invitation open it: see CurrencyManager::OfferFriends.
struct InviteFacebookFriendsStateParameter : StartParameter {
  using StartParameter::StartParameter;

  Action onCloseAction;  // when the player has closed it
};
