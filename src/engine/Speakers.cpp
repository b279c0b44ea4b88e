#include "engine/Speakers.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <cmath>
#include <future>
#include <map>
#include <string>
#include <utility>

#include "engine/App.h"
#include "engine/AudioSource.h"
#include "engine/Log.h"

namespace {

constexpr int memoryRate = 44100;
// Seconds from which on a clip is loaded beside the game, and from which on it is too long for
// that: a minute of music would take ten megabytes.
constexpr float longClip = 2, endlessClip = 20;
// Seconds that a sound may begin late and still be heard from its attack. Later it joins in where
// it would be by now, as music does that had to be decoded first.
constexpr float latestAttack = 0.5f;

template <class F>
F Extension(ALCdevice* device, const char* name) {
  return reinterpret_cast<F>(alcGetProcAddress(device, name));
}

// Any thread may do this: to copy a piece of music costs a frame.
ALuint LoadRecording(const Files& files, const std::string& clip, ALCcontext* context) {
  const AudioSamples samples = AudioSamples::Decode(files, clip);
  const auto setContext =
      Extension<PFNALCSETTHREADCONTEXTPROC>(alcGetContextsDevice(context), "alcSetThreadContext");
  ALuint number = 0;
  setContext(context);
  alGenBuffers(1, &number);
  alBufferData(number, samples.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
      samples.values.data(), static_cast<ALsizei>(samples.values.size() * sizeof(int16_t)),
      samples.rate);
  setContext(nullptr);  // this thread has none of its own any more
  return number;
}

// Feeds a voice with a long recording, a little ahead of what is heard.
class Stream {
 public:
  Stream(const Files& files, const std::string& clip, double start) : reader_(files, clip) {
    reader_.GoTo(start);
    alGenBuffers(static_cast<ALsizei>(empty_.size()), empty_.data());
  }
  Stream(const Stream&) = delete;
  ~Stream() { alDeleteBuffers(static_cast<ALsizei>(empty_.size()), empty_.data()); }

  // A piece at a time: once a frame is often enough.
  void Feed(ALuint voice, bool isLoop) {
    TakeBack(voice, AL_BUFFERS_PROCESSED);
    if (empty_.empty()) return;
    const std::vector<int16_t> values = NextPiece(isLoop);
    if (values.empty()) return;
    alBufferData(empty_.back(), reader_.channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16,
        values.data(), static_cast<ALsizei>(values.size() * sizeof(int16_t)), reader_.rate);
    alSourceQueueBuffers(voice, 1, &empty_.back());
    empty_.pop_back();
  }

  void Leave(ALuint voice) {
    alSourceStop(voice);
    TakeBack(voice, AL_BUFFERS_QUEUED);
  }

 private:
  void TakeBack(ALuint voice, ALenum which) {
    ALint count = 0;
    alGetSourcei(voice, which, &count);
    const size_t former = empty_.size();
    empty_.resize(former + count);
    alSourceUnqueueBuffers(voice, count, empty_.data() + former);
  }

  std::vector<int16_t> NextPiece(bool isLoop) {
    std::vector<int16_t> values(reader_.rate / piecesASecond * reader_.channels);
    size_t count = 0;
    for (bool isAtStart = false; count < values.size();) {
      const size_t more = reader_.Read(std::span(values).subspan(count));
      count += more;
      if (more > 0) continue;
      if (!isLoop || std::exchange(isAtStart, true)) break;
      reader_.GoTo(0);
    }
    values.resize(count);
    return values;
  }

  // Each frame brings one piece: where frames are rarer than these, music stutters.
  static constexpr int piecesASecond = 10;
  AudioReader reader_;
  std::vector<ALuint> empty_ = std::vector<ALuint>(15);
};

}  // namespace

class Speakers::Device {
 public:
  explicit Device(Output output) : output_(output) { Open(); }
  ~Device() { Close(); }

  void Follow(App& app);
  std::vector<float> Render(double seconds);

 private:
  // A clip as OpenAL keeps it. A damaged one has no number and stays silent.
  struct Recording {
    ALuint number = 0;
    std::future<ALuint> loading;
    bool isLong = false, isEndless = false;  // each voice reads an endless one by itself
  };

  struct Voice {
    ALuint number;
    Ref<AudioSource> source;
    int start;  // of the source; with another one, the voice is over
    std::string clip;
    // For a frame, before it stops or pauses: cut off at once, it would click.
    bool isSilent = false;
    std::unique_ptr<Stream> stream;  // of an endless one
  };

  void Open();
  void Close();
  void OpenAgainWhenLost(AudioListener& listener);

  Recording& RecordingOf(const AudioClip& clip);
  bool IsReady(Recording& recording);
  void DropUnusedMusic();

  static bool IsToBeHeard(const AudioSource& source);
  void Begin(AudioSource& source, Recording& recording);
  bool Continue(Voice& voice);  // false when it is over
  static void Feed(Voice& voice);
  static void End(Voice& voice);
  static void SetSound(const Voice& voice);

  const Output output_;
  ALCdevice* device_ = nullptr;
  ALCcontext* context_ = nullptr;
  bool isPaused_ = false;
  std::vector<Voice> voices_;
  std::map<std::string, Recording> recordings_;  // by clip name
};

Speakers::Speakers(Output output) : device_(std::make_unique<Device>(output)) {}
Speakers::~Speakers() = default;
void Speakers::Follow(App& app) { device_->Follow(app); }
std::vector<float> Speakers::Render(double seconds) { return device_->Render(seconds); }

// ---- The device

void Speakers::Device::Open() {
  // Headphones must not change how the game sounds.
  std::vector<ALCint> attributes{ALC_HRTF_SOFT, ALC_FALSE};
  if (output_ == Output::Memory) {
    const auto open = Extension<LPALCLOOPBACKOPENDEVICESOFT>(nullptr, "alcLoopbackOpenDeviceSOFT");
    device_ = open(nullptr);
    attributes.insert(
        attributes.end(), {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT,
                              ALC_FLOAT_SOFT, ALC_FREQUENCY, memoryRate});
  } else {
    device_ = alcOpenDevice(nullptr);
  }
  attributes.push_back(0);
  if (device_) context_ = alcCreateContext(device_, attributes.data());
  if (!context_) {
    LogWarning("There is no sound device: the game stays silent");
    return Close();
  }
  alcMakeContextCurrent(context_);
  alDistanceModel(AL_NONE);
}

void Speakers::Device::Close() {
  if (context_) {
    alcMakeContextCurrent(context_);
    std::ranges::for_each(voices_, End);
    voices_.clear();
    for (auto& [clip, recording] : recordings_) {
      if (recording.loading.valid()) recording.loading.wait();  // it needs the context
      if (IsReady(recording) && recording.number) alDeleteBuffers(1, &recording.number);
    }
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(context_);
  }
  if (device_) alcCloseDevice(device_);
  recordings_.clear();
  context_ = nullptr;
  device_ = nullptr;
}

void Speakers::Device::OpenAgainWhenLost(AudioListener& listener) {
  if (!context_ || !alcIsExtensionPresent(device_, "ALC_EXT_disconnect")) return;
  ALCint isConnected = ALC_TRUE;
  alcGetIntegerv(device_, ALC_CONNECTED, 1, &isConnected);
  if (isConnected) return;

  Close();
  Open();
  for (const Ref<AudioSource>& source : listener.sources) source->heardStarts_ = 0;
}

// ---- Recordings

Speakers::Device::Recording& Speakers::Device::RecordingOf(const AudioClip& clip) {
  const auto [known, isNew] = recordings_.try_emplace(clip.name);
  Recording& recording = known->second;
  if (!isNew) return recording;

  if (clip.Length() == 0) return recording;  // the log says why
  recording.isLong = clip.Length() > longClip;
  recording.isEndless = clip.Length() > endlessClip;
  if (recording.isEndless) return recording;
  const bool atOnce = !recording.isLong || output_ == Output::Memory;
  recording.loading = std::async(atOnce ? std::launch::deferred : std::launch::async, LoadRecording,
      App::Current().files, clip.name, context_);
  return recording;
}

bool Speakers::Device::IsReady(Recording& recording) {
  if (recording.isEndless) return true;
  if (!recording.loading.valid()) return recording.number;
  if (recording.loading.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) {
    return false;
  }
  try {
    recording.number = recording.loading.get();
  } catch (const std::exception& error) {
    LogError(error.what());
  }
  return recording.number;
}

void Speakers::Device::DropUnusedMusic() {
  std::erase_if(recordings_, [this](const auto& entry) {
    const auto& [clip, recording] = entry;
    if (!recording.isLong || !recording.number) return false;
    if (std::ranges::find(voices_, clip, &Voice::clip) != voices_.end()) return false;
    alDeleteBuffers(1, &recording.number);
    return true;
  });
}

// ---- Voices

void Speakers::Device::Follow(App& app) {
  auto& listener = App::State<AudioListener>();
  OpenAgainWhenLost(listener);
  if (!context_) return;
  alcMakeContextCurrent(context_);

  if (isPaused_ != app.paused && output_ == Output::Device) {
    const char* change = app.paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    if (const auto set = Extension<LPALCDEVICEPAUSESOFT>(device_, change)) set(device_);
    isPaused_ = app.paused;
  }

  std::erase_if(voices_, [this](Voice& voice) {
    if (Continue(voice)) return false;
    End(voice);
    return true;
  });

  const size_t former = voices_.size();
  for (const Ref<AudioSource>& source : listener.sources) {
    if (source->heardStarts_ == source->starts_ || !IsToBeHeard(*source)) continue;
    Recording& recording = RecordingOf(*source->playing_);
    if (IsReady(recording)) Begin(*source, recording);
  }
  std::vector<ALuint> started;
  for (size_t i = former; i < voices_.size(); ++i) started.push_back(voices_[i].number);
  alSourcePlayv(static_cast<ALsizei>(started.size()), started.data());
  DropUnusedMusic();
}

// A short sound may have come to its end within one long frame.
bool Speakers::Device::IsToBeHeard(const AudioSource& source) {
  if (source.state_ != AudioSource::State::Playing || !source.playing_) return false;
  return source.IsPlaying() || source.Position() < latestAttack;
}

void Speakers::Device::Begin(AudioSource& source, Recording& recording) {
  Voice voice{
      .number = 0, .source = source, .start = source.starts_, .clip = source.playing_->name};
  source.heardStarts_ = source.starts_;
  alGetError();  // what went wrong before is no matter here
  alGenSources(1, &voice.number);
  if (alGetError() != AL_NO_ERROR) return;  // more voices than the device has

  const float start = source.Time() > latestAttack ? source.Time() : 0;
  if (recording.isEndless) {
    try {
      voice.stream = std::make_unique<Stream>(App::Current().files, voice.clip, start);
    } catch (const std::exception& error) {
      LogError(error.what());
      return End(voice);
    }
    Feed(voice);
  } else {
    alSourcei(voice.number, AL_BUFFER, static_cast<ALint>(recording.number));
    alSourcef(voice.number, AL_SEC_OFFSET, start);
  }
  alSourcei(voice.number, AL_SOURCE_RELATIVE, AL_TRUE);
  alSourcef(voice.number, AL_MAX_GAIN, 16);
  alSourcef(voice.number, AL_PITCH, source.startedPitch_);
  SetSound(voice);
  voices_.push_back(std::move(voice));
}

void Speakers::Device::Feed(Voice& voice) {
  try {
    voice.stream->Feed(voice.number, voice.source->loop);
  } catch (const std::exception& error) {
    LogError(error.what());
    voice.source->Stop();
  }
}

void Speakers::Device::End(Voice& voice) {
  if (voice.stream) voice.stream->Leave(voice.number);
  alDeleteSources(1, &voice.number);
}

bool Speakers::Device::Continue(Voice& voice) {
  ALint state = 0;
  alGetSourcei(voice.number, AL_SOURCE_STATE, &state);
  const AudioSource* source = voice.source.Get();
  const bool isPlaying = source && source->starts_ == voice.start && source->IsPlaying();
  if (state == AL_STOPPED && !(voice.stream && isPlaying)) return false;

  // A stream may have read on into a round that isn't to be heard any more.
  const bool isOver = !source || source->starts_ != voice.start ||
                      source->state_ == AudioSource::State::Stopped ||
                      (voice.stream && !isPlaying && source->state_ != AudioSource::State::Paused);
  if (isOver || source->state_ == AudioSource::State::Paused) {
    alSourcef(voice.number, AL_GAIN, 0);
    if (voice.isSilent && isOver) return false;
    if (voice.isSilent && state == AL_PLAYING) alSourcePause(voice.number);
    voice.isSilent = true;
    return true;
  }

  voice.isSilent = false;
  SetSound(voice);
  if (voice.stream) Feed(voice);
  if (state != AL_PLAYING) alSourcePlay(voice.number);  // a stream stops when a frame took too long
  return true;
}

void Speakers::Device::SetSound(const Voice& voice) {
  const AudioSource& source = *voice.source;
  const float pan = std::clamp(source.panStereo, -1.0f, 1.0f);
  alSourcef(voice.number, AL_GAIN, std::max(0.0f, source.Gain()));
  alSource3f(voice.number, AL_POSITION, pan, 0, -std::sqrt(1 - pan * pan));
  alSourcei(voice.number, AL_LOOPING, source.loop && !voice.stream);
}

std::vector<float> Speakers::Device::Render(double seconds) {
  const auto frames = static_cast<ALCsizei>(std::lround(seconds * memoryRate));
  std::vector<float> heard(2 * static_cast<size_t>(frames));
  const auto render = Extension<LPALCRENDERSAMPLESSOFT>(device_, "alcRenderSamplesSOFT");
  render(device_, heard.data(), frames);
  return heard;
}
