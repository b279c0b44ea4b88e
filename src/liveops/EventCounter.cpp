/*
 * Lets events of the game move a counter, as its list of actions says. Once registered with the
 * triggers, it is told of a raised event, finds the operations listed for it by name in its own
 * type, and calls them. Validate checks names and event types beforehand, and OnEventRaised relies
 * on that: it calls what it finds without looking.
 */
#include "liveops/EventCounter.h"

#include <stdexcept>

#include "game/BoardCard.h"
#include "game/LevelEvents.h"
#include "mechanics/Reward.h"

DESCRIBE_RECORD(MissionTriggerResponse, trigger, response)
DESCRIBE(EventCounter, actions, IncrementScore, DecrementScore, ResetScore)

void EventCounter::RegisterListeners() {
  for (const MissionTriggerResponse& action : actions) action.trigger->RegisterListener(this);
}

void EventCounter::UnregisterListeners() {
  // This goes through the list again, so `actions` must be the same as at registration, or a
  // trigger keeps its listener.
  for (const MissionTriggerResponse& action : actions) action.trigger->UnregisterListener(this);
}

void EventCounter::OnEventRaised(GameEvent& sender) {
  for (const auto& [trigger, response] : actions) {
    // The search goes on after a match: an event that is listed twice calls both responses, in the
    // order of the list.
    if (trigger != sender) continue;
    GetType().Find(response)->call(static_cast<Object*>(this), {.event = &sender, .constant = {}});
  }
}

void EventCounter::Validate() const {
  for (const auto& [trigger, response] : actions) {
    if (!trigger) throw std::runtime_error("an action has no trigger");
    const Entry* operation = GetType().Find(response);
    if (!operation || !operation->call) {
      throw std::runtime_error("it has no operation '" + response + "'");
    }
    // An operation that takes an event needs a trigger of that type. One that takes none goes with
    // any trigger.
    if (operation->event && !trigger->GetType().Is(*operation->event)) {
      throw std::runtime_error(response + " can't be called by " + trigger->name);
    }
  }
}

bool EventCounter::HasColor(const BoardCard& card, bool isBlack) {
  const CardColor suit = card.cardValues.color;
  if (isBlack) return suit == CardColor::Clubs || suit == CardColor::Spades;
  // A suit outside these four is neither black nor red, so the answer is false both ways.
  return suit == CardColor::Hearts || suit == CardColor::Diamonds;
}

static bool IsWildCardId(const std::string& rewardId) {
  return rewardId == "WILD_CARD" || rewardId == "wild.card";
}

bool EventCounter::IsWildCard(const RewardReceivedEvent& sender) {
  return sender.received && IsWildCardId(sender.received->id);
}

bool EventCounter::IsWildCard(const RewardUnreceivedEvent& sender) {
  // The reward must be unset here, and its id, which the event carries separately, decides alone.
  return !sender.unreceived && IsWildCardId(sender.unreceivedId);
}
