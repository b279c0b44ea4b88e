/*
 * Checks the sounds of the common widgets with the real managers and a camera ten units in front
 * of the origin. A Sound is given a clip and settings, and playing it works out volume, pan and
 * pitch and borrows an audio source from the sounds manager. The remaining cases try missing
 * clips, the switches and mixers, and the ramps of the music manager.
 */
#include <algorithm>

#include "TestApp.h"
#include "engine/Camera.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "sound/ClipsManager.h"
#include "sound/MixersManager.h"
#include "sound/MusicManager.h"
#include "sound/Sound.h"
#include "sound/SoundsManager.h"

namespace {

enum class Clips { Button_Click, Coin_Bump };
NAMES(Clips, Button_Click, Coin_Bump)

// What the common widgets sound with, and the main camera.
struct CommonSounds : TestApp {
  CommonSounds() : TestApp({Folder(PROJECT_FOLDER "/content")}) {
    Add("scenes/CommonSounds", R"({ "children": [
      { "name": "Managers", "ManagersContainer": {},
        "children": [ { "template": "managers/CommonSounds" } ] },
      { "name": "Camera", "tag": "MainCamera", "position": [0, 0, -10], "Camera": {} } ] })");
    State<Scenes>().Load("CommonSounds");
    Step(0);
    // The clip can only be looked up once the scene is loaded and its managers exist. The enum's
    // value is found by the name that NAMES gives it.
    sound.clip = Manager::Get<ClipsManager>()->GetClipFor(Clips::Coin_Bump);
  }

  std::vector<Ref<AudioSource>> Sources() {
    return Manager::Get<SoundsManager>()->Owner().FindAllBelow<AudioSource>();
  }

  Sound sound;
};

}  // namespace

TEST_CASE("a sound is heard from where its object is seen") {
  CommonSounds app;
  // The camera stands at z = -10, so this is half the width it sees at z = 0, and an object there
  // is at the very edge of the picture.
  const float edge = Camera::Main().ViewAt(10).width / 2;
  const struct {
    Vec3 position;
    // Volume falls evenly with the distance from the camera: at the origin it is 1 - 10 / 100 =
    // 0.9, at z = 90 it is 0, and farther away it stays 0. Pan reaches 0.5 at the edge of the
    // view, not 1.
    float volume, panStereo;
  } cases[] = {
      {{0, 0, -10}, 1, 0},
      {{0, 0, 0}, 0.9f, 0},
      {{edge, 0, 0}, -1, 0.5f},  // -1: any
      {{-edge, 0, 0}, -1, -0.5f},
      {{0, 0, 90}, 0, 0},
      {{0, 0, 900}, 0, 0},
  };
  app.sound.volumeFrom = EVolumeFrom::POSITION;
  app.sound.panStereoFrom = EPanStereoFrom::POSITION;
  app.sound.maxDistance = 100;

  for (const auto& expected : cases) {
    CAPTURE(expected.position.x);
    CAPTURE(expected.position.z);
    SceneObject& object = SceneObject::Create("Bell");
    object.position = expected.position;
    app.sound.Play(&object);
    if (expected.volume >= 0) CHECK(app.sound.volume == doctest::Approx(expected.volume));
    CHECK(app.sound.panStereo == doctest::Approx(expected.panStereo).epsilon(0.001));
  }
}

TEST_CASE("sounds share sources, and there are as many as ever played at once") {
  CommonSounds app;
  app.sound.randomizePitch = 0.2f;
  for (int round = 0; round < 5; ++round) {
    app.sound.Play();
    app.sound.Play();
    CHECK(Manager::Get<SoundsManager>()->IsPlayingClip(*app.sound.clip));
    // Every source must be busy in each round, so one that was created and then left idle would be
    // noticed here.
    for (const Ref<AudioSource>& source : app.Sources()) {
      CHECK(source->IsPlaying());
      CHECK(source->pitch == doctest::Approx(1).epsilon(0.1));
    }
    app.Play(1);
    CHECK_FALSE(Manager::Get<SoundsManager>()->IsPlayingClip(*app.sound.clip));
  }
  // Five rounds of two sounds need two sources and not ten, because those of a finished round are
  // taken again.
  CHECK(app.Sources().size() == 2);
}

TEST_CASE("a clip that is not there is a warning") {
  CommonSounds app;
  std::string warning;
  const auto listening =
      app.logger->Listen([&](const LogEntry& entry) { warning = entry.message; });
  CHECK_FALSE(Manager::Get<ClipsManager>()->GetClipFor("coin_jump"));
  CHECK(warning == "Can't find sound coin_jump");
}

TEST_CASE("the common sounds have switches of their own") {
  CommonSounds app;
  auto& sounds = *Manager::Get<SoundsManager>();
  sounds.SetSoundEnabled(false);
  CHECK_FALSE(sounds.soundEnabled());
  CHECK(App::State<AudioListener>().volume == 0);
  // The default is 1, so a 0 can only come from a stored value.
  CHECK(app.preferences().GetInt("settings.sounds.enabled", 1) == 0);

  auto& mixers = *Manager::Get<MixersManager>();
  mixers.MuteMain();
  CHECK(mixers.mainMuted());
  CHECK(mixers.uiMixerGroup.Gain() == 0);
  mixers.UnmuteMain();
  CHECK(mixers.uiMixerGroup.Gain() == 1);
}

TEST_CASE("the music manager's ramps begin at the last target") {
  CommonSounds app;
  auto& music = *Manager::Get<MusicManager>();
  AudioSource& source = music.Owner().Get<AudioSource>();
  source.clip = app.sound.clip;
  // The loop keeps the clip from ending by itself, so that IsPlaying depends on the music manager
  // alone.
  source.SetLoop(true);

  music.Play();
  app.Play(1.25);
  // Half of 0.234 after 1.25 seconds, which is the middle of an even ramp of 2.5 seconds.
  CHECK(source.volume == doctest::Approx(0.117).epsilon(0.01));
  CHECK(music.IsPlaying());

  music.Stop();
  app.Step(0.01);
  // Stopped halfway up at 0.117, the way down still begins at 0.234, the target of the ramp
  // before, so the volume jumps up first.
  CHECK(source.volume == doctest::Approx(0.234).epsilon(0.01));
  app.Play(2.5);
  CHECK(source.volume == 0);
  CHECK_FALSE(music.IsPlaying());
}
