/*
 * Plays levels and checks which sound effects begin on the way. A diary component watches the
 * audio players frame by frame and appends the name of each clip that starts; a test acts, then
 * names the sounds it expects, which also empties the diary for the next step. Sounds may come in
 * any order, and additional ones don't matter.
 */
#include <algorithm>
#include <sstream>

#include "game/Game.h"
#include "sound/AudioPlayer.h"

namespace {

// Writes down each sound effect when it begins.
class SoundDiary : public Component {
  COMPONENT(SoundDiary, Component)

 public:
  std::string sounds;

 private:
  struct Voice {
    Ref<AudioPlayer> player;
    Ref<AudioClip> clip;
    float time = 0;
  };

  void OnStart() override {
    // The players are gathered once, at the start; one that is created later would go unheard.
    for (const Ref<AudioPlayer>& player : FindAllInWorld<AudioPlayer>()) voices.push_back({player});
  }

  void LateUpdate() override {
    for (Voice& voice : voices) {
      const Ref<AudioClip> clip = voice.player->IsPlaying() ? voice.player->GetClip() : nullptr;
      const float time = voice.player->GetTime();
      // A sound begins when the clip is another one than in the last frame, or when its time has
      // run backwards: the same clip at 0.1 after 0.9 was started again.
      if (clip && (clip != voice.clip || time < voice.time)) sounds += clip->name + " ";
      // A silent player stores null here, so the same clip counts as new after a pause.
      voice.clip = clip;
      voice.time = time;
    }
  }

  std::vector<Voice> voices;
};
DESCRIBE(SoundDiary)

// A level and what is heard in it.
struct LoudGame : Game {
  explicit LoudGame(const LevelText& level) : Game(level) {
    SceneObject& ears = SceneObject::Create("Ears", &manager().Owner());  // outlives the level
    diary = ears.Add<SoundDiary>();
  }

  // All of these keys have sounded since the last call, or do so in the next seconds.
  void Hears(const std::string& expected, double seconds = 1) {
    Wait(seconds);
    const std::string heard = std::exchange(diary->sounds, "");
    std::istringstream keys(expected);
    for (std::string key; keys >> key;) {
      CAPTURE(key);
      CAPTURE(heard);
      // Clip names are paths, so the slash and the space enclose the whole last part:
      // "game_grade_stars_1" would not match a name ending in 10.
      CHECK(heard.find("/" + key + " ") != std::string::npos);
    }
  }

  Ref<SoundDiary> diary;
};

}  // namespace

TEST_CASE("whatever a player does in a level is heard") {
  // The 2H doesn't fit the 6H and rattles; the 7D does. Drawing the 9C then passes over the open
  // 8C, which is the miss. The 8C goes onto the 9C, and the 2H onto the 3C that is drawn next,
  // which wins.
  LoudGame game({.board = "8C under 7D, 2H", .talon = "KD 3C 9C 6H"});
  game.Start();
  game.Hears("general_loading_bushes_appear general_loading_bushes_disappear game_cards_enter");
  game.Tap("2H");
  game.Hears("game_cards_rattle");
  game.Tap("7D");
  game.Hears(
      "game_cards_remove game_cards_land game_streak_increase1 game_cards_flip game_grade_stars_1");
  game.Undo();
  game.Hears("general_ui_button game_undo game_cards_flip");
  game.Tap("7D").Wait(1).Draw();
  game.Hears("game_talon_remove game_miss");  // the Eight would have fitted
  game.Tap("8C").Wait(1).Draw().Wait(1).Tap("2H");
  game.Hears(
      "game_combo1 game_talon_win1 general_pop_up_max game_win_popup game_win_texts_summary", 8);
}

TEST_CASE("a wild card slaps onto the pile like any card") {
  LoudGame game({.board = "8C, 2H", .talon = "KD 6H"});
  // This takes the sound of the deal out of the diary, so the same key below can only come from
  // the wild card.
  game.Hears("game_cards_land");  // the first one of the talon
  game.Press("Wild");
  game.Hears("game_cards_land");
}

TEST_CASE("giving up is heard, and so is trying again") {
  LoudGame game({.board = "8C, 2H", .talon = "KD 6H"});
  game.Draw().Wait(4).Press("End");
  game.Hears("general_ui_button game_scard_wind_activate general_pop_up_max", 6);
  game.Press("Again");
  game.Hears("general_ui_button general_play_start game_cards_enter", 5);
}
