/*
 * Turns frames into bytes and back by shifting, so the result doesn't depend on the machine's byte
 * order. A receiver asks CanDecode() first, then calls Decode() and drops `read` bytes.
 */
#include "protocol/FrameCodec.h"

#include <stdexcept>

namespace FrameCodec {

std::string Encode(const Frame& frame) {
  const size_t total = FIXED_LENGTH + frame.payload.size();
  if (total > MAX_LENGTH) throw std::invalid_argument("frame payload too long");

  std::string bytes;
  bytes.reserve(total);
  bytes.resize(FIXED_LENGTH);
  // The code must fit into 12 bits, or it would spill into the length.
  PutBytes(bytes.data(), 0, static_cast<uint32_t>(total << 12) | frame.code);
  PutBytes(bytes.data(), 4, frame.sequenceNo);
  PutBytes(bytes.data(), 8, frame.requestNo);
  return bytes += frame.payload;
}

bool CanDecode(const char* buffer, size_t length) {
  // A stated length below 12 passes too, so that Decode() throws instead of the receiver waiting
  // for more.
  return length >= FIXED_LENGTH && length >= GetBytes(buffer, 0) >> 12;
}

Frame Decode(const char* buffer, size_t length, size_t& read) {
  read = 0;
  if (length < FIXED_LENGTH) return {};

  const uint32_t lengthAndCode = GetBytes(buffer, 0);
  // Otherwise the payload would end before it begins.
  if (lengthAndCode >> 12 < FIXED_LENGTH)
    throw std::runtime_error("A frame came that is shorter than its header");

  read = lengthAndCode >> 12;
  return {
      .code = static_cast<int32_t>(lengthAndCode & 0xFFF),
      .sequenceNo = static_cast<int32_t>(GetBytes(buffer, 4)),
      .requestNo = static_cast<int32_t>(GetBytes(buffer, 8)),
      .payload = std::string(buffer + FIXED_LENGTH, buffer + read),
  };
}

void PutBytes(char* buffer, size_t offset, uint32_t value) {
  for (int i = 0; i < 4; ++i) buffer[offset + i] = static_cast<char>(value >> (24 - 8 * i));
}

uint32_t GetBytes(const char* buffer, size_t offset) {
  uint32_t value = 0;
  // Without the cast, a negative char would set all the higher bits.
  for (int i = 0; i < 4; ++i) value = value << 8 | static_cast<uint8_t>(buffer[offset + i]);
  return value;
}

}  // namespace FrameCodec
