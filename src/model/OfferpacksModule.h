/*
 * Reads one switch that is on for every number but 0.
 */
#pragma once

#include "model/ModelModule.h"

class OfferpacksModule : public ModelModule {
 public:
  bool GetOfferpackOn() const { return IsNotZero("offerpack.show"); }
};
