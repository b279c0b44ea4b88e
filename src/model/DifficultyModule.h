#pragma once

#include <fmt/core.h>

#include "model/ModelModule.h"

// How a level's difficulty, and with it the seed of its deal, is chosen. The keys' spelling is what
// the server knows. docs/model.md explains the three ways to choose.
class DifficultyModule : public ModelModule {
 public:
  // ---- Seeds: numbers joined by "_"
  std::string GetSeeds(int difficultyLevel, std::string_view levelName) const {
    return settings->GetString(
        fmt::format("seeds.difficulty.{}.level.{}", difficultyLevel, levelName), "0");
  }

  // ---- The way to choose: "weighted", "custom" or "eventBased"
  std::string GetDifficultySelectionTypeBasedOnProgress(int progress) const;
  std::string GetDifficultySelectionType() const {
    return settings->GetString("difficulty.selection.type");
  }
  // An entry like "40@eventBased": up to this progress, that way.
  std::string GetDifficultySelectionType(int entry) const {
    return settings->GetString(fmt::format("difficulty.based.on.progress.{}", entry));
  }

  // ---- weighted: how often difficulties 1 to 5 are drawn
  int GetDifficultyLevelWeigth(int level) const {
    return settings->GetInt(fmt::format("difficulty.weight.level.{}", level));
  }

  // ---- custom: what a level allows, as numbers joined by "_". Levels count from 1.
  std::string GetDifficultyCustomLevels(int level) const {
    return settings->GetString(fmt::format("difficulties.level.{}", level));
  }

  // ---- eventBased: wins, losses and purchases change the difficulty
  int GetStartingDifficulty() const { return settings->GetInt("starting.diffculty"); }
  int GetWinsInRowToChangeDifficulty() const {
    return settings->GetInt("wins.in.row.to.change.difficulty");
  }
  int GetLossessInRowToChangeDifficulty() const {
    return settings->GetInt("lossess.in.row.to.change.difficulty");
  }
  int GetDifficultyChangeChance(int level) const {  // percent, that a change is NOT applied
    return settings->GetInt(fmt::format("difficulty.change.chance.level.{}", level));
  }
  int GetDifficultyChangeAmount(std::string_view eventId) const {
    return settings->GetInt(fmt::format("{}.difficulty.change.amount", eventId));
  }
  int GetDifficultyChangePriority(std::string_view eventId) const {
    return settings->GetInt(fmt::format("{}.difficulty.change.priority", eventId));
  }
  std::string GetCountingMethod() const {  // "priority", "sum" or "highest"
    return settings->GetString("difficulty.change.events.counting");
  }
  int GetMinMaxOverride() const { return settings->GetInt("min.max.event.override"); }
  int GetLowerDifficultyCap() const { return settings->GetInt("lower.diffculty.change.cap"); }
  int GetHigherDifficultyCap() const { return settings->GetInt("higher.diffculty.change.cap"); }
  int GetOnlyDistinctEvents() const { return settings->GetInt("only.distinct.events"); }

  // ---- The flow: what each level in turn adds, as numbers joined by "_"
  std::string GetDifficultyScheme() const {
    return settings->GetString("difficulty.deviation.scheme");
  }
  int GetUseFlowWithEvents() const { return settings->GetInt("use.difficulty.flow.with.events"); }

  // ---- How far the bot may steer the talon
  int GetMaxPositiveManipulations() const {
    return settings->GetInt("max.positive.talon.manipulations");
  }
  int GetMaxNegativeManipulations() const {
    return settings->GetInt("max.negative.talon.manipulations");
  }
  int GetCardsLeftToStartManipulation() const {
    return settings->GetInt("cards.left.to.start.talon.manipulation");
  }
};
