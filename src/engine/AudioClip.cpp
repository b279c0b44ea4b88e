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

// An open Ogg file in memory.
class VorbisFile {
 public:
  VorbisFile(const Files& files, const std::string& clipName) : name_(FileOf(clipName)) {
    std::optional<std::string> bytes = files.Read(name_);
    if (!bytes) throw std::runtime_error("There is no " + name_ + " in the content");
    bytes_ = std::move(*bytes);
    const ov_callbacks callbacks{ReadBytes, Seek, nullptr, Tell};
    if (ov_open_callbacks(this, &file_, nullptr, 0, callbacks) != 0) ThrowDamaged();
    const vorbis_info& info = *ov_info(&file_, -1);
    if (info.channels > 2) {
      ov_clear(&file_);
      throw std::runtime_error(name_ + " has more than two channels");
    }
    channels = info.channels;
    rate = static_cast<int>(info.rate);
  }
  VorbisFile(const VorbisFile&) = delete;
  ~VorbisFile() { ov_clear(&file_); }

  double Length() { return ov_time_total(&file_, -1); }

  size_t Read(std::span<int16_t> values) {
    int section = 0;
    constexpr int littleEndian = 0, bytesAValue = 2, isSigned = 1;
    const long count = ov_read(&file_, reinterpret_cast<char*>(values.data()),
        static_cast<int>(values.size_bytes()), littleEndian, bytesAValue, isSigned, &section);
    if (count < 0) ThrowDamaged();
    return count / bytesAValue;
  }

  int channels = 0, rate = 0;

 private:
  [[noreturn]] void ThrowDamaged() { throw std::runtime_error(name_ + " is no whole Ogg file"); }

  static size_t ReadBytes(void* to, size_t size, size_t count, void* source) {
    auto& self = *static_cast<VorbisFile*>(source);
    const size_t wanted = std::min(size * count, self.bytes_.size() - self.position_);
    std::memcpy(to, self.bytes_.data() + self.position_, wanted);
    self.position_ += wanted;
    return size ? wanted / size : 0;
  }

  static int Seek(void* source, ogg_int64_t offset, int whence) {
    auto& self = *static_cast<VorbisFile*>(source);
    const ogg_int64_t size = static_cast<ogg_int64_t>(self.bytes_.size());
    const ogg_int64_t from = whence == SEEK_SET ? 0 : whence == SEEK_END ? size : self.position_;
    if (from + offset < 0 || from + offset > size) return -1;
    self.position_ = from + offset;
    return 0;
  }

  static long Tell(void* source) {
    return static_cast<long>(static_cast<VorbisFile*>(source)->position_);
  }

  std::string name_, bytes_;
  size_t position_ = 0;
  OggVorbis_File file_{};
};

}  // namespace

bool AudioClip::Exists(const std::string& name) {
  return App::Current().files.Exists(FileOf(name));
}

std::unique_ptr<AudioClip> AudioClip::Load(const std::string& name) {
  if (!Exists(name)) throw std::runtime_error("There is no " + FileOf(name) + " in the content");
  return std::make_unique<AudioClip>();
}

float AudioClip::Length() const {
  if (length_ >= 0) return length_;
  length_ = 0;
  try {
    length_ = static_cast<float>(VorbisFile(App::Current().files, name).Length());
  } catch (const std::exception& error) {
    LogError(error.what());
  }
  return length_;
}

AudioSamples AudioSamples::Decode(const Files& files, const std::string& clipName) {
  VorbisFile file(files, clipName);
  AudioSamples samples{file.channels, file.rate, {}};
  samples.values.resize(static_cast<size_t>(file.Length() * file.rate + 1) * file.channels);

  size_t count = 0;
  while (const size_t more = file.Read(std::span(samples.values).subspan(count))) count += more;
  samples.values.resize(count);
  return samples;
}
