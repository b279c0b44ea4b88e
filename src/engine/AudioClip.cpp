/*
 * Finds Ogg Vorbis recordings in the content and turns them into 16-bit values. An AudioReader
 * takes the whole compressed file into memory, lets vorbisfile fetch its bytes through callbacks
 * and decodes them piece by piece. An AudioClip opens no file until Length needs one, and
 * AudioSamples::Decode runs a reader to its end. Reader and Decode get their Files as an argument,
 * while the clip asks the App of the calling thread.
 */
#include "engine/AudioClip.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

#include "engine/App.h"
#include "engine/Log.h"

DESCRIBE(AudioClip)

namespace {

std::string FileOf(const std::string& clipName) {
  return std::string(AudioClip::folder) + "/" + clipName + ".ogg";
}

}  // namespace

// ---- Ogg files

struct AudioReader::Vorbis {
  Vorbis(std::string name, std::string content) : name(std::move(name)), bytes(std::move(content)) {
    // The callbacks get `this` as their source, so a Vorbis must stay at its address: it is not
    // copied, and the reader holds it by pointer. There is no close callback because the bytes are
    // a member and go with it.
    const ov_callbacks callbacks{ReadBytes, Seek, nullptr, Tell};
    Check(ov_open_callbacks(this, &file, nullptr, 0, callbacks));
  }
  Vorbis(const Vorbis&) = delete;
  ~Vorbis() { ov_clear(&file); }

  // vorbisfile reports failures as negative numbers. Others pass through, so that a call can be
  // wrapped where its result is used.
  long Check(long result) const {
    if (result < 0) throw std::runtime_error(name + " is no whole Ogg file");
    return result;
  }

  static size_t ReadBytes(void* to, size_t size, size_t count, void* source) {
    auto& self = *static_cast<Vorbis*>(source);
    // With 100 bytes left and 1 * 4096 wanted, 100 are copied. After that it is 0, which
    // vorbisfile takes for the end of the file.
    const size_t wanted = std::min(size * count, self.bytes.size() - self.position);
    std::memcpy(to, self.bytes.data() + self.position, wanted);
    self.position += wanted;
    return size ? wanted / size : 0;
  }

  static int Seek(void* source, ogg_int64_t offset, int whence) {
    auto& self = *static_cast<Vorbis*>(source);
    const ogg_int64_t size = static_cast<ogg_int64_t>(self.bytes.size());
    const ogg_int64_t from = whence == SEEK_SET ? 0 : whence == SEEK_END ? size : self.position;
    // The end itself is a valid place: vorbisfile goes there and calls Tell to learn the size. A
    // refused seek leaves the position as it was.
    if (from + offset < 0 || from + offset > size) return -1;
    self.position = from + offset;
    return 0;
  }

  static long Tell(void* source) {
    return static_cast<long>(static_cast<Vorbis*>(source)->position);
  }

  std::string name, bytes;
  size_t position = 0;
  OggVorbis_File file{};
};

AudioReader::AudioReader(const Files& files, const std::string& clipName) {
  const std::string name = FileOf(clipName);
  std::optional<std::string> bytes = files.Read(name);
  if (!bytes) throw std::runtime_error("There is no " + name + " in the content");
  vorbis_ = std::make_unique<Vorbis>(name, std::move(*bytes));
  const vorbis_info& info = *ov_info(&vorbis_->file, -1);
  if (info.channels > 2) throw std::runtime_error(name + " has more than two channels");
  channels = info.channels;
  rate = static_cast<int>(info.rate);
}

// It stands here because the unique_ptr can only delete a Vorbis where that type is complete.
AudioReader::~AudioReader() = default;

double AudioReader::Length() { return ov_time_total(&vorbis_->file, -1); }

void AudioReader::GoTo(double seconds) { vorbis_->Check(ov_time_seek(&vorbis_->file, seconds)); }

size_t AudioReader::Read(std::span<int16_t> values) {
  int section = 0;
  constexpr int littleEndian = 0, bytesAValue = 2, isSigned = 1;
  // One call may give fewer values than there is room for, so a caller repeats it until it gets 0.
  // The result counts bytes: 4096 of them are 2048 values, or 1024 for each side in stereo.
  const long count = ov_read(&vorbis_->file, reinterpret_cast<char*>(values.data()),
      static_cast<int>(values.size_bytes()), littleEndian, bytesAValue, isSigned, &section);
  return vorbis_->Check(count) / bytesAValue;
}

// ---- Clips

bool AudioClip::Exists(const std::string& name) {
  return App::Current().files.Exists(FileOf(name));
}

std::unique_ptr<AudioClip> AudioClip::Load(const std::string& name) {
  // Only a missing file is noticed here. A damaged one shows up when it is opened.
  if (!Exists(name)) throw std::runtime_error("There is no " + FileOf(name) + " in the content");
  return std::make_unique<AudioClip>();
}

float AudioClip::Length() const {
  if (length_ >= 0) return length_;
  // Set before the attempt, so that a damaged file is opened and logged once and has length 0 from
  // then on.
  length_ = 0;
  try {
    length_ = static_cast<float>(AudioReader(App::Current().files, name).Length());
  } catch (const std::exception& error) {
    LogError(error.what());
  }
  return length_;
}

AudioSamples AudioSamples::Decode(const Files& files, const std::string& clipName) {
  AudioReader file(files, clipName);
  AudioSamples samples{file.channels, file.rate, {}};
  // The conversion cuts off fractions, and the 1 makes up for that: 1.5 s at 44100 in stereo give
  // room for 66151 * 2 = 132302 values. What stays unused is cut off after the loop.
  samples.values.resize(static_cast<size_t>(file.Length() * file.rate + 1) * file.channels);

  size_t count = 0;
  while (const size_t more = file.Read(std::span(samples.values).subspan(count))) count += more;
  samples.values.resize(count);
  return samples;
}
