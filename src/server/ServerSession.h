#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <utility>

#include "protocol/FrameCodec.h"

class Wire;

// A client as the server knows it. It outlives broken lines: the client comes back with the
// session's id, and both sides go on where they were.
class ServerSession : public std::enable_shared_from_this<ServerSession> {
 public:
  explicit ServerSession(std::string id) : id(std::move(id)) {}

  // An answer carries the number of its request, a push 0. Without a line it waits for the next.
  void Send(int code, int requestNo, std::string payload);
  int NextSequenceNo() const { return sequenceNoGen + 1; }

  const std::string id;
  int64_t playerId = 0;      // who has logged in, 0 before that
  bool saidGoodbye = false;  // when its line ends, nobody comes back to it

 private:
  friend class BottleServer;

  struct SentFrame {
    int sequenceNo;
    std::string bytes;
  };

  bool ResumeAfter(int lastSeqReceived);  // false when too much has been forgotten
  void OnClientSpoke();

  std::shared_ptr<Wire> wire;    // none while the client is away
  bool clientHasSpoken = false;  // on this wire: before that, nothing may be sent on it
  int resumeAfter = 0;           // what the client had when it came back
  int lastSeqHandled = 0;
  int sequenceNoGen = 0;
  std::deque<SentFrame> sent;  // the newest, for a client that missed them
  size_t sentBytes = 0;        // their length
  double awaySince = 0;        // seconds on the server's clock
};
