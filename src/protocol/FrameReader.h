#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "protocol/FrameCodec.h"

// What has come over a line, in pieces of any size: first the text of the upgrade, then frames.
class FrameReader {
 public:
  std::span<char> Space();      // where the next bytes go; empty when one text has filled it all
  void Received(size_t count);  // so many have come there

  std::optional<std::string> TakeText();  // up to the first empty line, without it
  std::optional<Frame> TakeFrame();       // throws when the bytes can't be a frame

  void Clear();

 private:
  std::vector<char> buffer;  // grows with what comes, up to the longest frame
  size_t begin = 0;
  size_t end = 0;
};
