#pragma once

#include <string>
#include <vector>

#include "mechanics/Reward.h"

enum class ShopType { offer, full };  // a few packs, or all

// A pack, as the shop and the window after the purchase show it.
struct ShopPackage {
  int id = 0;        // its slot in the catalogue
  int scAmount = 0;  // coins
  std::vector<RewardWrapper> otherRewards;
  std::string packName;           // for the server
  std::string iapId;              // the product in the store
  Ref<Template> packageTemplate;  // its picture
  int priority = 0;
  bool onlyCurrency = false;
};

Ref<Template> FindPackHeader(const std::string& icon);  // null, and logged, when there is none

// Those that can be shown: the most important first, coins alone after all others.
std::vector<ShopPackage> GetAllPackages(ShopType shop);
