/*
 * Collects messages under a lock until they are taken all at once; after closing, new ones are
 * dropped.
 */
#include "engine/Inbox.h"

#include <utility>

void Inbox::Post(std::function<void()> message) {
  std::lock_guard lock(mutex_);
  if (open_) messages_.push_back(std::move(message));
}

std::vector<std::function<void()>> Inbox::TakeAll() {
  std::lock_guard lock(mutex_);
  // Leaves an empty list behind, so the caller can run the messages without the lock.
  return std::exchange(messages_, {});
}

void Inbox::Close() {
  std::vector<std::function<void()>> undelivered;  // what they hold goes after the lock
  std::lock_guard lock(mutex_);
  open_ = false;
  undelivered.swap(messages_);
}
