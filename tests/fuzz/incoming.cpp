// Feeds random bytes to everything that reads what a line brings, in pieces as a line cuts them.
// Memory errors, endless loops and growth end the program; broken input is only an exception.

#include <algorithm>
#include <cstdint>
#include <stdexcept>
#include <string_view>

#include "protocol/FrameReader.h"
#include "protocol/Messages.h"
#include "protocol/Upgrade.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static FrameReader reader;
  reader.Clear();
  if (size < 2) return 0;

  const bool upgraded = data[0] % 4;
  const size_t piece = data[1] + 1;
  std::string_view bytes(reinterpret_cast<const char*>(data) + 2, size - 2);
  try {
    while (!bytes.empty()) {
      const std::string_view next = bytes.substr(0, piece);
      bytes.remove_prefix(next.size());
      std::ranges::copy(next, reader.Space().begin());
      reader.Received(next.size());

      if (!upgraded) {
        if (const auto text = reader.TakeText()) {
          HttpRequest::Parse(*text);
          HttpResponse::Parse(*text);
        }
        continue;
      }
      while (const auto frame = reader.TakeFrame())
        TextForLog(*ParseMessage(frame->code, frame->payload));
    }
  } catch (const std::runtime_error&) {
  }
  return 0;
}
