/*
 * Keeps a list of the level's steps, one for each board or talon card that counts, and works out
 * streaks, rewards and undo from it. A step stores the streak numbers as they stand after it, so
 * an undo drops the last step and copies the numbers of the one before. OnMinigameStart must come
 * first, as it picks the rules that GenerateRewards and the steps use. A full streak goes through
 * ChooseReward, which parks its step in waitingStep, and then GetReward, which clears that and
 * pays. Without a bar, both happen within OnBoardCard.
 */
#include "mechanics/StreakManager.h"

#include <algorithm>
#include <set>
#include <stdexcept>

#include "engine/Distinct.h"
#include "framework/DeveloperModeBehaviour.h"
#include "game/BoardCard.h"
#include "game/LevelEvents.h"
#include "game/MinigameManager.h"
#include "game/MinigameMove.h"
#include "game/MinigameState.h"
#include "levels/AdhocMinigameController.h"
#include "levels/GradingManager.h"
#include "levels/MinigameBotController.h"
#include "mechanics/StreakRules.h"
#include "mechanics/StreakUI.h"
#include "model/ModelManager.h"
#include "model/StreakModule.h"
#include "player/CurrencyManager.h"
#include "player/SolitaireEventsSender.h"
#include "player/TutorialProgress.h"

DESCRIBE_RECORD(CustomRewardsForLevelSetup, levelName, rewards)
DESCRIBE(StreakManager, customRewards, rewards, modelStreakRules, scenarioStreakRules, streakEvent,
    streakUndoneEvent, rewardReceivedEvent, rewardUnreceivedEvent)

void StreakManager::Validate() const {
  const std::pair<bool, const char*> needed[] = {
      {bool(modelStreakRules), "Model streak rules is not assigned"},
      {bool(scenarioStreakRules), "Scenario streak rules is not assigned"},
      {bool(streakEvent), "Streak event is not assigned"},
      {bool(streakUndoneEvent), "Steak undone event is not assigned"},
      {bool(rewardReceivedEvent), "Reward received is not assigned"},
      {bool(rewardUnreceivedEvent), "Reward unreceived is not assigned"},
  };
  for (const auto& [isAssigned, message] : needed) {
    if (!isAssigned) throw std::runtime_error(message);
  }
  // GetRewardFromId and FindCustomRewards stop at the first match, so a second reward with the
  // same id, or a second entry for a level, would never be found.
  NeedDistinct(rewards, &Reward::id);
  std::set<std::string> levels;
  for (const CustomRewardsForLevelSetup& level : customRewards) {
    if (levels.insert(level.levelName).second) continue;
    throw std::runtime_error("Level " + level.levelName + " has its own rewards twice");
  }
}

// ---- The level begins

static bool IsFirstLesson() {
  return App::State<TutorialProgress>().isTeaching && !TheLevel().AreBasicTutorialsFinished() &&
         TheLevel().levelNumber <= 1 && !DeveloperModeBehaviour::get()->isDeveloper;
}

void StreakManager::OnMinigameStart() {
  for (const Step& step : streakData) step->wasUndone = true;  // it may still fly to its pin
  streakData.clear();
  selectedCards.clear();
  waitingStep = nullptr;
  currentStreakValue = currentStreakLevel = streakCoinsRewardSum = streakSoundCount = 0;
  wasStreakLevelReset = isRewardRunning = false;
  countStreak = true;

  // A level with rewards of its own goes by modelStreakRules even under the dynamic system, since
  // the scenario rules don't look at such a list. An entry with an empty list counts too, as only
  // its presence is tested.
  const bool isPlanned = TheLevel().adhocMinigameController().useDynamicSystem &&
                         !FindCustomRewards(TheLevel().levelName);
  selectedStreakRules = isPlanned ? Ref<StreakRules>(scenarioStreakRules) : modelStreakRules;
  currentMaxStreak = selectedStreakRules->GetNextStreakAmount(0);

  areStreaksEnebled = !IsFirstLesson();
  StreakUI* bar = Bar();
  if (!bar) return;
  bar->TryToCreateNewPins(currentMaxStreak);
  if (!areStreaksEnebled) TheLevel().minigameState->DisableStreakPanel();
}

void StreakManager::GenerateRewards() {
  selectedStreakRules->GenerateRewards();
  ShowNextReward();
}

// Null as well while the bot plays, even with a screen up. Callers then skip the drawing, and
// OnBoardCard pays at once.
StreakUI* StreakManager::Bar() const {
  const Ref<MinigameState> screen = TheLevel().minigameState;
  return screen && !TheLevel().botEnabled() ? screen->streakUI() : nullptr;
}

void StreakManager::ShowNextReward() const {
  StreakUI* bar = Bar();
  if (!bar) return;
  const Ref<Reward> next = selectedStreakRules->PeekReward().reward;
  if (next) bar->SetRewardImage(next->streakRewardSprite);
}

// ---- Steps

void StreakManager::OnBoardCard() {
  if (!countStreak || !areStreaksEnebled) return;
  // The pin gets the count before this card. In a streak of 3 the cards take pins 0, 1 and 2; the
  // third brings the count to 3, which puts it back to 0 and, with mixed colours, raises level 0
  // to 1.
  const int pinIndex = currentStreakValue++;
  wasStreakLevelReset = currentStreakValue == currentMaxStreak;
  if (wasStreakLevelReset) {
    // WasSameColor needs the length of the streak just completed, so currentMaxStreak may change
    // only after this.
    currentStreakLevel = WasSameColor(currentMaxStreak) ? 0 : currentStreakLevel + 1;
    currentStreakValue = 0;
    currentMaxStreak = selectedStreakRules->GetNextStreakAmount(currentStreakLevel);
  }

  // Added once the numbers have moved on, because undo restores them from here, and before
  // ChooseReward, which stores the reward in the step.
  const Step step = AddStep(pinIndex, false);
  ++streakSoundCount;
  if (wasStreakLevelReset) ChooseReward(step);
  if (StreakUI* bar = Bar()) {
    bar->ShowStreakEffect(step);
    bar->PlayProperStreakSound();
  } else {
    // No bar will show this step, so a reward chosen just now is paid here. After other cards
    // nothing waits and the call returns at once.
    GetReward();
  }
  if (wasStreakLevelReset) streakEvent->Raise();
}

// Only the count falls to 0, while level and length stay: a talon card after two cards of a streak
// of 4 means that the next try needs 4 again. A reward that still waits is left alone.
void StreakManager::OnTalonCard() {
  if (!countStreak || !areStreaksEnebled) return;
  wasStreakLevelReset = currentStreakValue != 0;
  currentStreakValue = streakSoundCount = 0;
  AddStep(0, true);
  if (StreakUI* bar = Bar()) bar->LoseAllPins();
}

StreakManager::Step StreakManager::AddStep(int pinIndex, bool isTalon) {
  const auto step = std::make_shared<StreakVizualizationData>();
  step->currentStreak = currentStreakValue;
  step->maxStreak = currentMaxStreak;
  step->streakLevel = currentStreakLevel;
  step->pinIndex = pinIndex;
  step->lastCard = TheLevel().lastCard;
  step->lastBoardCard = TheLevel().lastBoardCard;
  step->isTalon = isTalon;
  streakData.push_back(step);
  return step;
}

// The card that completes the streak has no step yet.
bool StreakManager::WasSameColor(int streakLength) const {
  // For a streak of 3 this compares the last two steps with the card just taken. Those are board
  // cards of the same streak, since a talon card would have put the count back to 0.
  return std::all_of(streakData.end() - (streakLength - 1), streakData.end(),
      [](const Step& step) { return step->lastCard.IsSameColor(TheLevel().lastCard.color); });
}

void StreakManager::OnUndoCard(int) {
  wasStreakLevelReset = isRewardRunning = false;
  // Also the way out when streaks are off in this level and no steps were recorded.
  if (streakData.size() < 2) return;  // the first talon card stays

  const Step undone = streakData.back();
  streakData.pop_back();
  undone->wasUndone = true;
  // Still 0 if the reward was waiting, so only coins that were really handed over leave the sum.
  streakCoinsRewardSum -= undone->paidCoins;
  currentStreakValue = streakData.back()->currentStreak;
  currentMaxStreak = streakData.back()->maxStreak;
  currentStreakLevel = streakData.back()->streakLevel;

  if (undone->CompletedStreak()) {
    if (waitingStep == undone) {
      // PreparedReward goes by waitingStep, so the cards have to be dropped before that is
      // cleared.
      if (StreakReward* reward = PreparedReward()) reward->DropPreparedCards();
      waitingStep = nullptr;
    }
    // Has to come before ShowNextReward, which peeks at the position that the rules step back to
    // here.
    selectedStreakRules->OnRewardReverted();
    streakUndoneEvent->Raise();
    // Null if the reward was already handed over, because GetReward empties it in the step. The id
    // remains and tells which one it was.
    rewardUnreceivedEvent->unreceived = undone->reward.reward;
    rewardUnreceivedEvent->unreceivedId = undone->rewardId;
    rewardUnreceivedEvent->Raise();
    ShowNextReward();
  }
  if (StreakUI* bar = Bar()) bar->OnUndo();
}

// ---- Rewards

void StreakManager::ChooseReward(const Step& step) {
  GetReward();  // an earlier one that still waits, before this one prepares what it needs

  step->reward = selectedStreakRules->GetReward();
  Manager::Get<GradingManager>()->AddStreakBonus(currentMaxStreak);
  if (step->lastBoardCard) step->lastBoardCard->OnLastStreakCardCollected();
  const auto& [amount, reward] = step->reward;
  if (!reward) return;

  step->rewardId = reward->id;
  // Must be set before PreparedReward is asked, as that looks only at the waiting step. A streak
  // without a reward has returned above and leaves nothing waiting.
  waitingStep = step;
  if (StreakReward* prepared = PreparedReward()) {
    prepared->AddMove(amount, true);
  } else if (const int coins = reward->CoinsPaid(amount)) {
    TheLevel().AddAdditionalMove(std::make_unique<CurrencyAddedMove>(step->lastBoardCard, coins));
  }
}

void StreakManager::GetReward() {
  // Cleared before anything is paid, so that a further call, even one made while the reward is
  // claimed or the event is raised, finds nothing and can't pay twice.
  const Step step = std::exchange(waitingStep, nullptr);
  if (!step) return;
  const auto [amount, reward] = std::exchange(step->reward, {});

  step->paidCoins = reward->CoinsPaid(amount);
  streakCoinsRewardSum += step->paidCoins;
  isRewardRunning = reward->TakesTime() && amount > 0;
  reward->ClaimReward(amount, true);
  TheLevel().minigameBotController().AppendRewardToBot(reward->id);
  Manager::Get<SolitaireEventsSender>()->SendStreakCompletedStat(reward->id,
      selectedStreakRules->GetNextStreakAmount(std::max(0, currentStreakLevel - 1)),
      Manager::Get<CurrencyManager>()->coinsAmount, step->paidCoins);
  rewardReceivedEvent->received = reward;
  rewardReceivedEvent->Raise();

  StreakUI* bar = Bar();
  if (!bar) return;
  bar->TryToCreateNewPins(currentMaxStreak);
  // Cards may have been taken while the reward waited. If they have begun the next streak, its
  // pins stay lit.
  if (currentStreakValue == 0) bar->LoseAllPins();
  ShowNextReward();
}

StreakReward* StreakManager::PreparedReward() const {
  return waitingStep ? dynamic_cast<StreakReward*>(waitingStep->reward.reward.Get()) : nullptr;
}

std::vector<Ref<BoardCard>> StreakManager::WaitingCards() const {
  const StreakReward* reward = PreparedReward();
  return reward ? reward->PreparedCards() : std::vector<Ref<BoardCard>>();
}

Ref<Reward> StreakManager::GetRewardFromId(const std::string& id) const {
  const auto reward =
      std::ranges::find(rewards, id, [](const Ref<Reward>& each) { return each->id; });
  if (reward == rewards.end()) throw std::logic_error("No streak can pay " + id);
  return *reward;
}

const std::vector<std::string>* StreakManager::FindCustomRewards(
    const std::string& levelName) const {
  // The result points into customRewards, so it holds only as long as that list isn't changed.
  const auto level =
      std::ranges::find(customRewards, levelName, &CustomRewardsForLevelSetup::levelName);
  return level == customRewards.end() ? nullptr : &level->rewards;
}

std::vector<OutcomeRewardWrapper> StreakManager::GetDefalutRewardWrappers() const {
  const StreakModule& model = *ModelManager::GetModule<StreakModule>();
  std::vector<OutcomeRewardWrapper> wrappers;
  for (const Ref<Reward>& reward : rewards) {
    wrappers.push_back(
        {model.GetRewardWeight(reward->id), model.GetRewardValue(reward->id), reward->id});
  }
  return wrappers;
}

void StreakManager::SetScenarioRewards(const std::vector<OutcomeRewardWrapper>& planned) {
  // Also puts the rules back to their first reward, so the new plan is paid from its start.
  scenarioStreakRules->ClearRewards();
  for (const OutcomeRewardWrapper& reward : planned) {
    scenarioStreakRules->AddReward({reward.amount, reward.rewardId});
  }
}

void StreakManager::AddInitializedCard(const Card& card) {
  // Cards without a face are kept out, so when GetInitializedCard returns one, the queue is empty.
  if (card.CheckIfCardIsSet()) selectedCards.push_back(card);
}

Card StreakManager::GetInitializedCard() {
  if (selectedCards.empty()) return {};
  const Card card = selectedCards.front();
  selectedCards.pop_front();
  return card;
}

// ---- For the bar

bool StreakManager::IsStreakAlmostCompleted() const {
  // True at 2 of 3. The step that completes a streak holds 0 and the next length, such as 0 of 4,
  // and gives false.
  return !streakData.empty() &&
         streakData.back()->maxStreak == streakData.back()->currentStreak + 1;
}

std::vector<CardColor> StreakManager::GetStreakColors() const {
  std::vector<CardColor> colors;
  // The running streak is exactly the last currentStreakValue steps, because a talon card or a
  // full streak puts that count to 0. At 0 the loop doesn't run.
  for (auto step = streakData.end() - currentStreakValue; step != streakData.end(); ++step) {
    colors.push_back((*step)->lastCard.color);
  }
  return colors;
}

CardColor StreakManager::GetColorForNone() const {
  // Goes back from the newest step, past talon cards and cards without a suit, even into earlier
  // streaks. Spades followed by two cards without a suit gives Spades; with no suit at all it is
  // Hearts.
  const auto step = std::ranges::find_if(streakData.rbegin(), streakData.rend(),
      [](const Step& each) { return !each->isTalon && each->lastCard.color != CardColor::None; });
  return step == streakData.rend() ? CardColor::Hearts : (*step)->lastCard.color;
}
