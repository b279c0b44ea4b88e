/*
 * Asks SDL for the preferred locales and translates the first one into a language of the game.
 */
#include "model/DeviceLanguage.h"

#include <SDL2/SDL_locale.h>
#include <SDL2/SDL_stdinc.h>

#include <memory>
#include <string>

rules::LanguageId DeviceLanguage() {
  // SDL allocates the list, so SDL_free releases it on every return.
  const std::unique_ptr<SDL_Locale, void (*)(void*)> preferred(SDL_GetPreferredLocales(), SDL_free);
  if (!preferred || !preferred->language) return rules::LanguageId::Unknown;
  std::string locale = preferred->language;
  // "en" with country "US" becomes "en-US"; without a country the language stands alone.
  if (preferred->country) locale = locale + "-" + preferred->country;
  return rules::LanguageOfLocale(locale);
}
