#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "framework/Manager.h"

// Where the player is. The server is told these names.
enum class GameMode { Shop, Minigame, MainHub, Dialogue };
NAMES(GameMode, Shop, Minigame, MainHub, Dialogue)

// One entry of the server's statistics.
class Stat {
 public:
  virtual ~Stat() = default;
  virtual void Send() = 0;
};

// Measures all the time, and has something to report now and then.
class StatReporter {
 public:
  virtual ~StatReporter() = default;
  virtual std::unique_ptr<Stat> GetStat() = 0;  // what it has found, to begin anew
  virtual bool UpdateAndCheck() = 0;            // each frame; says whether a report is due
};

// What is counted over time. A report that is due waits for the line to the server.
class StatsManager : public Manager {
  COMPONENT(StatsManager, Manager)

 public:
  void Init() override;
  void SetCurrentMode(GameMode mode) { currentMode = mode; }

  void AddReporter(std::unique_ptr<StatReporter> reporter);
  template <class T>
  T* GetReporter() const {  // null when there is none
    for (const auto& reporter : reporters) {
      if (auto* found = dynamic_cast<T*>(reporter.get())) return found;
    }
    return nullptr;
  }

  // Keeps entries until somebody sends them all.
  void EnqueueStat(std::unique_ptr<Stat> stat) { statsQueue.push_back(std::move(stat)); }
  void SendAll();  // the oldest first; nothing while the bot plays

  GameMode currentMode = GameMode::MainHub;

 private:
  void Update() override;

  std::deque<std::unique_ptr<Stat>> statsQueue;
  std::vector<std::unique_ptr<StatReporter>> reporters;
};
