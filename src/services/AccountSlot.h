#pragma once

#include <string>

#include "engine/Component.h"

class Image;
class Text;

// A card that shows who has played how far.
class AccountSlot : public Component {
  COMPONENT(AccountSlot, Component)

 public:
  struct AccountSlotParams {
    std::string authId;  // opens that account
    std::string id;
    std::string name;  // an avatar may follow behind an at sign
    int level = 0;
    int currency = 0;
    int keys = 0;  // stars
  };
  void Setup(const AccountSlotParams& account);

 private:
  Ref<Image> avatar;
  Ref<Text> playerName, level, keysCounter, coinsCounter;
};
