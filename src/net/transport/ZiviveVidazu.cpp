/*
 * Carries frames between the game's thread and a Line on the network loop. Send() encodes a frame
 * into the outbox and posts TakeOutbox(), which sends it and keeps a copy in outputQueue; what
 * arrives goes through FrameReader into inputQueue, where PollNextFrame() finds it. A Line
 * connects, sends an HTTP upgrade and then reads frames until something breaks. RetryOrFail() then
 * starts over with a new connection and the same session, while Fail() ends the line for good. One
 * timer serves the upgrade, the answers and the pause between attempts, since these phases never
 * overlap.
 */
#include "net/transport/ZiviveVidazu.h"

#include <algorithm>
#include <atomic>
#include <deque>
#include <mutex>
#include <utility>

#include "protocol/FrameReader.h"
#include "protocol/Upgrade.h"

class ZiviveVidazu::Line : public std::enable_shared_from_this<Line> {
 public:
  struct SentFrame {
    int requestNo;
    std::string bytes;
    // An answered frame stays in outputQueue until newer ones push it out; this keeps
    // OnRequestTimeout() from counting it.
    bool answered = false;
  };

  // The connection is built from the member endpoint, as the parameter has been moved from by
  // then.
  Line(NetworkLoop& loop, Endpoint endpoint, int outputBufferSize)
      : loop(loop),
        endpoint(std::move(endpoint)),
        outputBufferSize(outputBufferSize),
        connection(std::make_shared<BottleConnection>(loop, this->endpoint)) {}

  void Connect();
  void TakeOutbox();
  void Dispose();

  // Between the threads.
  std::atomic<State> state = State::IDLE;
  // Guards outbox, inputQueue and lastFailure, which both threads touch. The state is atomic and
  // needs no lock.
  std::mutex mutex;
  std::vector<SentFrame> outbox;
  std::deque<Frame> inputQueue;
  std::string lastFailure;

  std::vector<std::pair<std::string, std::string>> extraHeaders;  // settled before Connect()

 private:
  void SendUpgrade();
  void ReadUpgradeAnswer();
  void OnUpgradeAnswer(const std::string& text);
  void OnConnected();
  void ReadFrames();
  void TakeFrames();
  void OnFrame(const Frame& frame);
  void AwaitAnswers();
  void OnRequestTimeout();
  void RetryOrFail(const std::string& reason);
  void Fail(const std::string& reason);

  NetworkLoop& loop;
  const Endpoint endpoint;
  const size_t outputBufferSize;

  std::shared_ptr<BottleConnection> connection;
  FrameReader reader;
  std::string session;  // the server's name for it, "" before the first upgrade
  int lastSeqReceived = 0;
  int retry = 0;  // attempts that failed in a row
  // Counts requests without an answer, including those that outputQueue has already dropped.
  int inFlightRequests = 0;
  std::deque<SentFrame> outputQueue;
  NetworkLoop::Timer timer;  // for the upgrade, an answer or the next attempt
};

void ZiviveVidazu::Line::Connect() {
  state = State::CONNECTING;
  connection->Connect([this](const std::string& error) {
    if (!error.empty()) return RetryOrFail(error);
    SendUpgrade();
  });
}

void ZiviveVidazu::Line::SendUpgrade() {
  HttpRequest request("GET", endpoint.path);
  request.setHeader("host", endpoint.host);
  request.setHeader("connection", "upgrade");
  request.setHeader("upgrade", "bottle");
  // The first upgrade has no session to name. Later ones tell the server which session to resume
  // and the last frame that arrived.
  if (!session.empty()) {
    request.setHeader("bottle-session", session);
    request.setHeader("bottle-last-seq-received", std::to_string(lastSeqReceived));
  }
  for (const auto& [name, value] : extraHeaders) request.setHeader(name, value);

  connection->Send(request.FormatString());
  timer = loop.After(HTTP_TIMEOUT, [this] { RetryOrFail("The server didn't answer the upgrade"); });
  ReadUpgradeAnswer();
}

void ZiviveVidazu::Line::ReadUpgradeAnswer() {
  // The callback owns a share of the Line, which keeps it alive while a read is pending.
  connection->Read(reader.Space(), [self = shared_from_this()](size_t count) {
    if (count == 0) return self->RetryOrFail("The line broke during the upgrade");

    self->reader.Received(count);
    if (const auto text = self->reader.TakeText()) return self->OnUpgradeAnswer(*text);
    self->ReadUpgradeAnswer();
  });
}

void ZiviveVidazu::Line::OnUpgradeAnswer(const std::string& text) {
  const auto answer = HttpResponse::Parse(text);
  if (!answer) return RetryOrFail("The server's answer to the upgrade can't be read");
  if (answer->responseLine == "HTTP/1.1 400 Bad Request")
    return Fail("The server doesn't know this session any more");

  const auto newSession = answer->getHeader("bottle-session");
  const bool upgraded = answer->responseLine == "HTTP/1.1 101 Switching Protocols" &&
                        answer->getHeader("connection") == "upgrade" &&
                        answer->getHeader("upgrade") == "bottle" && newSession;
  if (!upgraded) return;  // a server that is busy or starting: the time-out tries again

  // Any name is accepted the first time. After that a different one means that the numbers kept
  // here belong to a session the server no longer continues.
  if (!session.empty() && session != *newSession)
    return Fail("The server has begun another session");
  session = *newSession;
  OnConnected();
}

void ZiviveVidazu::Line::OnConnected() {
  timer.Cancel();
  retry = 0;
  state = State::CONNECTED;
  // Sends the whole queue, answered frames too, since the bytes already contain their sequence
  // numbers. Frames that TakeOutbox() put there while there was no line leave here for the first
  // time.
  for (const SentFrame& frame : outputQueue) connection->Send(frame.bytes);
  AwaitAnswers();
  TakeFrames();  // some may have come right behind the upgrade
}

void ZiviveVidazu::Line::ReadFrames() {
  connection->Read(reader.Space(), [self = shared_from_this()](size_t count) {
    if (count == 0) return self->RetryOrFail("The line broke");

    self->reader.Received(count);
    self->TakeFrames();
  });
}

void ZiviveVidazu::Line::TakeFrames() {
  std::vector<Frame> frames;
  std::string broken;
  // Frames that were complete before the broken one are kept and still reach the game.
  try {
    while (auto frame = reader.TakeFrame()) frames.push_back(std::move(*frame));
  } catch (const std::runtime_error& error) {
    broken = error.what();
  }
  // Must come before the move below, which empties the frames.
  for (const Frame& frame : frames) OnFrame(frame);
  {
    std::lock_guard lock(mutex);
    std::ranges::move(frames, std::back_inserter(inputQueue));
  }

  if (inFlightRequests < 0) return Fail("The server answered a request that nobody had sent");
  // Only the last outstanding answer stops the timer; earlier ones neither stop nor extend it.
  if (inFlightRequests == 0) timer.Cancel();
  if (!broken.empty()) return RetryOrFail(broken);
  ReadFrames();
}

void ZiviveVidazu::Line::OnFrame(const Frame& frame) {
  lastSeqReceived = frame.sequenceNo;
  if (frame.requestNo == 0) return;

  --inFlightRequests;
  const auto request = std::ranges::find(outputQueue, frame.requestNo, &SentFrame::requestNo);
  if (request != outputQueue.end()) request->answered = true;
}

void ZiviveVidazu::Line::TakeOutbox() {
  std::vector<SentFrame> frames;
  {
    std::lock_guard lock(mutex);
    frames.swap(outbox);
  }
  if (state == State::ERROR) return;

  for (SentFrame& frame : frames) {
    // Counted even without a line, because OnConnected() will send the frame and then wait for its
    // answer.
    if (frame.requestNo != 0) ++inFlightRequests;
    if (state == State::CONNECTED) connection->Send(frame.bytes);
    outputQueue.push_back(std::move(frame));
    // With a size of 2, frames 5, 6 and 7 sent while connecting leave 6 and 7.
    if (outputQueue.size() > outputBufferSize) outputQueue.pop_front();
  }
  if (state == State::CONNECTED) AwaitAnswers();
}

void ZiviveVidazu::Line::AwaitAnswers() {
  // Replaces a running timer, so the time counts from the latest sending, not from the oldest
  // request.
  if (inFlightRequests > 0) timer = loop.After(REQUEST_TIMEOUT, [this] { OnRequestTimeout(); });
}

void ZiviveVidazu::Line::OnRequestTimeout() {
  const auto canBeSentAgain = std::ranges::count_if(
      outputQueue, [](const SentFrame& frame) { return frame.requestNo != 0 && !frame.answered; });
  // With three requests in flight and a queue of two, at most 2 can be repeated. 2 < 3, so a new
  // connection couldn't bring the third answer.
  if (canBeSentAgain < inFlightRequests)
    return Fail("No answer came to a request that is too old to be sent again");
  RetryOrFail("No answer came in time");
}

void ZiviveVidazu::Line::RetryOrFail(const std::string& reason) {
  // Ten failures in a row are followed by pauses of 1, 2 and so on up to 10 seconds, 55 in all;
  // the eleventh ends the line. OnConnected() sets the count back to 0.
  if (++retry > MAX_RETRIES) return Fail(reason);

  {
    std::lock_guard lock(mutex);
    lastFailure = reason;
  }
  state = State::CONNECTING;
  connection->Dispose();
  // Half a frame from the old connection must not be joined to the first bytes of the new one.
  reader.Clear();
  timer = loop.After(retry * RETRY_SLEEP, [this] {
    connection = std::make_shared<BottleConnection>(loop, endpoint);
    Connect();
  });
}

void ZiviveVidazu::Line::Fail(const std::string& reason) {
  {
    std::lock_guard lock(mutex);
    // Written before the state, so that whoever sees ERROR also finds its reason.
    lastFailure = reason;
  }
  state = State::ERROR;
  timer.Cancel();
  connection->Dispose();
  outputQueue.clear();
}

void ZiviveVidazu::Line::Dispose() {
  state = State::ERROR;
  connection->DisposeAfterSend();
  timer.Cancel();
  outputQueue.clear();
}

ZiviveVidazu::ZiviveVidazu(NetworkLoop& loop, Endpoint endpoint, int outputBufferSize)
    : loop(loop), line(std::make_shared<Line>(loop, std::move(endpoint), outputBufferSize)) {}

ZiviveVidazu::~ZiviveVidazu() { Dispose(); }

void ZiviveVidazu::Start() {
  if (GetState() != State::IDLE) throw std::logic_error("A client starts only once");

  // Set here and not only on the loop, so that a second Start() throws at once.
  line->state = State::CONNECTING;
  // Asked for here because a virtual call in the constructor wouldn't reach a derived class.
  line->extraHeaders = GetExtraHeaders();
  loop.Post([line = line] { line->Connect(); });
}

ZiviveVidazu::State ZiviveVidazu::GetState() const {
  return disposed ? State::ERROR : line->state.load();
}

void ZiviveVidazu::SendRequest(int code, int requestNo, std::string payload) {
  Send(code, requestNo, std::move(payload));
}

void ZiviveVidazu::SendNotification(int code, std::string payload) {
  Send(code, 0, std::move(payload));
}

void ZiviveVidazu::Send(int code, int requestNo, std::string payload) {
  // Encode() may throw; the number is used up only afterwards, so a refused frame leaves no gap.
  std::string bytes = FrameCodec::Encode({code, sequenceNoGen + 1, requestNo, std::move(payload)});
  ++sequenceNoGen;

  std::lock_guard lock(line->mutex);
  // One TakeOutbox() fetches all that has gathered, so only the first frame posts it. The lock
  // makes it wait until the frame is in.
  if (line->outbox.empty()) loop.Post([line = line] { line->TakeOutbox(); });
  line->outbox.push_back({requestNo, std::move(bytes)});
}

std::optional<Frame> ZiviveVidazu::PollNextFrame() {
  std::lock_guard lock(line->mutex);
  if (line->inputQueue.empty()) return std::nullopt;

  Frame frame = std::move(line->inputQueue.front());
  line->inputQueue.pop_front();
  return frame;
}

void ZiviveVidazu::Dispose() {
  if (std::exchange(disposed, true)) return;
  // Posted work is done in order, so an earlier TakeOutbox() still sends its frames. The captured
  // pointer keeps the Line alive after this object is gone.
  loop.Post([line = line] { line->Dispose(); });
}

std::string ZiviveVidazu::GetLastFailure() const {
  std::lock_guard lock(line->mutex);
  return line->lastFailure;
}

std::vector<std::pair<std::string, std::string>> ZiviveVidazu::GetExtraHeaders() { return {}; }
