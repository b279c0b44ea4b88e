/*
 * Reads one text, the support address, from the shared table.
 */
#pragma once

#include "model/ModelModule.h"

class SupportEmailModule : public ModelModule {
 public:
  std::string GetSupportEmail() const { return settings->GetString("support.mailto"); }
};
