/*
 * Takes a competition from the server's news to the window with the prizes. Init subscribes to the
 * messages: news of a competition leads to CreateLeague, which fills the config and makes it
 * current, and answers about points and levels move the counters. The news of its end makes the
 * config the previous one and queues the result until the garden can show it. A null
 * currentLeagueConfig means that nothing runs, and most decisions here start from it. Update
 * passes the state on to LeagueStanding. Preferences keep what must outlast a restart.
 */
#include "liveops/LeaguesManager.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cstdlib>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "economy/OfferpackManager.h"
#include "engine/App.h"
#include "engine/Distinct.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/GameEvent.h"
#include "game/MinigameManager.h"
#include "library/Misc.h"
#include "library/StringExtensions.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeagueEndState.h"
#include "liveops/MissionsPanel.h"
#include "liveops/TournamentScoreConfig.h"
#include "mechanics/SpecialItemsManager.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/LeagueStanding.h"
#include "player/LevelResultEvent.h"
#include "player/ModelToRewardsConverter.h"
#include "player/PurseStateParam.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "screens/UIConnectedState.h"
#include "story/StoryManager.h"

DESCRIBE(LeaguesManager, allLeagues, specialItemsGoal, leagueAvaliableEvent, leagueFinishedEvent,
    possibleDifficulties, botCharacters, OnItemAvaliable, SendTournamentPoints, ForgetAddedTrophies)

namespace {

// Saved values are found by these exact strings, so another spelling would lose what is already on
// the device.
constexpr const char* previousEndTimeKey = "previousLegueEndTime";
constexpr const char* previousConfigKey = "previousLegueConfig";
constexpr const char* playerRankKey = "playerLeagueRank";
constexpr const char* wasNameSetKey = "was.name.and.avatar.set";

Preferences& Stored() { return App::Current().preferences(); }

// The whole text must be a number that fits an int: "12" passes, while "12x", an empty text and
// "3000000000" throw. The callers catch that and decide how much to drop.
int ToNumber(const std::string& text) {
  int number = 0;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, number);
  if (read.ec == std::errc() && read.ptr == end) return number;
  throw std::runtime_error("\"" + text + "\" is no number");
}

}  // namespace

void LeaguesManager::Init() {
  // A function rather than a value, so that whoever asks gets the stake of that moment.
  App::State<LevelStakes>().ofCompetition = [this] { return WhatIsAtStake(); };
  // Of two configs with the same Id the first would stay and the second be ignored; Validate
  // demands that they differ.
  for (const Ref<LeagueConfig>& config : allLeagues) leaguesDict.try_emplace(config->Id, config);
  NetworkManager::Hear<messages::LeagueAvailable>(Do(&LeaguesManager::OnLeagueAvaliable));
  NetworkManager::Hear<messages::LeagueFinished>(Do(&LeaguesManager::TryToShowLeagueRewardsPopup));
  NetworkManager::Hear<messages::LeagueAddPointsResponse>(
      Do(&LeaguesManager::UpdateTournamentPoints));
  NetworkManager::Hear<messages::FinishedLevelLeagueResponse>(
      Do([this](const messages::FinishedLevelLeagueResponse&) { OnLeagueLevelSaved(); }));
}

void LeaguesManager::Validate() const {
  if (allLeagues.empty()) throw std::runtime_error("There are no leagues assigned");
  // Nulls have to be ruled out before NeedDistinct reads the Ids.
  if (std::ranges::any_of(allLeagues, [](const auto& config) { return !config; })) {
    throw std::runtime_error("There is a league missing in list");
  }
  NeedDistinct(allLeagues, &LeagueConfig::Id);
  if (botCharacters.empty()) throw std::runtime_error("There are no faces for bots");
  if (!leagueAvaliableEvent) throw std::runtime_error("League available event is not assigned");
  if (!leagueFinishedEvent) throw std::runtime_error("League finished event is not assigned");
}

// ---- Where the player is

bool LeaguesManager::IsPlayerInLeague() const {
  // The flag needsSpecialQueue alone parts the two kinds: with it the competition is a league,
  // without it a tournament.
  return currentLeagueConfig && currentLeagueConfig->needsSpecialQueue;
}
bool LeaguesManager::IsPlayerAssignedInLeague() const {
  return IsPlayerInLeague() && !isPlayerEnteringLeagueFirstTime;
}
bool LeaguesManager::IsPlayerInTournament() const {
  return currentLeagueConfig && !currentLeagueConfig->needsSpecialQueue;
}
bool LeaguesManager::IsPlayerAssignedToTournament() const {
  return IsPlayerInTournament() && !isPlayerEnteringLeagueFirstTime;
}
bool LeaguesManager::IsPlayerInAnyLeague() const {
  // Until the first entrance has been dealt with, the competition exists but the player doesn't
  // count as taking part.
  return currentLeagueConfig && !isPlayerEnteringLeagueFirstTime;
}
bool LeaguesManager::IsCurrentLeagueValid() const {
  // A competition without prizes counts as not loaded; CreateLeague drops it on this ground.
  return currentLeagueConfig && !currentLeagueConfig->rewardslist.empty();
}
bool LeaguesManager::IsLosingPointsInTournament() const {
  return currentLeagueConfig && currentLeagueConfig->GetLevelsInRow() > 0;
}

int LeaguesManager::GetLevelProgress() const {
  // Both counters hold levels already won, so 4 won levels make the next one number 5.
  if (IsPlayerInLeague()) return mastersLeagueLevel + 1;
  return TheLevel().GetLevelProgress() + 1;
}

std::string LeaguesManager::GetTimeLeftText() const {
  constexpr int day = 24 * 60 * 60;
  // With 200000 seconds left this gives 2 whole days, as the rest is cut off. 86400 seconds are 1
  // day, and anything less goes to TimeLeftText. Once the server has been asked for the end, the
  // text says finished even if seconds remain.
  const double seconds = currentLeagueEndTime - App::Current().Clock();
  const bool isRunning = currentLeagueConfig && !isPlayerTryingToFinishLeague && seconds > 0;
  if (!isRunning) return Translate("finish");
  if (seconds < day) return TimeLeftText(seconds);
  const int days = static_cast<int>(seconds) / day;
  return fmt::format("{} {}", days, Translate(days == 1 ? "day" : "days", "days"));
}

Ref<Picture> LeaguesManager::GetBadgeSprite() const {
  if (IsPlayerInAnyLeague()) return currentLeagueConfig->trophySprite;
  return Get<SpecialItemsManager>()->GetSpecialItemSprite();
}

LeagueConfig* LeaguesManager::GetLeagueConfig(const std::string& id) {
  const auto found = leaguesDict.find(id);
  if (found != leaguesDict.end()) return found->second.Get();
  LogError("There is no league with id " + id +
           " avaliable. Check all leagues list in LeaguesManager on MainHub scene");
  return nullptr;
}

void LeaguesManager::Update() {
  // Without a current competition the flag stays as it is. So it remains true after the end until
  // TryToShowQueuedLeagueRewardsPopup clears it.
  if (currentLeagueConfig) finishedLeague = App::Current().Clock() >= currentLeagueEndTime;
  UpdateStanding();
}

// The card game stands below, and can't ask.
void LeaguesManager::UpdateStanding() const {
  LeagueStanding& standing = App::State<LeagueStanding>();
  // The assignment sets fields that aren't named back to their defaults, so nothing of an ended
  // competition lingers. The panel is not this class's to set and is carried over from the old
  // value.
  standing = {
      .isOver = finishedLeague, .panel = standing.panel, .difficulties = possibleDifficulties};
  if (!currentLeagueConfig) return;
  standing.hasOwnLevels = IsPlayerInLeague();
  standing.takesPart = IsPlayerInAnyLeague();
  standing.collectsStars = currentLeagueConfig->IsCollectingStars();
  standing.ownLevel = mastersLeagueLevel + 1;
  standing.trophies = playerTrophies;
}

// ---- A competition begins

void LeaguesManager::OnLeagueAvaliable(const messages::LeagueAvailable& news) {
  if (news.id().empty()) return;
  // A copy is kept because a tournament can't start yet: CreateLeague reads it later, when
  // OnItemAvaliable calls.
  notification = std::make_shared<const messages::LeagueAvailable>(news);
  if (news.id() == SpecialItemsManager::TOURNAMENT_ID) {
    Get<SpecialItemsManager>()->OnLeagueAvaliable();  // it begins when its item has a picture
  } else {
    CreateLeague();
  }
}

void LeaguesManager::OnItemAvaliable() {
  const SpecialItemsManager& items = *Get<SpecialItemsManager>();
  // Goal and picture must be in place before CreateLeague, which raises the event that a
  // competition is available.
  specialItemsGoal->SetData(items.GetSpecialItemId());
  LeagueConfig* config = GetLeagueConfig(SpecialItemsManager::TOURNAMENT_ID);
  if (config) config->trophySprite = items.GetSpecialItemSprite();
  CreateLeague();
}

void LeaguesManager::CreateLeague() {
  if (!notification) return;
  const messages::LeagueAvailable& news = *notification;
  currentLeagueConfig = GetLeagueConfig(news.id());
  if (currentLeagueConfig) {
    // The raw text is stored, as ReconstructRewards parses it again after a restart.
    Stored().SetString(previousRewardsKey, news.content());
    GenerateLeagueRewards(news.content(), *currentLeagueConfig);
    GenerateLeagueGoals(news.goals(), *currentLeagueConfig);
  }

  // The server sends the time left, not a date. News of 3600 seconds at clock 100 gives an end at
  // 3700.
  currentLeagueEndTime = App::Current().Clock() + news.time();
  isPlayerEnteringLeagueFirstTime = news.firstentrance();
  // A rank remembered from the last competition would mean nothing in a new one.
  if (news.firstentrance()) SetPlayerRank(unknownRank);
  isPlayerTryingToFinishLeague = false;
  playerTrophies = news.trophies();
  mastersLeagueLevel = news.masterslvlprogress();
  // Catches an unknown id as well as rewards that couldn't be read, since GenerateLeagueRewards
  // leaves an empty list then. It has to come after the rewards are generated.
  if (!IsCurrentLeagueValid()) {
    currentLeagueConfig = nullptr;
    LogError("Could not load League " + news.id() + " or it's reward list");
  }
  // Brings LeagueStanding up to date first, so that listeners to the event find the new
  // competition there.
  Update();
  if (currentLeagueConfig) leagueAvaliableEvent->Raise();
}

// {"goldLowestPlace": 1, "goldAmount": "500@2", "goldType": "CURRENCY@SCISSORS", …}: each tier
// begins behind the one before it.
void LeaguesManager::GenerateLeagueRewards(const std::string& content, LeagueConfig& config) {
  // The config is reused from one competition to the next, so the old prizes must go first. They
  // would also shift the count of places below.
  config.rewardslist.clear();
  // With these arguments a syntax error gives a discarded value instead of an exception, and that
  // is no object either.
  const auto prizes = nlohmann::json::parse(content, nullptr, false);
  if (!prizes.is_object()) return LogError("Could not deserialize model to map");

  // Numbers and strings both come out as text, so 10 and "10" are read alike. A missing key throws
  // and ends in the catch below.
  const auto text = [&prizes](const std::string& key) {
    const auto& value = prizes.at(key);
    return value.is_string() ? value.get<std::string>() : value.dump();
  };
  try {
    // The last tier's lowest place bounds all the others, so no tier can stretch the list beyond
    // it.
    const int allPlaces = ToNumber(text("kasztanLowestPlace"));
    for (const std::string tier : {"gold", "silver", "bronze", "kasztan"}) {
      const int lastPlace = std::min(ToNumber(text(tier + "LowestPlace")), allPlaces);
      // The list holds one entry per place, so its size is the last place already served. With
      // lowest places 1, 3, 3 and 10, gold gets 1 place, silver 2, bronze none and kasztan 7.
      const int places = lastPlace - static_cast<int>(config.rewardslist.size());
      // An empty tier is passed over before its amount and type are read, so these may even be
      // missing.
      if (places <= 0) continue;

      const std::string amounts = text(tier + "Amount"), types = text(tier + "Type");
      const auto rewards = ModelToRewardsConverter::GetWrappersFromData(amounts, types);
      if (!rewards || rewards->empty()) {
        throw std::runtime_error(
            fmt::format("contains invalid rewards of types {} and amount {}", types, amounts));
      }
      for (int i = 0; i < places; ++i) config.AddToRewardsList(*rewards);
    }
  } catch (const std::exception& error) {
    LogError(fmt::format("League with id {} {}", config.Id, error.what()));
    // One bad tier spoils the whole list. Half a list would pass IsCurrentLeagueValid and leave
    // places without their prizes.
    config.rewardslist.clear();
  }
}

// "STARS.2@LEVELS.1": a star is worth two points, a won level one. What counts alone is worth one.
void LeaguesManager::GenerateLeagueGoals(const std::string& goals, LeagueConfig& config) {
  config.InitializeScoreConfigs();
  const auto items = StringExtensions::SplitToList(goals, '@');
  for (const std::string& item : items) {
    const size_t dot = item.find('.');
    // The multiplier weighs goals against each other, so a single "STARS.2" counts 1. In
    // "STARS.2@LEVELS" the stars count 2 and the levels, having no dot, 1.
    const bool hasMultiplier = items.size() > 1 && dot != item.npos;
    Guarded(*this, [&] {  // one that can't be read doesn't count
      config.AddToScoreConfigs(
          item.substr(0, dot), hasMultiplier ? ToNumber(item.substr(dot + 1)) : 1);
    });
  }
}

// ---- A level

void LeaguesManager::TryShowTournamentDiversityProgressDuringMinigame(
    const TournamentScoreConfig& goal) {
  MissionsMinigamePanel* panel = MissionsMinigamePanel::InLevel();
  // Outside a level there is no panel, and a goal that the current competition doesn't count shows
  // nothing.
  if (!panel || !currentLeagueConfig || !currentLeagueConfig->Counts(goal)) return;
  // The score is asked for as if the level were won, since its result isn't known yet.
  panel->ShowTournamentGoal(currentLeagueConfig->trophySprite,
      currentLeagueConfig->GetTournementGoalDescritption(), currentLeagueConfig->GetScore(true));
}

std::shared_ptr<PurseStateParam> LeaguesManager::WhatIsAtStake() const {
  // Null tells the caller that leaving the level costs nothing in the competition.
  if (!IsLosingPointsInTournament()) return nullptr;
  auto stake = std::make_shared<PurseStateParam>(UIStateCanvas::OverlayCanvas, true);
  stake->type = PurseStateType::Tournament;
  stake->purseItemsNumber = currentLeagueConfig->GetLevelsInRow();
  stake->itemId = "coins";
  stake->sprite = currentLeagueConfig->trophySprite;
  return stake;
}

void LeaguesManager::SendTournamentPoints(LevelResultEvent& result) {
  // Noted even when no competition runs, and ahead of the early return; OnLeagueLevelSaved relies
  // on it later.
  wasLastLevelWon = result.won;
  if (!currentLeagueConfig) return;
  const int points = currentLeagueConfig->GetScore(result.won);
  // A zero isn't worth a request. For anything else the server answers with the new total, which
  // reaches UpdateTournamentPoints.
  if (points != 0) Get<NetworkManager>()->SendTournamentAddPointsRequest(points);
}

void LeaguesManager::UpdateTournamentPoints(const messages::LeagueAddPointsResponse& answer) {
  // The difference has to be taken before the total is overwritten: from 40 to 55 points, 15 were
  // added.
  trophiesAdded = answer.points() - playerTrophies;
  playerTrophies = answer.points();
  // The score counted on the device is cleared here, once the server has answered, and not when it
  // is sent.
  if (currentLeagueConfig) currentLeagueConfig->ResetScore();
}

void LeaguesManager::OnLeagueLevelSaved() {
  // The level counts when the server has answered, not when it is won. The message itself isn't
  // looked at, so the result comes from SendTournamentPoints.
  if (wasLastLevelWon) ++mastersLeagueLevel;
}

// ---- The end

void LeaguesManager::FinishLeague() {
  // While this is set, GetTimeLeftText says finished. The server's result or a new competition
  // clears it.
  isPlayerTryingToFinishLeague = Get<NetworkManager>()->FinishLeague();
}

void LeaguesManager::ShowRewardPopupAtTheEndOfQueue() {
  const bool canEndEarly = IsCurrentLeagueValid() && currentLeagueConfig->finishesWithContent;
  if (!canEndEarly || !Get<ModelManager>()->modelDownloaded()) return;
  if (!TheLevel().CheckIfPlayerFinishedLevels()) return;

  Log("ni ma więcej leveli");
  FinishLeague();
  // Moves the end to the present moment, so the next Update takes the competition as over without
  // waiting for its planned time.
  currentLeagueEndTime = App::Current().Clock();
  hasFinishedLeagueBeforeTime = true;
  Get<NetworkManager>()->GetMastersLeague();
}

void LeaguesManager::TryToGetMastersLeague() {
  // Another competition is asked for when none runs and the usual levels are used up.
  if (currentLeagueConfig || !TheLevel().CheckIfPlayerFinishedLevels()) return;
  Get<NetworkManager>()->GetMastersLeague();
}

void LeaguesManager::TryToShowLeagueRewardsPopup(const messages::LeagueFinished& result) {
  LeagueConfig* config = GetLeagueConfig(result.id());
  if (!config) return;
  // Has to run before the queue is looked at below, because the window takes its config from
  // previousLeagueConfig.
  SetLeagueConfigAtFinishing(*config);
  // Rewards that can't be read become an empty list, for which ShowRewards opens no window.
  const auto rewards =
      ModelToRewardsConverter::GetWrappersFromData(result.amounts(), result.rewards())
          .value_or(std::vector<RewardWrapper>());
  CurrencyManager& currency = *Get<CurrencyManager>();
  // Only the last end is shown. He has the prizes of one that he hasn't seen.
  if (leagueFinishNotification) currency.HandOver(leagueFinishNotification->present);
  // This overwrites the old result together with its present, so the old prizes have to be handed
  // over beforehand. The new ones are kept back until the player claims them in LeagueEndState.
  leagueFinishNotification = {rewards, currency.KeepBack(rewards), result.id(), result.rank()};

  // A level that is about to begin would be one of the league that has just ended.
  State* screen = TheScreens().currentState();
  // There may be no screen at all, hence the check before the type is asked.
  if (screen && StateType("StartGameState").Matches(*screen)) {
    dynamic_cast<UILayoutState&>(*screen).Perform("CloseWindow");
  }
  // Anywhere but in the garden, or while a story plays, the result stays in
  // leagueFinishNotification until TryToShowQueuedLeagueRewardsPopup is called again.
  const bool isInGarden = screen && StateType("MainHubState").Matches(*screen);
  if (isInGarden && !Get<StoryManager>()->isStoryPlaying) TryToShowQueuedLeagueRewardsPopup();
}

void LeaguesManager::SetLeagueConfigAtFinishing(LeagueConfig& config) {
  previousLeagueFinishTime = Misc::GetTimeStampDouble();
  // Stored as text in whole seconds, which SetLastLeagueData turns back into a number.
  Stored().SetString(previousEndTimeKey, fmt::format("{:.0f}", previousLeagueFinishTime));
  Stored().SetString(previousConfigKey, config.Id);
  isPlayerTryingToFinishLeague = false;
  finishedLeague = true;
  config.StopCounting();
  previousLeagueConfig = config;
  // Must be null before the Update below. Otherwise that would work out finishedLeague from the
  // clock again, and could undo the end if the server was ahead of it.
  currentLeagueConfig = nullptr;
  if (config.Id == SpecialItemsManager::TOURNAMENT_ID)
    Get<SpecialItemsManager>()->OnLeagueFinished();
  Update();
}

void LeaguesManager::SetLastLeagueData() {
  const std::string id = Stored().GetString(previousConfigKey);
  if (id.empty()) return;
  previousLeagueConfig = GetLeagueConfig(id);
  // A text without a number gives 0.
  previousLeagueFinishTime = std::strtod(Stored().GetString(previousEndTimeKey).c_str(), nullptr);
}

void LeaguesManager::TryToShowQueuedLeagueRewardsPopup() {
  if (!currentLeagueConfig) finishedLeague = false;  // he is back from its last level
  // The queue is emptied only after the window has been ordered, so a result isn't lost when
  // nothing was shown.
  if (leagueFinishNotification && ShowRewards(*leagueFinishNotification)) {
    leagueFinishNotification.reset();
  }
}

// Without rewards there is nothing to show.
bool LeaguesManager::ShowRewards(const FinishedLeagueContent& result) {
  if (result.rewards.empty()) return false;
  OpenLeagueRewardsWindow(result);
  return true;
}

void LeaguesManager::OpenLeagueRewardsWindow(const FinishedLeagueContent& result) {
  // The callback holds its own copy of the result, because the caller clears the queued one as
  // soon as this returns.
  TheScreens().EnqueueState("MainHubState", Do([this, result] {
    auto end = std::make_shared<LeagueEndStateParam>(UIStateCanvas::OverlayCanvas, true);
    end->config = previousLeagueConfig;
    end->wrappers = result.rewards;
    end->present = result.present;
    end->leagueTitle = result.id;
    end->rank = result.rank;
    end->hasFinishedLeagueBeforeTime = hasFinishedLeagueBeforeTime;
    TheScreens().PushState<LeagueEndState>(end);
  }));
  hasFinishedLeagueBeforeTime = false;
}

void LeaguesManager::OnRewardsCollected() { leagueFinishedEvent->Raise(); }

// ---- Kept on the device

int LeaguesManager::playerRank() const { return Stored().GetInt(playerRankKey, unknownRank); }
// Kept in the preferences, so the rank last shown is still known after a restart; without a stored
// one playerRank gives unknownRank.
void LeaguesManager::SetPlayerRank(int rank) { Stored().SetInt(playerRankKey, rank); }

// Any value but 1 counts as not asked yet.
bool LeaguesManager::WasNameSet() const { return Stored().GetInt(wasNameSetKey) == 1; }
void LeaguesManager::SetNameWasSet() { Stored().SetInt(wasNameSetKey, 1); }
