#pragma once

#include <string>

// Whoever does something when a link has opened the game.
class IDeeplinkObserver {
 public:
  virtual ~IDeeplinkObserver() = default;
  virtual bool IsMatch(const std::string& url) const = 0;
  virtual void OnDeeplink(const std::string& url) = 0;
};
