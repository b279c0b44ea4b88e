// Who stands where: what the server says becomes the rows of the table.

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/App.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "framework/PlayerId.h"
#include "liveops/LeagueBotNames.h"
#include "liveops/LeagueConfig.h"
#include "liveops/LeaguesManager.h"
#include "liveops/LeaguesState.h"
#include "model/LeagueModule.h"
#include "model/ModelManager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"

namespace {

// The key of the player's own entry in the server's ranks. It is compared exactly, and tells his
// row from those of the rivals.
constexpr const char* you = "you";

struct Standing {
  std::string name;  // "Petunia@cat", or you
  int points = 0;
};

// The best first. Among equals the player leads, and the others keep their order.
std::vector<Standing> ReadStandings(const std::string& ranks) {
  // An ordered_json keeps the entries as the server wrote them, where a plain json would sort them
  // by name. The stable sort below relies on that order for equal points. Malformed text throws,
  // which OnDataPrepared catches.
  const auto model = nlohmann::ordered_json::parse(ranks);
  std::vector<Standing> standings;
  for (const auto& [name, points] : model.items()) {
    // Points may come as 120 or as "120". Text that is no number makes stoi throw, and the whole
    // answer is dropped.
    standings.push_back(
        {name, points.is_string() ? std::stoi(points.get<std::string>()) : points.get<int>()});
  }
  // For example, Ann with 50, you with 50 and Bob with 70 become Bob, you, Ann.
  std::ranges::stable_sort(standings, [](const Standing& one, const Standing& other) {
    return one.points != other.points ? one.points > other.points
                                      : one.name == you && other.name != you;
  });
  return standings;
}

std::vector<RewardWrapper> RewardsOf(const LeagueConfig& config, int rank) {
  // Null stands for a place that wins nothing, and becomes an empty list.
  const auto* rewards = config.GetRewards(rank);
  return rewards ? *rewards : std::vector<RewardWrapper>();
}

Ref<Picture> FaceOf(const std::string& name) {
  // "Petunia@cat" asks for the picture "cat"; a name without an @ asks with an empty string.
  const size_t at = name.find('@');
  return PlayerId::GetSprite(at == name.npos ? "" : name.substr(at + 1));
}

}  // namespace

void LeaguesManager::RefreshLeaderboard() {
  if (currentLeagueConfig) {
    Get<NetworkManager>()->GetLeagueResults(0, Do(&LeaguesManager::OnDataPrepared));
  }
}

void LeaguesManager::OnDataPrepared(const messages::GetRankResponse& answer) {
  // The answer may arrive when no competition runs. It is then read as the table of the last one,
  // whose prizes must be back before the rows look them up.
  if (!currentLeagueConfig) ReconstructRewards();
  const Ref<LeagueConfig> config = currentLeagueConfig ? currentLeagueConfig : previousLeagueConfig;
  if (answer.ranks().empty() || !config) return;
  try {
    // The rows are complete before the old table is replaced, so an answer that can't be read
    // leaves the old one standing.
    SetCurrentLeaderboarData(GetRankingFromJson(answer, *config));
  } catch (const std::exception& error) {
    LogError("Could not deserialize model to map: " + std::string(error.what()));
  }
}

// After a restart the last competition doesn't know any more what it had to give.
void LeaguesManager::ReconstructRewards() {
  // A filled list is still the one from this run and needs no rebuilding.
  if (!previousLeagueConfig || !previousLeagueConfig->rewardslist.empty()) return;
  const std::string content = App::Current().preferences().GetString(previousRewardsKey);
  if (!content.empty()) GenerateLeagueRewards(content, *previousLeagueConfig);
}

std::vector<LeagueLeaderboardSlotData> LeaguesManager::GetRankingFromJson(
    const messages::GetRankResponse& answer, const LeagueConfig& config) const {
  std::vector<LeagueLeaderboardSlotData> rows;
  for (const Standing& standing : ReadStandings(answer.ranks())) {
    LeagueLeaderboardSlotData row;
    row.isPlayer = standing.name == you;
    const std::string& name = row.isPlayer ? PlayerId::GetName() : standing.name;
    // The place follows from the position. A player listed 5th keeps 5, but one listed 21st,
    // behind the top 20, gets the server's place, say 350. That is raised to at least 1, as places
    // count from there.
    row.rank = static_cast<int>(rows.size()) + 1;
    // His true place may lie far behind those that the server has told.
    if (row.isPlayer && row.rank > top) row.rank = std::max(answer.place(), 1);
    // Cuts off the picture: "Petunia@cat" becomes "Petunia". Without an @ the whole name stays.
    row.playerName = name.substr(0, name.find('@'));
    if (row.playerName.empty()) row.playerName = Translate("you");  // he has never said his name
    row.trophyCount = standing.points;
    row.playerSprite = FaceOf(name);
    row.trophySprite = config.trophySprite;
    row.rewards = RewardsOf(config, row.rank);
    rows.push_back(std::move(row));
  }
  FillLeaderboardWithBots(rows, config);
  return rows;
}

void LeaguesManager::FillLeaderboardWithBots(
    std::vector<LeagueLeaderboardSlotData>& rows, const LeagueConfig& config) const {
  constexpr int longest = 1000;  // the model may say anything
  const int wanted = ModelManager::GetModule<LeagueModule>()->GetLeagueAmountToFillWithBots();
  // With 7 rows and 10 wanted, three bots get the ranks 8 to 10. They keep zero points and stand
  // behind those whom the server has listed. If enough rows are there, or the wanted number is
  // negative, none is added.
  for (size_t bot = 0; std::ssize(rows) < std::min(wanted, longest); ++bot) {
    // One index picks both name and face, so they stay a pair, and starts over when the characters
    // run out. Validate demands at least one character, without which the remainder would divide
    // by zero.
    const size_t character = bot % botCharacters.size();
    LeagueLeaderboardSlotData row;
    row.rank = static_cast<int>(rows.size()) + 1;
    row.playerName = LeagueBotNames::botNames.at(character);
    row.playerSprite = PlayerId::GetSprite(botCharacters[character]);
    row.trophySprite = config.trophySprite;
    row.rewards = RewardsOf(config, row.rank);
    rows.push_back(std::move(row));
  }
}

void LeaguesManager::SetCurrentLeaderboarData(std::vector<LeagueLeaderboardSlotData> rows) {
  currentLeagueLeaderboardData = std::move(rows);
  // Without a row of his own the player keeps the points known so far.
  if (const LeagueLeaderboardSlotData* player = GetPlayerData()) {
    playerTrophies = player->trophyCount;
  }
  if (auto* table = TheScreens().GetStateInstance<LeaguesState>(true)) table->ShowRows();
}

// The pointer leads into currentLeagueLeaderboardData, so it must not be kept beyond the next
// SetCurrentLeaderboarData, which replaces the rows.
LeagueLeaderboardSlotData* LeaguesManager::GetPlayerData() {
  const auto player =
      std::ranges::find_if(currentLeagueLeaderboardData, &LeagueLeaderboardSlotData::isPlayer);
  return player == currentLeagueLeaderboardData.end() ? nullptr : &*player;
}
