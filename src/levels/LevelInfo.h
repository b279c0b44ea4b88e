#pragma once

#include <string>
#include <vector>

#include "levels/BotInfo.h"
#include "levels/DifficultyBucket.h"

class Folder;

// What the bot's runs have shown about a level with one length of its talon, and the two files that
// tell it (docs/levels.md).
class LevelInfo {
 public:
  void InitDiffToSeedDict(const DifficultyConfig& difficulties);  // empty lists

  // Puts a seed into the buckets that its runs, all of them, qualify for, and returns their ids. It
  // may be several; without runs it is none.
  std::vector<std::string> AssingSeedToBuckets(
      const DifficultyConfig& difficulties, const std::vector<BotInfo>& runs);

  void Append(const LevelInfo& more);     // about the same level and talon, with other seeds
  bool Save(const Folder& folder) const;  // false, and logged, when they can't be written

  std::string SeedsToDifficulty() const;  // a line a bucket: its id, and its seeds joined by "_"
  std::string SeedInfos() const;          // a line a run
  std::string LostSeeds() const;          // those with which a run was lost: " 5, 7,"
  float WinRate() const;                  // the share of all runs that are told and won

  std::string name;
  int talonCards = 0;
  int weedMechanics = 0;  // that the level's name tells of
  float branchCoefficient =
      -1;                      // how many cards there were to choose from, for each of the level's
  std::vector<BotInfo> infos;  // all runs, in their order

 private:
  struct Bucket {
    struct Seed {
      int number;
      RequirementSeedResult result;
    };
    std::string id;
    std::vector<Seed> seeds;
  };

  bool CanAddToFile(int seed) const;  // no run of it was stuck

  std::vector<Bucket> diffToSeed;
};
