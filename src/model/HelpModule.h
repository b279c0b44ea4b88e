#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"

// The pictures of the help screen, in groups of slots. Both count from 1.
class HelpModule : public ModelModule {
 public:
  static constexpr int MAXIMUM_NUMBER_OF_GROUPS = 20;
  static constexpr int MAXIMUM_NUMBER_OF_SLOTS_PER_GROUP = 20;

  int GetGroupAmount() const { return settings->GetInt("help.group.amount"); }
  std::string GetSlotIconName(int groupId, int slotId) const {
    return settings->GetString(fmt::format("help.group.{}.slot.{}.icon", groupId, slotId));
  }
};
