// Logs in at a game server on this machine and prints its first answers: the quickest way to see
// whether a server speaks. Runs until it is stopped.

#include <chrono>
#include <cstdio>
#include <thread>

#include "net/transport/ZiviveVidazu.h"
#include "protocol/Messages.h"

namespace {

int getMsgCode(const google::protobuf::Descriptor& descriptor) { return descriptor.index() + 1; }

// Reads the next frame, if one has come, as what is expected now: any other message as far as it
// fits.
template <typename Expected>
bool Receive(ZiviveVidazu& bottle, bool prints) {
  std::this_thread::sleep_for(std::chrono::milliseconds(10));
  const auto frame = bottle.PollNextFrame();
  if (!frame) return false;

  Expected message;
  message.ParseFromString(frame->payload);
  if (prints) std::puts(TextForLog(message).c_str());
  return true;
}

bool Update(ZiviveVidazu& bottle) { return Receive<messages::LoginResponse>(bottle, true); }
bool Update2(ZiviveVidazu& bottle) { return Receive<messages::DailyDealResponse>(bottle, true); }
bool Update3(ZiviveVidazu& bottle) { return Receive<messages::TranslationResponse>(bottle, false); }

messages::LoginRequest TestLogin() {
  messages::LoginRequest login;
  login.set_id("0A1B2C3D4E5F60718293A4B5C6D7E8F9A0B1C2D3E4F5061728394A5B6C7D8E9F");
  login.set_name("Player#2");
  login.set_gameid("2");
  login.set_os("123");
  login.set_ostype("IOS");
  login.mutable_device()->set_devicemodel("sth");
  login.mutable_device()->set_graphicsmemorysize(1);
  login.mutable_device()->set_deviceuniqueidentifier("1");
  login.mutable_device()->set_graphicsshaderlevel(1);
  login.mutable_device()->set_processorcount(5);
  return login;
}

}  // namespace

int main() {
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // whoever reads along sees each answer at once
  NetworkLoop loop;
  ZiviveVidazu bottle(loop, {.host = "127.0.0.1", .port = 8730, .encrypted = false});
  bottle.Start();
  const messages::LoginRequest login = TestLogin();
  bottle.SendRequest(getMsgCode(*login.descriptor()), 42, login.SerializeAsString());

  while (!Update(bottle)) continue;
  while (!Update2(bottle)) continue;
  while (!Update3(bottle)) continue;
  while (true) std::this_thread::sleep_for(std::chrono::hours(1));
}
