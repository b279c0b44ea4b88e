/*
 * Hands an address to the player's browser or mail program, and escapes text that is to stand in
 * one. OpenWebPage first logs the address, cut at the question mark if it tells who plays, then
 * compares its beginning with the allowed ones, and only after that gives it to SDL.
 */
#include "engine/WebPage.h"

#include <SDL2/SDL_error.h>
#include <SDL2/SDL_misc.h>
#include <SDL2/SDL_video.h>

#include <algorithm>
#include <cctype>

#include "engine/Log.h"

namespace {

constexpr std::string_view allowedBeginnings[] = {"https://", "http://", "mailto:"};

// Tests, photographs and bots have no window, and nobody who would read a page.
bool IsSeen() {
  const char* driver = SDL_GetCurrentVideoDriver();
  return driver && driver != std::string_view("offscreen");
}

}  // namespace

void OpenWebPage(const std::string& address, bool tellsWhoPlays) {
  const std::string logged = tellsWhoPlays ? address.substr(0, address.find('?')) : address;
  Log("opening link: " + logged);
  const auto begins = [&](std::string_view beginning) { return address.starts_with(beginning); };
  if (std::ranges::none_of(allowedBeginnings, begins)) {
    return LogWarning("\"" + logged + "\" is no web page");
  }
  if (IsSeen() && SDL_OpenURL(address.c_str()) != 0) LogWarning(logged + ": " + SDL_GetError());
}

std::string EscapedForAddress(std::string_view text, std::string_view allowed) {
  constexpr std::string_view hexDigits = "0123456789ABCDEF";
  std::string escaped;
  for (const char letter : text) {
    const auto byte = static_cast<unsigned char>(letter);
    // Bytes from 128 on count as no letters, so each byte of a UTF-8 sign is escaped by itself:
    // "é" becomes "%C3%A9".
    if ((byte < 128 && std::isalnum(byte)) || allowed.find(letter) != allowed.npos) {
      escaped += letter;
    } else {
      escaped += {'%', hexDigits[byte >> 4], hexDigits[byte & 15]};
    }
  }
  return escaped;
}
