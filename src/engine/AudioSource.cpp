/*
 * Works out where a sound is from the App's real clock. `position_` is the place at the moment
 * `since_`, and Position adds the time since then, multiplied by the pitch of the start. Play,
 * Pause and SetLoop renew these, and a source is in the AudioListener's list while it is enabled.
 */
#include "engine/AudioSource.h"

#include <cmath>

#include "engine/App.h"

DESCRIBE(AudioSource, clip, group, volume, pitch, panStereo, playOnAwake, loop, Play, Pause, Stop)
OPTIONAL(AudioSource, clip)

void AudioSource::Play() {
  if (!IsRunning() || !clip) return;
  // Only a paused source that still has the same clip goes on; otherwise it is a new start, with
  // the present pitch.
  if (state_ != State::Paused || clip != playing_) {
    ++starts_;
    position_ = 0;
    startedPitch_ = pitch;
    playing_ = clip;
  }
  since_ = App::Current().realNow;
  state_ = State::Playing;
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  // Before the state changes, because a paused Position is `position_` itself.
  position_ = Position();
  state_ = State::Paused;
}

void AudioSource::Stop() { state_ = State::Stopped; }

double AudioSource::Position() const {
  if (state_ == State::Paused) return position_;
  return position_ + (App::Current().realNow - since_) * startedPitch_;
}

bool AudioSource::IsPlaying() const {
  return state_ == State::Playing && playing_ && (loop || Position() < playing_->Length());
}

float AudioSource::Time() const {
  if (state_ != State::Paused && !IsPlaying()) return 0;
  const float length = playing_ ? playing_->Length() : 0;
  return length > 0 ? static_cast<float>(std::fmod(Position(), length)) : 0;
}

void AudioSource::SetLoop(bool on) {
  if (on == loop) return;
  if (IsPlaying()) {
    // Time leaves out the finished rounds: 23 s into a clip of 10 s become 3, so 7 s remain once
    // the loop is off.
    position_ = Time();
    since_ = App::Current().realNow;
  } else if (state_ == State::Playing) {
    Stop();  // it has ended, and must not go on as a loop
  }
  loop = on;
}

float AudioSource::Gain() const {
  return volume * group.Gain() * App::State<AudioListener>().volume;
}

void AudioSource::OnEnable() { App::State<AudioListener>().sources.push_back(this); }

void AudioSource::OnStart() {
  if (playOnAwake) Play();
}

void AudioSource::OnDisable() {
  Stop();
  std::erase(App::State<AudioListener>().sources, Ref<AudioSource>(this));
}
