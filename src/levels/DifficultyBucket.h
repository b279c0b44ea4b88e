#pragma once

#include <memory>
#include <string>
#include <vector>

#include "levels/DifficultyRequirement.h"

// How a seed has come into a bucket; the file of the buckets marks all but the first.
enum class RequirementSeedResult { Normal, Additinal, Override, OverrideAndAdditional };

// At least `rate` percent of a seed's games must pass `req`.
struct DifficultyCoreRequiremntWrapper {
  RECORD(DifficultyCoreRequiremntWrapper)
  bool Check(const std::vector<BotInfo>& infos) const { return Percent(infos) >= rate; }
  float Percent(const std::vector<BotInfo>& infos) const;  // no number when there are no games

  std::unique_ptr<DifficultyRequirement> req;
  int rate = 100;
};

// Their order counts: one that overrides forgives the necessary ones behind it, not those before.
struct DifficultyAdditionalRequiremntWrapper : DifficultyCoreRequiremntWrapper {
  RECORD(DifficultyAdditionalRequiremntWrapper)

  bool overridesAll = false;
  bool nessesary = false;
};

// The seeds that play alike.
struct DifficultyBucket {
  RECORD(DifficultyBucket)

  bool CheckIfSeedQualifies(
      const std::vector<BotInfo>& infos, RequirementSeedResult& seedResult) const;

  // By how many percent the games miss the core requirements, all taken together.
  float MissedBy(const std::vector<BotInfo>& infos) const;

  std::string id;
  std::vector<DifficultyCoreRequiremntWrapper> coreReqWrappers;
  std::vector<DifficultyAdditionalRequiremntWrapper> additionalReqWrappers;
};

class DifficultyConfig : public Asset {
  COMPONENT(DifficultyConfig, Asset)

 public:
  std::vector<DifficultyBucket> buckets;

 private:
  void Validate() const override;
};
