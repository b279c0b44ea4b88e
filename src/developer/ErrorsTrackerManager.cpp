/*
 * Counts log entries of level Error and Exception as they arrive, and at intervals of more than
 * five real seconds sets a count above zero back and logs that.
 */
#include "developer/ErrorsTrackerManager.h"

#include "engine/App.h"

DESCRIBE(ErrorsTrackerManager)

void ErrorsTrackerManager::Init() {
  errorsPendingToBeTracked = 0;
  listening = App::Current().logger->Listen([this](const LogEntry& entry) {
    const bool isError = entry.level == LogLevel::Error || entry.level == LogLevel::Exception;
    if (isError) ++errorsPendingToBeTracked;
  });
}

void ErrorsTrackerManager::Update() {
  constexpr double TRACKS_INTERVAL = 5;  // seconds
  if (App::Current().realNow <= lastTrackTime + TRACKS_INTERVAL) return;
  // The interval starts anew even when nothing was counted.
  lastTrackTime = App::Current().realNow;
  if (errorsPendingToBeTracked > 0) Track();
}

void ErrorsTrackerManager::Track() {
  errorsPendingToBeTracked = 0;
  Log("successfully tracked");
}
