#pragma once

#include <string>
#include <vector>

#include "framework/GameEvent.h"

class BoardCard;
class RewardReceivedEvent;
class RewardUnreceivedEvent;

// An event of the game, and the operation of the counter that it calls.
struct MissionTriggerResponse {
  RECORD(MissionTriggerResponse)

  Ref<GameEvent> trigger;
  std::string response;
};

// An asset that counts what the player does: a mission, or a goal of a competition. Content says
// which events move it:
//
//   "actions": [{ "trigger": "events/LevelWon", "response": "IncrementScore" },
//               { "trigger": "events/GameOver", "response": "ResetScore" }]
class EventCounter : public Asset, public IGameEventListener {
  COMPONENT(EventCounter, Asset)

 public:
  void RegisterListeners();
  void UnregisterListeners();
  void OnEventRaised(GameEvent& sender) override;

  virtual int points() const = 0;
  virtual void SetPoints(int points) = 0;

  // For content to call
  virtual void IncrementScore() { SetPoints(points() + 1); }
  virtual void DecrementScore() { SetPoints(points() - 1); }
  void ResetScore() { SetPoints(0); }

  std::vector<MissionTriggerResponse> actions;

 protected:
  void Validate() const override;

  static bool HasColor(const BoardCard& card, bool isBlack);  // else red
  static bool IsWildCard(const RewardReceivedEvent& sender);
  static bool IsWildCard(const RewardUnreceivedEvent& sender);  // that had been received
};
