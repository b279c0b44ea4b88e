/*
 * Sorts the seeds of bot runs into difficulty buckets and turns seeds and runs into the text of
 * two files. InitDiffToSeedDict has to come first, as AssingSeedToBuckets throws for a bucket
 * without a list. Sorting a seed doesn't add its runs to infos; the caller does that. An omitted
 * run in infos keeps its seed's number out of the bucket lines and itself out of the run list,
 * while WinRate still counts it in the total.
 */
#include "levels/LevelInfo.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <sstream>
#include <stdexcept>

#include "engine/Files.h"

namespace {

// " T T B" is " 2T 1B", and a reward stands as it is.
std::string InShort(const std::string& sequence) {
  std::vector<std::string> moves;
  std::istringstream words(sequence);
  for (std::string word; words >> word;) moves.push_back(word);

  std::string text = " ";
  // next moves ahead to the first word that differs, so next - first is the length of the run: for
  // T T B it is 2, then 1.
  for (size_t first = 0, next; first < moves.size(); first = next) {
    const std::string& move = moves[first];
    next = first;
    while (next < moves.size() && moves[next] == move) ++next;
    const bool isCounted = move == "B" || move == "T";
    text += isCounted ? fmt::format(" {}{}", next - first, move) : ' ' + move;
  }
  return text;
}

}  // namespace

void LevelInfo::InitDiffToSeedDict(const DifficultyConfig& difficulties) {
  diffToSeed.clear();
  for (const DifficultyBucket& bucket : difficulties.buckets) diffToSeed.push_back({bucket.id, {}});
}

std::vector<std::string> LevelInfo::AssingSeedToBuckets(
    const DifficultyConfig& difficulties, const std::vector<BotInfo>& runs) {
  std::vector<std::string> ids;
  if (runs.empty()) return ids;
  for (const DifficultyBucket& bucket : difficulties.buckets) {
    RequirementSeedResult result;
    if (!bucket.CheckIfSeedQualifies(runs, result)) continue;
    const auto place = std::ranges::find(diffToSeed, bucket.id, &Bucket::id);
    if (place == diffToSeed.end()) {
      throw std::logic_error("There is no list for the seeds of bucket " + bucket.id);
    }
    // The runs must all share one seed, as the first run's stands for them.
    place->seeds.push_back({runs[0].seed, result});
    ids.push_back(bucket.id);
  }
  return ids;
}

void LevelInfo::Append(const LevelInfo& more) {
  infos.insert(infos.end(), more.infos.begin(), more.infos.end());
  // Lists are paired by place, so both sides need the same buckets in the same order; at() throws
  // when the other side has fewer.
  for (size_t i = 0; i < diffToSeed.size(); ++i) {
    const auto& seeds = more.diffToSeed.at(i).seeds;
    diffToSeed[i].seeds.insert(diffToSeed[i].seeds.end(), seeds.begin(), seeds.end());
  }
}

float LevelInfo::WinRate() const {
  const auto won = std::ranges::count_if(
      infos, [](const BotInfo& info) { return !info.isOmitted && info.cardsLeftOnBoard == 0; });
  // With 10 runs, 2 of them omitted and 6 won, this is 0.6; without runs it is 0 instead of a
  // division by zero.
  return infos.empty() ? 0 : static_cast<float>(won) / static_cast<float>(infos.size());
}

std::string LevelInfo::LostSeeds() const {
  // The set sorts and drops repeats: runs lost with 7, 5 and 7 give " 5, 7,". Omitted runs with
  // cards left count here too.
  std::set<int> lost;
  for (const BotInfo& info : infos) {
    if (info.cardsLeftOnBoard > 0) lost.insert(info.seed);
  }
  std::string text;
  for (const int seed : lost) text += fmt::format(" {},", seed);
  return text;
}

// ---- The files

bool LevelInfo::CanAddToFile(int seed) const {
  return std::ranges::none_of(
      infos, [seed](const BotInfo& info) { return info.isOmitted && info.seed == seed; });
}

// First the special seeds, the latest one in front, each behind a mark that says how it came in.
std::string LevelInfo::SeedsToDifficulty() const {
  std::string text;
  for (const auto& [id, seeds] : diffToSeed) {
    std::string special, normal;
    for (const auto& [number, result] : seeds) {
      const std::string seed = CanAddToFile(number) ? fmt::format("{}_", number) : "";
      if (result == RequirementSeedResult::Normal) {
        normal += seed;
      } else {
        // A special seed goes in front of the earlier ones: 5 and then 9, both with a result
        // numbered 2, give "1_9_1_5_".
        special = fmt::format("{}_{}{}", static_cast<int>(result) - 1, seed, special);
      }
    }
    text += id + ' ' + special + normal + '\n';
  }
  return text;
}

std::string LevelInfo::SeedInfos() const {
  std::string text;
  // Starting from the first run's seed keeps a divider from standing above that run.
  int previous = infos.empty() ? 0 : infos[0].seed;
  for (const BotInfo& info : infos) {
    if (info.isOmitted) continue;
    if (info.seed != previous) text += std::string(67, '_') + "\n\n";
    previous = info.seed;

    std::string head = fmt::format(
        "seed: {}, cards taken from talon: {}, cards left in talon: {}, cards left on board: {}, "
        "scissors: {}, stacks: ",
        info.seed, info.taloonCardsTaken, info.talonCardsLeft, info.cardsLeftOnBoard,
        info.minScissors);
    for (const int stack : info.stacks) head += fmt::format("s{}", stack);
    // Pads the head to 130 characters so that the sequences line up; a longer head isn't cut.
    text += fmt::format("{:<130} Sequence:{}", head, InShort(info.sequence));
    for (int i = 0; i < weedMechanics; ++i) text += fmt::format(" {}W", info.weedCardsTaken);
    text += '\n';
  }
  return text;
}

bool LevelInfo::Save(const Folder& folder) const {
  const std::string seeds = fmt::format("{} talon {} seeds to difficulty.txt", name, talonCards);
  const std::string runs = fmt::format("BotInfo for Level {} Cards {} Branching Coeff {:.2f}.txt",
      name, talonCards, branchCoefficient);
  // When the seeds can't be written, the file of the runs isn't tried.
  return folder.WriteWhole(seeds, SeedsToDifficulty()) && folder.WriteWhole(runs, SeedInfos());
}
