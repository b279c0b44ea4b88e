/*
 * Reads the player's identity from the preferences at each call, so a change there shows at once.
 * The stored name may carry a character behind an at sign: display name and avatar are both cut
 * out of that one string. The session counter lives in the same preferences.
 */
#include "framework/PlayerId.h"

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Picture.h"
#include "engine/Preferences.h"

namespace {

constexpr const char* sessionKey = "playerSessionNo";
constexpr const char* defaultCharacter = "ace";

const Preferences& Stored() { return App::Current().preferences(); }

}  // namespace

std::string PlayerId::GetId() { return std::to_string(Stored().GetInt("player id")); }
std::string PlayerId::GetName() { return Stored().GetString("player name"); }
std::string PlayerId::GetDisplayName() {
  const std::string name = GetName();
  // Without an at sign find gives npos, and substr then returns the whole name.
  return name.substr(0, name.find('@'));
}
bool PlayerId::GetPlayerChangedName() { return Stored().GetInt("player.changed.name") == 1; }
std::string PlayerId::GetPlayerFacebookName() { return Stored().GetString("player.facebook.name"); }

std::string PlayerId::GetPlayerCharacter() {
  const std::string name = GetName();
  const size_t at = name.find('@');
  if (at == std::string::npos) return defaultCharacter;
  // Ends at a second at sign if there is one: in "Mia@fox@2" the signs are at 3 and 7, so 7 - 3 -
  // 1 = 3 characters give "fox". Without it the count is huge and substr stops at the end.
  return name.substr(at + 1, name.find('@', at + 1) - at - 1);
}

void PlayerId::ForgetProgress() {
  // A new progress key must have its beginning listed here to be forgotten. The player's id, name
  // and session number match none of these and stay.
  for (const char* beginning :
      {"Closed Tasks", "Story Progress", "last dialogue", "finished episode", "firstStoryDone",
          "firstLevelPlayed", "secondStoryDone", "Tutorial.", "should.show.booster.next",
          "previously.selected.level.progress", "previous.amount.of.stars",
          "previous.index.of.scroll", "previousLegue", "playerLeagueRank", "levels.in.row."}) {
    App::Current().preferences().DeleteAll(beginning);
  }
}

Ref<Picture> PlayerId::GetPlayerSprite() { return GetSprite(GetPlayerCharacter()); }

Ref<Picture> PlayerId::GetSprite(const std::string& character) {
  std::string picture = "avatars/" + character;
  // An unknown character falls back to the default picture.
  if (!Picture::Exists(picture)) picture = std::string("avatars/") + defaultCharacter;
  return &App::State<Content>().Get<Picture>(picture);
}

int PlayerSession::GetSessionNo() { return Stored().GetInt(sessionKey); }

void PlayerSession::IncrementSessionNo() {
  App::Current().preferences().SetInt(sessionKey, GetSessionNo() + 1);
}
