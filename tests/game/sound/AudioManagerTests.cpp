/*
 * Plays the game's real sounds and music in a small scene that holds the audio and state managers.
 * A test sets its preferences, calls Start to load the scene and get the manager, asks for sounds
 * or music, lets time pass, and then looks at the audio sources. Effects are counted by the
 * players that sound with a clip, while music and ambience have one named source each, whose clip,
 * volume and position tell how a fade went.
 */
#include <algorithm>
#include <set>

#include "TestApp.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"
#include "sound/AudioPlayer.h"

namespace {

// The game's own audio, with the sounds that players hear.
struct Orchestra : TestApp {
  Orchestra() : TestApp({Folder(PROJECT_FOLDER "/content")}) {
    Add("scenes/Orchestra", R"({ "children": [ { "name": "Managers", "ManagersContainer": {},
      "children": [ { "template": "managers/AudioManager" },
        { "StateMachineManager": {} } ] } ] })");
  }

  // The preferences are read at the start.
  AudioManager& Start() {
    // The scene is loaded and given one step without any time before the manager is handed out, so
    // a test begins with no fade or clip advanced.
    State<Scenes>().Load("Orchestra");
    Step(0);
    return *Manager::Get<AudioManager>();
  }

  static AudioSource& Music() { return FindObject("Music")->Get<AudioSource>(); }
  static AudioSource& Ambience() { return FindObject("Ambience")->Get<AudioSource>(); }

  static long Voices(std::string_view key) {
    // A player that has ended may still hold its clip, so both conditions are needed to count what
    // is really heard.
    return std::ranges::count_if(FindAllInWorld<AudioPlayer>(),
        [key](const auto& player) { return player->IsPlaying() && player->HasClip(key); });
  }
};

const std::string lasting = "general_garden_finish_jingle", brief = "wheel_pin_free";

}  // namespace

TEST_CASE("a sound starts at most twice in a frame, and again in the next one") {
  Orchestra app;
  AudioManager& audio = app.Start();
  // Three wishes in one frame give two voices. After 0.1 seconds those two still sound and two
  // more join them, which makes 4.
  for (const long expected : {2, 4}) {
    for (int i = 0; i < 3; ++i) audio.PlaySound(lasting);
    CHECK(app.Voices(lasting) == expected);
    app.Play(0.1);
  }
}

TEST_CASE("no two cards sound quite alike, but notes stay in tune") {
  Orchestra app;
  AudioManager& audio = app.Start();
  // The pause of 0.2 seconds after each card lets this same source be used again, so its pitch can
  // be read after every flip.
  const AudioSource& source = FindObject("Effect 1")->Get<AudioSource>();
  std::set<float> pitches;
  for (int i = 0; i < 10; ++i) {
    audio.PlaySound("game_cards_flip");
    pitches.insert(source.pitch);
    app.Play(0.2);
  }
  // The set keeps different pitches only, and more than 5 of 10 leaves room for a few that happen
  // to be equal.
  CHECK(pitches.size() > 5);
  CHECK(*pitches.begin() >= 0.9f);
  CHECK(*pitches.rbegin() <= 1.1f);

  // The source still has the random pitch of the last flip, so a note has to set it back to
  // exactly 1.
  audio.PlaySound("game_streak_increase1");
  CHECK(source.pitch == 1);
}

TEST_CASE("when all players are busy, the sound that began first makes room") {
  Orchestra app;
  AudioManager& audio = app.Start();
  const size_t players = FindAllInWorld<AudioPlayer>().size();

  // The brief one ends first; that must not cost the lasting one its place in the queue.
  audio.PlaySound(lasting);
  audio.PlaySound(brief);
  app.Play(0.2);
  CHECK(app.Voices(brief) == 0);

  // This fills every player but the one with the lasting sound. The short wait puts each start in
  // a frame of its own, as more than two in one frame would be dropped.
  for (size_t i = 1; i < players; ++i) {
    audio.PlaySound("wheel_jackpot_paid");
    app.Play(0.02);
  }
  CHECK(app.Voices(lasting) == 1);
  // With all players busy, the lasting sound is the oldest and gives way, and the other players
  // keep what they have.
  audio.PlaySound("wheel_jackpot_free");
  CHECK(app.Voices(lasting) == 0);
  CHECK(app.Voices("wheel_jackpot_free") == 1);
  CHECK(app.Voices("wheel_jackpot_paid") == static_cast<long>(players) - 1);
}

TEST_CASE("a loop plays until it is stopped") {
  Orchestra app;
  AudioManager& audio = app.Start();
  audio.PlaySound("wheel_drumroll", true);
  app.Play(5);
  CHECK(app.Voices("wheel_drumroll") == 1);
  audio.StopSound("wheel_drumroll");
  CHECK(app.Voices("wheel_drumroll") == 0);

  // Without the second argument the same clip ends by itself, here within 2.1 seconds.
  audio.PlaySound("wheel_drumroll");
  app.Play(2.1);
  CHECK(app.Voices("wheel_drumroll") == 0);
}

TEST_CASE("an unknown key is an error in the log") {
  Orchestra app;
  app.Start().PlaySound("game_missed");
  CHECK(app.logger->TakeErrors() == std::vector<std::string>{"No such sound Key: game_missed"});
}

TEST_CASE("a repository that could not play every key is refused") {
  const struct {
    std::string configs, fault;
  } cases[] = {
      {"", "There are no configs"},
      {R"({ "clip": "effects/game_miss" })", "There is no key in config at index 0"},
      {R"({ "key": "miss" })", "There is no clip in config at index 0"},
      {R"({ "key": "miss", "clip": "effects/game_miss" },
          { "key": "miss", "clip": "effects/game_undo" })",
          "The key miss is back in config at index 1"},
  };
  Orchestra app;
  for (const auto& [configs, fault] : cases) {
    // The expected fault is also the asset's name, so each case has a file of its own and the
    // message must begin with that file's path.
    app.Add("assets/" + fault, R"({ "AudioRepository": { "configs": [)" + configs + "] } }");
    CHECK_THROWS_WITH(App::State<Content>().Get<AudioRepository>(fault),
        ("assets/" + fault + ": " + fault).c_str());
  }
}

TEST_CASE("music changes with a fade, which stands still with game time") {
  Orchestra app;
  AudioManager& audio = app.Start();
  AudioSource& music = app.Music();
  CHECK(music.clip->name == "music/LoadingScreen");
  CHECK(music.IsPlaying());

  audio.PlayProperMusic(MusicType::MainHub);
  app.Play(0.25);
  // The old music fades out in half a second: from 0.7 it is at 0.35 after 0.25 seconds. Approx
  // allows 0.05 times 1.35 here, about 0.07 to either side.
  CHECK(music.volume == doctest::Approx(0.35).epsilon(0.05));
  app.timeScale = 0;
  app.Play(1);
  CHECK(music.volume == doctest::Approx(0.35).epsilon(0.05));
  app.timeScale = 1;

  app.Play(0.25);
  CHECK(music.volume < 0.05f);
  // The clip changes after the old music has faded, and the new one is then back at the full 0.7.
  app.Play(0.35 + 1 / 30.0);
  CHECK(music.clip->name == "music/MainHub");
  CHECK(music.volume == 0.7f);
}

TEST_CASE("a new wish for music takes the place of the fade that runs") {
  Orchestra app;
  AudioManager& audio = app.Start();
  audio.PlayProperMusic(MusicType::MainHub);
  app.Play(0.3);
  audio.PlayProperMusic(MusicType::Win);
  app.Play(0.1);
  // This is the third wish, 0.4 seconds after the first. It asks for the same music as the second,
  // but at the volume for dialogues.
  audio.PlayProperMusic(MusicType::Win, false, audio.dialogueVolume);

  // The highest volume of 90 frames is kept, since a fade left over from an earlier wish could
  // lift the music above the dialogue volume for a moment and go unseen at the end.
  float loudest = 0;
  for (int frame = 0; frame < 90; ++frame) {
    app.Step(1 / 60.0);
    loudest = std::max(loudest, app.Music().volume);
  }
  CHECK(loudest == audio.dialogueVolume);
  CHECK(app.Music().volume == audio.dialogueVolume);
  CHECK(app.Music().clip->name == "music/Win");

  audio.StopMusic();
  app.Play(0.6);
  CHECK_FALSE(app.Music().IsPlaying());
  // Win is still the music last wished for, so asking for it again does not start it after a stop;
  // only the second argument, true, forces that.
  audio.PlayProperMusic(MusicType::Win);
  app.Play(1);
  CHECK_FALSE(app.Music().IsPlaying());
  audio.PlayProperMusic(MusicType::Win, true);
  app.Play(1);
  CHECK(app.Music().IsPlaying());
}

TEST_CASE("whoever switched music off hears none until it is on again") {
  Orchestra app;
  // This has to come before Start, because the manager reads the preference when the scene begins.
  app.preferences().SetInt("Music.is.on", 0);
  AudioManager& audio = app.Start();
  CHECK_FALSE(app.Music().IsPlaying());

  audio.PlayProperMusic(MusicType::MainHub);
  app.Play(2);
  CHECK_FALSE(app.Music().IsPlaying());

  // The wish made while music was off was remembered: MainHub starts now, at once and without a
  // fade.
  audio.ChangeMusicState();
  CHECK(app.Music().IsPlaying());
  CHECK(app.Music().clip->name == "music/MainHub");
  CHECK(app.Music().volume == 1);
  CHECK(app.preferences().GetInt("Music.is.on") == 1);

  app.Play(1);
  // Off and on again goes on from the second already played instead of beginning anew.
  audio.ChangeMusicState();
  audio.ChangeMusicState();
  CHECK(app.Music().Time() == doctest::Approx(1));
}

TEST_CASE("switching sound off silences effects and ambience, and on brings the ambience back") {
  Orchestra app;
  AudioManager& audio = app.Start();
  audio.PlayAmbience(AmbientType::MainHub);
  audio.PlaySound(lasting);
  app.Play(2);
  CHECK(app.Ambience().IsPlaying());
  CHECK(app.Ambience().volume == 1);

  audio.ChangeSoundState();
  audio.PlaySound(lasting);
  // Unlike music, ambience wished for while sound is off is not kept, and MainHub is what comes
  // back below.
  audio.PlayAmbience(AmbientType::Minigame);
  CHECK(app.Voices(lasting) == 0);
  app.Play(1);
  CHECK_FALSE(app.Ambience().IsPlaying());

  audio.ChangeSoundState();
  app.Play(2);
  CHECK(app.Ambience().IsPlaying());
  CHECK(app.Ambience().clip->name == "ambience/MainHub");
}

TEST_CASE("the bot plays its level without a sound") {
  Orchestra app;
  AudioManager& audio = app.Start();
  // The loading music began in Start, before this switch, so an unchanged clip shows that the wish
  // for Win was ignored.
  app.instant = true;
  audio.PlaySound(lasting);
  audio.PlayProperMusic(MusicType::Win);
  app.Play(2);
  CHECK(app.Voices(lasting) == 0);
  CHECK(app.Music().clip->name == "music/LoadingScreen");
}
