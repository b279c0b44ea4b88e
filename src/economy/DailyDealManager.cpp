/*
 * Asks the server for the daily present and prepares its window. The answer names one drawn card
 * among several; that one and two others become the three cards, and its rewards are held in
 * present until DailyDealCard::ClaimReward hands them over. While present is set, no new request
 * is made.
 */
#include "economy/DailyDealManager.h"

#include <algorithm>

#include "economy/DailyDealState.h"
#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "levels/DifficultyManager.h"
#include "model/FeaturesModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "services/OneSignalManager.h"

DESCRIBE(DailyDealManager)

// Nothing when one of its rewards is unknown.
static std::optional<DailyDealContent> ReadCard(const messages::DailyDealResponse& card) {
  CurrencyManager& known = *Manager::Get<CurrencyManager>();
  const Ref<Reward> first = known.GetDailyDealReward(card.type1());
  const Ref<Reward> second = known.GetDailyDealReward(card.type2());
  // One unknown reward rejects the whole card, so the window can use the rewards of its cards
  // without checking for null.
  if (!first || !second) return std::nullopt;
  return DailyDealContent{
      {{card.amount1(), first}, {card.amount2(), second}}, card.rarity() == messages::RARE};
}

void DailyDealManager::GetDailyDealData() {
  if (present) return;  // yesterday's waits still
  if (!ModelManager::GetModule<FeaturesModule>()->AreDailyDealsEnabled()) return;
  Get<NetworkManager>()->GetDailyDealRewards(Do(&DailyDealManager::HandleDailyDealContent));
}

void DailyDealManager::HandleDailyDealContent(const messages::DailyDealNewResponse& answer) {
  // A rewardidx of 1 is place 0. With 0 the place is -1, and the check below ends it there, as it
  // does for an index beyond the list.
  const int place = answer.rewardidx() - 1;  // it counts from 1; 0 means that today's is taken
  if (place < 0 || place >= answer.todisplay_size()) return;

  // Beside it lie the best of the others.
  std::vector<DailyDealContent> others;
  for (int i = 0; i < answer.todisplay_size(); ++i) {
    const auto card = i == place ? std::nullopt : ReadCard(answer.todisplay(i));
    if (card) others.push_back(*card);
  }
  // Rare cards come first because true is greater than false. Among equals the server's order
  // stays, which decides which two are shown.
  std::ranges::stable_sort(others, std::greater(), &DailyDealContent::isRare);

  const auto won = ReadCard(answer.todisplay(place));
  // This must come before KeepBack: if the window can't be filled, nothing may be held back for
  // it.
  if (!won || others.size() < 2) return LogWarning("The daily present has too few known cards");
  cards = {*won, others[0], others[1]};
  present = Get<CurrencyManager>()->KeepBack(won->rewards);
  // Only the two others change places. The drawn card has to stay first, since the window gives
  // cards[0] to whichever card is tapped.
  if (App::State<Random>().Below(2)) std::swap(cards[1], cards[2]);

  Get<OneSignalManager>()->ScheduleNotification("daily present", 0, "timezone", "8:00AM");
  Get<DifficultyManager>()->AddEvent(DifficultyChangeEvent::firstsession, true);
  const auto byItself = std::make_shared<StartParameter>(UIStateCanvas::OverlayCanvas, true);
  TheScreens().EnqueueState(
      "MainHubState", Do([byItself] { TheScreens().PushState<DailyDealState>(byItself); }), 5);
}
