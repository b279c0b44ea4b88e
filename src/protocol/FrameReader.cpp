/*
 * Collects bytes in one buffer, where `begin` to `end` is what nobody has taken yet. The caller
 * fills Space(), reports the count to Received(), and takes texts or frames until nothing comes.
 */
#include "protocol/FrameReader.h"

#include <algorithm>
#include <string_view>

std::span<char> FrameReader::Space() {
  // Moving the rest to the front makes earlier spans and pointers stale.
  std::copy(buffer.begin() + begin, buffer.begin() + end, buffer.begin());
  end -= begin;
  begin = 0;

  // Most never say much, and whoever only connects shall not cost much.
  constexpr size_t smallest = 8 * 1024;
  // Grows from 0 to 8192, then doubles up to MAX_LENGTH.
  if (end == buffer.size())
    buffer.resize(std::clamp(2 * buffer.size(), smallest, FrameCodec::MAX_LENGTH));
  return std::span(buffer).subspan(end);
}

void FrameReader::Received(size_t count) { end += count; }

std::optional<std::string> FrameReader::TakeText() {
  constexpr std::string_view emptyLine = "\r\n\r\n";
  const std::string_view received(buffer.data() + begin, end - begin);
  const size_t length = received.find(emptyLine);
  if (length == std::string_view::npos) return std::nullopt;

  begin += length + emptyLine.size();
  return std::string(received.substr(0, length));
}

std::optional<Frame> FrameReader::TakeFrame() {
  const char* received = buffer.data() + begin;
  if (!FrameCodec::CanDecode(received, end - begin)) return std::nullopt;

  size_t read = 0;
  Frame frame = FrameCodec::Decode(received, end - begin, read);
  // Only a decoded frame is consumed; after a throw, `begin` stands where it was.
  begin += read;
  return frame;
}

void FrameReader::Clear() { begin = end = 0; }
