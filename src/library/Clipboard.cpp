/*
 * Reads and writes the system clipboard's text through SDL.
 */
#include "library/Clipboard.h"

#include <SDL2/SDL_clipboard.h>
#include <SDL2/SDL_stdinc.h>

#include <memory>

std::string Clipboard::clipBoard() {
  // SDL allocates this text, so SDL_free must release it.
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? text.get() : "";
}

void Clipboard::SetClipBoard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }
