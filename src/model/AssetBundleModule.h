/*
 * Reads the version numbers of downloadable content from the settings. Each getter supplies a key,
 * and Version does the lookup, with 0 as the default unless the getter names another.
 */
#pragma once

#include <fmt/core.h>

#include <cstdint>

#include "model/ModelModule.h"

// The versions of what the game downloads. They are part of its addresses.
class AssetBundleModule : public ModelModule {
 public:
  uint32_t GetOfferpackAssetBundleVersion() const {
    return Version("offerpack.asset.bundle.version");
  }
  // The one getter here whose default is 1 instead of 0.
  uint32_t GetBonusOfferAssetBundleVersion() const {
    return Version("bonus.offer.asset.bundle.version", 1);
  }
  uint32_t GetSurveyAssetBundleVersion() const { return Version("survey.asset.bundle.version"); }
  uint32_t GetSurveySlotsAssetBundleVersion() const {
    return Version("survey.slots.asset.bundle.version");
  }
  uint32_t GetLevelsBundleVersion() const { return Version("levels.cdn.version"); }
  uint32_t GetSpecialItemsVersion() const { return Version("special.items.version"); }
  uint32_t GetFontsVersion() const { return Version("fonts.bundle.version"); }
  // The name becomes part of the key: "map" reads "liveopsassets.map.bundle.version".
  uint32_t GetVisualMissionsBundleVersion(std::string_view which) const {  // "map", "puzzle", …
    return Version(fmt::format("liveopsassets.{}.bundle.version", which));
  }

 private:
  // The settings give a signed int; the cast to unsigned is made here for all getters.
  uint32_t Version(std::string_view key, int defaultVersion = 0) const {
    return static_cast<uint32_t>(settings->GetInt(key, defaultVersion));
  }
};
