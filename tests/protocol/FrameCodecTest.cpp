/*
 * Checks the bytes of single frames and then how a reader puts frames together from a stream that
 * arrives in arbitrary pieces. Bytes go into the space that the reader offers, are reported as
 * received, and come out as text up to the upgrade's end and as frames after it.
 */
#include "protocol/FrameCodec.h"

#include <doctest/doctest.h>

#include <algorithm>
#include <string>

#include "protocol/FrameReader.h"

using namespace std::string_literals;

// Copies as much as fits into the reader's current space and repeats with the rest, so the bytes
// may be longer than one space. A reader without space fails the test here, since the loop could
// not advance.
static void Receive(FrameReader& reader, std::string_view bytes) {
  while (!bytes.empty()) {
    const std::span<char> space = reader.Space();
    REQUIRE(!space.empty());
    const std::string_view next = bytes.substr(0, space.size());
    std::ranges::copy(next, space.begin());
    reader.Received(next.size());
    bytes.remove_prefix(next.size());
  }
}

TEST_CASE("a frame is three big-endian words and its payload") {
  // The first word holds the whole length above the lowest 12 bits and the code in them: 12 * 4096
  // + 91 is 0xC05B.
  CHECK(FrameCodec::Encode({91, 9, 7, ""}) == "\0\0\xC0\x5B\0\0\0\x09\0\0\0\x07"s);

  const std::string bytes = FrameCodec::Encode({4095, -1, 0x01020304, "payload"});
  size_t read = 0;
  const Frame frame = FrameCodec::Decode(bytes.data(), bytes.size(), read);
  CHECK(read == bytes.size());
  CHECK(frame.code == 4095);
  CHECK(frame.sequenceNo == -1);
  CHECK(frame.requestNo == 0x01020304);
  CHECK(frame.payload == "payload");
}

TEST_CASE("the longest payload fits into the reader, one byte more is refused") {
  // With the 12 bytes of the header this makes 1,048,575, the largest number that 20 bits of
  // length can hold.
  const std::string longest(1'048'563, 'x');
  FrameReader reader;
  Receive(reader, FrameCodec::Encode({1, 1, 1, longest}));
  CHECK(reader.TakeFrame()->payload == longest);

  CHECK_THROWS_WITH(FrameCodec::Encode({1, 1, 1, longest + "x"}), "frame payload too long");
}

TEST_CASE("frames come out whole and in order, wherever the line cuts them") {
  std::string bytes = "HTTP/1.1 101 Switching Protocols\r\nupgrade: bottle\r\n\r\n";
  for (int i = 1; i <= 3; ++i) bytes += FrameCodec::Encode({i, i, 0, std::string(i * 5, 'a')});

  for (size_t piece = 1; piece <= bytes.size(); ++piece) {
    CAPTURE(piece);
    FrameReader reader;
    std::string seen;
    for (size_t at = 0; at < bytes.size(); at += piece) {
      Receive(reader, std::string_view(bytes).substr(at, piece));
      if (seen.empty()) {
        // Frames may only be taken once the text before them is complete, so small pieces go round
        // several times first.
        if (!reader.TakeText()) continue;
        seen = "upgrade";
      }
      while (const auto frame = reader.TakeFrame())
        seen += " " + std::to_string(frame->code) + ":" + std::to_string(frame->payload.size());
    }
    CHECK(seen == "upgrade 1:5 2:10 3:15");
  }
}

TEST_CASE("a frame shorter than its header is an error, not an endless loop") {
  FrameReader reader;
  // 0xB05B gives a length of 11, one less than the header itself.
  Receive(reader, "\0\0\xB0\x5B\0\0\0\x09\0\0\0\x07"s);
  CHECK_THROWS(reader.TakeFrame());
}
