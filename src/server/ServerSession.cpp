#include "server/ServerSession.h"

#include "protocol/Wire.h"

void ServerSession::Send(int code, int requestNo, std::string payload) {
  const int sequenceNo = NextSequenceNo();
  std::string bytes = FrameCodec::Encode({code, sequenceNo, requestNo, std::move(payload)});
  sequenceNoGen = sequenceNo;
  if (wire && clientHasSpoken) wire->Send(bytes);

  // The whole start of a game fits, with its documents.
  constexpr size_t mostFrames = 200;
  constexpr size_t mostBytes = 4 * FrameCodec::MAX_LENGTH;
  sentBytes += bytes.size();
  sent.push_back({sequenceNo, std::move(bytes)});
  while (sent.size() > mostFrames || sentBytes > mostBytes) {
    sentBytes -= sent.front().bytes.size();
    sent.pop_front();
  }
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
