#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

// One message on its way between the game and its server.
struct Frame {
  int32_t code = 0;        // which message: CodeOf() in protocol/Messages.h
  int32_t sequenceNo = 0;  // each side numbers its own frames 1, 2, 3, …
  int32_t requestNo = 0;   // an answer carries the number of its request; 0 expects no answer
  std::string payload;     // the encoded message
};

// A frame as bytes: three big-endian words, then the payload.
//
//   length (20 bits, the whole frame) and code (12 bits) | sequenceNo | requestNo | payload …
//
// So `Ping` (code 91) as frame 9 and request 7 is 00 00 C0 5B  00 00 00 09  00 00 00 07.
namespace FrameCodec {

constexpr size_t FIXED_LENGTH = 12;      // a frame without payload
constexpr size_t MAX_LENGTH = 0xF'FFFF;  // what 20 bits can say

std::string Encode(const Frame& frame);  // throws when the payload is too long

bool CanDecode(const char* buffer, size_t length);  // whether a whole frame stands in front

// The frame in front of `buffer`, once CanDecode() says that it is there; `read` is its length.
// Throws when the bytes can't be a frame: the line is of no use then.
Frame Decode(const char* buffer, size_t length, size_t& read);

void PutBytes(char* buffer, size_t offset, uint32_t value);
uint32_t GetBytes(const char* buffer, size_t offset);

}  // namespace FrameCodec
