#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "framework/Manager.h"
#include "levels/deal/Card.h"
#include "levels/deal/LevelScenario.h"
#include "mechanics/Reward.h"

class BoardCard;
class GameEvent;
class RewardReceivedEvent;
class RewardUnreceivedEvent;
class ScenarioStreakRules;
class StreakRules;
class StreakUI;

// A step of the level: a board card that counts for the streak, or a talon card. The numbers are
// those after it.
struct StreakVizualizationData {
  int currentStreak = 0;  // 0 also when this card has completed a streak
  int maxStreak = 0;
  int streakLevel = 0;
  int pinIndex = 0;  // its place in the streak
  Card lastCard;
  Ref<BoardCard> lastBoardCard;
  bool isTalon = false;
  RewardWrapper reward;  // of a completed streak; without one once it is handed over
  std::string rewardId;  // stays
  int paidCoins = 0;     // when that was coins
  bool wasUndone = false;

  bool CompletedStreak() const { return !isTalon && currentStreak == 0; }
};

// What the streaks of one level pay first, by their rewards' ids.
struct CustomRewardsForLevelSetup {
  RECORD(CustomRewardsForLevelSetup)

  std::string levelName;
  std::vector<std::string> rewards;
};

// Counts the board cards that are taken in a row. A full streak pays a reward, and the next one is
// longer, unless all its cards were red, or all black: then it starts again from the shortest. A
// talon card ends the running streak.
//
// The reward is chosen with the card that completes the streak, and handed over when the bar has
// shown it. At most one waits for that: another full streak hands it over at once.
class StreakManager : public Manager {
  COMPONENT(StreakManager, Manager)

 public:
  void Init() override {}
  void OnMinigameStart();
  void GenerateRewards();  // the board is laid out

  // ---- Steps of the level
  void OnBoardCard();
  void OnTalonCard();
  void OnUndoCard(int streakValueBeforeMove);

  // ---- Rewards
  void GetReward();  // hands over the one that waits, if any
  bool IsRewardWaiting() const { return bool(waitingStep); }
  bool IsPaying() const { return isRewardRunning || IsRewardWaiting(); }
  std::vector<Ref<BoardCard>> WaitingCards() const;  // that it brings to the talon
  Ref<Reward> GetRewardFromId(const std::string& id) const;
  const std::vector<std::string>* FindCustomRewards(const std::string& levelName) const;
  std::vector<OutcomeRewardWrapper> GetDefalutRewardWrappers() const;
  void SetScenarioRewards(const std::vector<OutcomeRewardWrapper>& planned);

  // Faces of reward cards that were taken back: the next ones get them first.
  void AddInitializedCard(const Card& card);
  Card GetInitializedCard();  // without a face when there is none

  // ---- For the bar
  using Step = std::shared_ptr<StreakVizualizationData>;
  Step GetCurrentStreakData() const { return streakData.empty() ? nullptr : streakData.back(); }
  bool IsStreakAlmostCompleted() const;            // one card is missing
  std::vector<CardColor> GetStreakColors() const;  // of the running streak's cards
  CardColor GetColorForNone() const;               // that a card without a suit has in the streak

  int currentStreakValue = 0;
  int currentMaxStreak = 0;  // the length of the running streak
  int currentStreakLevel = 0;
  bool wasStreakLevelReset = false;  // the last step has ended a streak
  bool isRewardRunning = false;      // a reward was handed over and is not yet in place
  int streakCoinsRewardSum = 0;      // coins paid by this level's streaks, without undone ones
  int streakSoundCount = 0;          // board cards since the last talon card
  bool countStreak = true;           // off while the bot only looks
  bool areStreaksEnebled = true;     // in this level
  std::vector<Ref<Reward>> rewards;  // all that streaks can pay; their order decides draws

 private:
  void Validate() const override;
  StreakUI* Bar() const;  // null while nobody sees it
  void ShowNextReward() const;
  Step AddStep(int pinIndex, bool isTalon);
  void ChooseReward(const Step& step);
  StreakReward* PreparedReward() const;  // the one that waits; null when it prepares nothing
  bool WasSameColor(int streakLength) const;

  std::vector<CustomRewardsForLevelSetup> customRewards;
  Ref<StreakRules> modelStreakRules;
  Ref<ScenarioStreakRules> scenarioStreakRules;
  Ref<GameEvent> streakEvent, streakUndoneEvent;
  Ref<RewardReceivedEvent> rewardReceivedEvent;
  Ref<RewardUnreceivedEvent> rewardUnreceivedEvent;

  Ref<StreakRules> selectedStreakRules;
  std::vector<Step> streakData;  // of this level, the oldest first
  Step waitingStep;              // its reward waits for the bar
  std::deque<Card> selectedCards;
};
