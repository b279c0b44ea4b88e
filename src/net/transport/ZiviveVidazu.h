#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "net/transport/BottleConnection.h"
#include "protocol/FrameCodec.h"

// The game's line to its server. It survives what happens to phones: a broken line is built up
// again, the server's session is taken up where it was, and the last frames are sent once more,
// with their old numbers, so that the server can skip what it has. Only when that fails for about
// a minute, or the server has forgotten the session, does the client end in ERROR; it is then
// replaced by a new one, which begins with a login.
//
// It belongs to one thread, the game's. Nothing here waits for the network.
class ZiviveVidazu {
 public:
  enum class State { IDLE, CONNECTING, CONNECTED, ERROR };

  static constexpr NetworkLoop::Milliseconds HTTP_TIMEOUT{10'000};     // for the upgrade
  static constexpr NetworkLoop::Milliseconds REQUEST_TIMEOUT{30'000};  // for an answer
  static constexpr NetworkLoop::Milliseconds RETRY_SLEEP{1'000};       // longer by this each time
  static constexpr int MAX_RETRIES = 10;
  static constexpr int DEFAULT_OUTPUT_BUFFER_SIZE = 2;

  // `outputBufferSize` frames are kept to be sent again. They also hold what is sent while there
  // is no line: of more, only the newest arrive.
  ZiviveVidazu(
      NetworkLoop& loop, Endpoint endpoint, int outputBufferSize = DEFAULT_OUTPUT_BUFFER_SIZE);
  virtual ~ZiviveVidazu();

  void Start();  // once
  State GetState() const;

  // Throws when the payload is too long; nothing is sent then. `requestNo` is never 0.
  void SendRequest(int code, int requestNo, std::string payload);
  void SendNotification(int code, std::string payload);

  std::optional<Frame> PollNextFrame();  // the oldest frame that has come, also after an ERROR

  void Dispose();  // what was just sent still leaves, if it can within a second

  std::string GetLastFailure() const;  // what went wrong last, for the log

 protected:
  virtual std::vector<std::pair<std::string, std::string>> GetExtraHeaders();  // for the upgrade

 private:
  class Line;  // everything that lives on the network loop

  void Send(int code, int requestNo, std::string payload);

  NetworkLoop& loop;
  std::shared_ptr<Line> line;
  int sequenceNoGen = 0;
  bool disposed = false;
};
