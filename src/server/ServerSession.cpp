#include "server/ServerSession.h"

#include "protocol/Wire.h"

void ServerSession::Send(int code, int requestNo, std::string payload) {
  const int sequenceNo = NextSequenceNo();
  std::string bytes = FrameCodec::Encode({code, sequenceNo, requestNo, std::move(payload)});
  sequenceNoGen = sequenceNo;
  if (wire && clientHasSpoken) wire->Send(bytes);

  constexpr size_t longestMemory = 200;
  sent.push_back({sequenceNo, std::move(bytes)});
  if (sent.size() > longestMemory) sent.pop_front();
}

bool ServerSession::ResumeAfter(int lastSeqReceived) {
  const int oldest = sent.empty() ? sequenceNoGen + 1 : sent.front().sequenceNo;
  if (lastSeqReceived < oldest - 1 || lastSeqReceived > sequenceNoGen) return false;

  resumeAfter = lastSeqReceived;
  return true;
}

void ServerSession::OnClientSpoke() {
  if (std::exchange(clientHasSpoken, true)) return;
  for (const SentFrame& frame : sent)
    if (frame.sequenceNo > resumeAfter) wire->Send(frame.bytes);
}
