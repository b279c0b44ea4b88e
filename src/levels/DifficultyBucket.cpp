/*
 * Judges by the bot's games whether a seed belongs in a bucket. Each requirement becomes a
 * percentage of passed games; the core ones must all reach their rate before the additional ones
 * can refuse the seed or mark how it came in. Validate makes sure that each wrapper has a
 * requirement, because Percent uses it unchecked.
 */
#include "levels/DifficultyBucket.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "levels/BotInfo.h"

DESCRIBE_RECORD(DifficultyCoreRequiremntWrapper, req, rate)
DESCRIBE_RECORD(DifficultyAdditionalRequiremntWrapper, req, rate, overridesAll, nessesary)
DESCRIBE_RECORD(DifficultyBucket, id, coreReqWrappers, additionalReqWrappers)
DESCRIBE(DifficultyConfig, buckets)

float DifficultyCoreRequiremntWrapper::Percent(const std::vector<BotInfo>& infos) const {
  // When 7 of 20 games pass, the result is 35.
  const auto passed =
      std::ranges::count_if(infos, [this](const BotInfo& info) { return req->Check(info); });
  return static_cast<float>(passed) / static_cast<float>(infos.size()) * 100;
}

bool DifficultyBucket::CheckIfSeedQualifies(
    const std::vector<BotInfo>& infos, RequirementSeedResult& seedResult) const {
  seedResult = RequirementSeedResult::Normal;
  const auto holds = [&infos](const auto& wrapper) { return wrapper.Check(infos); };
  if (!std::ranges::all_of(coreReqWrappers, holds)) return false;

  bool isAdditional = false, isOverridden = false, qualifies = true;
  for (const DifficultyAdditionalRequiremntWrapper& more : additionalReqWrappers) {
    if (!more.Check(infos)) {
      if (more.nessesary && !isOverridden) qualifies = false;
    } else if (more.overridesAll) {
      isOverridden = true;
    } else if (!more.nessesary) {
      isAdditional = true;
    }
  }
  // Relies on the enum's order: Additinal is 1, Override 2 and both together 3. The mark is set
  // even for a seed that a necessary requirement refuses.
  seedResult = static_cast<RequirementSeedResult>(isAdditional + 2 * isOverridden);
  return qualifies;
}

float DifficultyBucket::MissedBy(const std::vector<BotInfo>& infos) const {
  float missing = 0;
  for (const DifficultyCoreRequiremntWrapper& core : coreReqWrappers) {
    // A surplus makes up for nothing: rates of 50 and 80 met with 70 and 65 miss by 0 + 15.
    missing += std::max(0.0f, static_cast<float>(core.rate) - core.Percent(infos));
  }
  return missing;
}

void DifficultyConfig::Validate() const {
  std::set<std::string> ids;
  for (const DifficultyBucket& bucket : buckets) {
    if (!ids.insert(bucket.id).second) {
      throw std::runtime_error("Two buckets have the id \"" + bucket.id + '"');
    }
    for (const auto& core : bucket.coreReqWrappers) {
      if (!core.req) throw std::runtime_error("There is core req missing in core req list");
    }
    for (const auto& more : bucket.additionalReqWrappers) {
      if (!more.req) {
        throw std::runtime_error("There is additional req missing in additional req list");
      }
    }
  }
}
