#pragma once

#include <functional>
#include <mutex>
#include <vector>

// How another thread hands something to the game: its messages run at the start of the next frame.
// It may outlive its App; then nothing is delivered.
class Inbox {
 public:
  void Post(std::function<void()> message);

  std::vector<std::function<void()>> TakeAll();
  void Close();

 private:
  std::mutex mutex_;
  std::vector<std::function<void()>> messages_;
  bool open_ = true;
};
