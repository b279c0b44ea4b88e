#include <algorithm>
#include <cmath>

#include "TestApp.h"
#include "engine/AudioSource.h"
#include "engine/Speakers.h"

namespace {

// A jingle of a few seconds, with one channel.
const std::string jingle = "jingles/wheel_win_fanfare_free";

struct SoundApp : TestApp {
  SoundApp() : TestApp({Folder(PROJECT_FOLDER "/content")}) {
    Add("assets/Mixer", R"({ "AudioMixer": { "groups": { "Loud": 0, "Quiet": -20 } } })");
    source = Make<AudioSource>();
    source->clip = State<Content>().Get<AudioClip>(jingle);
  }

  Ref<AudioSource> source;
};

// Plays on, a frame after the other, and keeps what is heard.
struct Ears {
  void Listen(App& app, double seconds) {
    std::vector<float> heard;
    for (double time = 0; time < seconds - 1e-6; time += 0.02) {
      app.Step(0.02);
      speakers.Follow(app);
      const std::vector<float> frame = speakers.Render(0.02);
      heard.insert(heard.end(), frame.begin(), frame.end());
    }
    left = right = steepest = 0;
    for (size_t i = 0; i < heard.size(); i += 2) {
      left += heard[i] * heard[i];
      right += heard[i + 1] * heard[i + 1];
      if (i > 0) steepest = std::max(steepest, std::abs(heard[i] - heard[i - 2]));
    }
    left = std::sqrt(left / heard.size());
    right = std::sqrt(right / heard.size());
  }

  Speakers speakers{Speakers::Output::Memory};
  float left = 0, right = 0;  // loudness of the last stretch
  float steepest = 0;         // step between two samples; a click is a steep one
};

}  // namespace

TEST_CASE("a source runs in real time, waits while it is paused and ends with its clip") {
  SoundApp app;
  AudioSource& source = *app.source;
  app.timeScale = 0;

  source.Play();
  app.Play(1);
  CHECK(source.Time() == doctest::Approx(1));

  source.Pause();
  app.Play(1);
  CHECK_FALSE(source.IsPlaying());
  CHECK(source.Time() == doctest::Approx(1));

  source.Play();
  app.Play(source.clip->Length() - 1.1);
  CHECK(source.IsPlaying());
  app.Play(0.2);
  CHECK_FALSE(source.IsPlaying());

  source.Play();
  CHECK(source.Time() == 0);
}

TEST_CASE("a loop that is to end plays its round to the end") {
  SoundApp app;
  AudioSource& source = *app.source;
  const float length = source.clip->Length();

  source.SetLoop(true);
  source.Play();
  app.Play(length + 1);
  CHECK(source.Time() == doctest::Approx(1).epsilon(0.001));

  source.SetLoop(false);
  app.Play(length - 1.1);
  CHECK(source.IsPlaying());
  app.Play(0.2);
  CHECK_FALSE(source.IsPlaying());

  source.SetLoop(true);
  CHECK_FALSE(source.IsPlaying());
}

TEST_CASE("volume, group, main volume and listener change how loud a sound is") {
  const struct {
    const char* name;
    void (*change)(AudioSource& source, AudioMixer& mixer);
    float loudness;  // against the same sound as it was recorded
  } cases[] = {
      {"half volume", [](AudioSource& source, AudioMixer&) { source.volume = 0.5f; }, 0.5f},
      {"a group of -20 dB",
          [](AudioSource& source, AudioMixer& mixer) { source.group = mixer.FindGroup("Quiet"); },
          0.1f},
      {"a mixer at +6 dB",
          [](AudioSource& source, AudioMixer& mixer) {
            source.group = mixer.FindGroup("Loud");
            mixer.mainVolume = 6;
          },
          2},
      {"a mixer at -80 dB",
          [](AudioSource& source, AudioMixer& mixer) {
            source.group = mixer.FindGroup("Loud");
            mixer.mainVolume = -80;
          },
          0},
      {"a deaf listener", [](AudioSource&, AudioMixer&) { App::State<AudioListener>().volume = 0; },
          0},
  };

  for (const auto& expected : cases) {
    CAPTURE(expected.name);
    SoundApp app;
    Ears ears;
    app.source->Play();
    ears.Listen(app, 0.3);
    const float asRecorded = ears.left;
    CHECK(asRecorded > 0.01);
    app.source->Stop();
    ears.Listen(app, 0.2);

    expected.change(*app.source, App::State<Content>().Get<AudioMixer>("Mixer"));
    app.source->Play();
    ears.Listen(app, 0.3);
    CHECK(ears.left / asRecorded == doctest::Approx(expected.loudness).epsilon(0.02));
  }
}

TEST_CASE("long music goes on after its end without a gap, and its last round ends in silence") {
  SoundApp app;
  Ears ears;
  AudioSource& source = *app.source;
  source.clip = App::State<Content>().Get<AudioClip>("music/MainHub");
  const float length = source.clip->Length();
  source.SetLoop(true);
  source.Play();
  app.Play(length - 1);  // the speakers join in here
  for (int i = 0; i < 40; ++i) {
    ears.Listen(app, 0.1);
    CAPTURE(i);
    CHECK(ears.left > 0.001);
  }

  app.Play(length - 4);
  source.SetLoop(false);
  ears.Listen(app, 0.5);
  CHECK(ears.left > 0.001);
  ears.Listen(app, 1);
  ears.Listen(app, 0.5);
  CHECK(ears.left == 0);
}

TEST_CASE("a sound on the right is not heard on the left") {
  SoundApp app;
  Ears ears;
  app.source->panStereo = 1;
  app.source->Play();
  ears.Listen(app, 0.3);
  CHECK(ears.left < 0.01 * ears.right);
}

TEST_CASE("a sound that is stopped or paused falls silent without a click") {
  for (void (AudioSource::*silence)() : {&AudioSource::Stop, &AudioSource::Pause}) {
    SoundApp app;
    Ears ears;
    app.source->Play();
    ears.Listen(app, 0.7);
    const float steepest = ears.steepest;

    (*app.source.*silence)();
    ears.Listen(app, 0.1);
    CHECK(ears.steepest <= steepest);
    ears.Listen(app, 0.1);
    CHECK(ears.left == 0);

    app.source->Play();
    ears.Listen(app, 0.3);
    CHECK(ears.left > 0.01);
  }
}

TEST_CASE("a click is heard although it has ended within one long frame, an older one is not") {
  for (const bool isOld : {false, true}) {
    CAPTURE(isOld);
    SoundApp app;
    Ears ears;
    app.source->clip = App::State<Content>().Get<AudioClip>("Audio/button_click");
    app.source->Play();
    app.Play(isOld ? 1 : 0.2);
    CHECK_FALSE(app.source->IsPlaying());
    ears.Listen(app, 0.06);
    CHECK((ears.left > 0.01) == !isOld);
  }
}

TEST_CASE("the speakers forget a game that has ended and play the next one") {
  Ears ears;
  {
    SoundApp app;
    app.source->Play();
    ears.Listen(app, 0.1);
    CHECK(ears.left > 0);
  }
  SoundApp next;
  ears.Listen(next, 0.1);
  ears.Listen(next, 0.1);
  CHECK(ears.left == 0);
  next.source->Play();
  ears.Listen(next, 0.1);
  CHECK(ears.left > 0);
}

TEST_CASE("a damaged sound file is silent, and the log names it") {
  TemporaryFolder content;
  Folder(content.path).WriteWhole("sounds/torn.ogg", "OggS and no more");
  TestApp app({Folder(content.path)});
  Ears ears;
  auto& source = app.Make<AudioSource>();
  source.clip = App::State<Content>().Get<AudioClip>("torn");

  source.SetLoop(true);
  source.Play();
  ears.Listen(app, 0.1);
  CHECK(ears.left == 0);
  CHECK(
      app.logger->TakeErrors() == std::vector<std::string>{"sounds/torn.ogg is no whole Ogg file"});
}
