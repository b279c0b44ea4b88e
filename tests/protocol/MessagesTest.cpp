/*
 * Pins down what both ends of the line must agree on: the codes of the messages, their bytes in
 * protobuf's wire format, and which input is refused. It also checks that the text made for logs
 * hides secret fields and still shows the others.
 */
#include "protocol/Messages.h"

#include <doctest/doctest.h>

using namespace std::string_literals;

TEST_CASE("a message's code is its place in the schema") {
  CHECK(CodeOf<messages::LoginRequest>() == 1);
  CHECK(CodeOf<messages::CurrentGardenResponse>() == 63);
  CHECK(CodeOf(messages::Ping()) == 91);
  CHECK(CodeOf<messages::AdHocConfig>() == 157);
  CHECK(CodeOf<messages::GameNoLongerSupportedNotification>() == 182);

  // Codes follow the order of the schema, so a message put in between would shift all codes after
  // it.
  CHECK(messages::Ping::descriptor()->file()->message_type_count() == 182);
  CHECK(messages::Ping::descriptor()->full_name() == "com.quorvale.solitaire.messages.Ping");
}

TEST_CASE("messages have the bytes that servers know") {
  messages::InitResponse wheels;
  wheels.add_wheelslevels(3);
  wheels.add_wheelslevels(7);
  // 0x72 is field 14 with a length (14 * 8 + 2), so both numbers share one tag and stand packed in
  // two bytes.
  CHECK(wheels.SerializeAsString() == "\x72\x02\x03\x07");

  messages::InitResponse payer;
  payer.set_ispayer(true);
  // The tag of field 16 is 128, which no longer fits into the seven bits of one varint byte and
  // takes two.
  CHECK(payer.SerializeAsString() == "\x80\x01\x01");

  messages::LoginResponse login;
  login.mutable_player();
  CHECK(login.SerializeAsString() == "\x0A\0"s);

  messages::BoosterCountNotification booster;
  booster.set_delta(-1);
  // A negative number is extended to 64 bits before it is written, so -1 takes ten bytes after the
  // tag.
  CHECK(booster.SerializeAsString() == "\x10\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\x01");
}

TEST_CASE("a newer server's message is read, without what this version doesn't know") {
  const int code = CodeOf<messages::InitResponse>();
  const auto message = ParseMessage(code, "\x32\x02hi\x70\x03\x70\x07");  // field 6, then unpacked
  CHECK(message->SerializeAsString() == "\x72\x02\x03\x07");

  const auto booster = ParseMessage(CodeOf<messages::BoosterCnt>(), "\x08\x07");
  CHECK(dynamic_cast<messages::BoosterCnt&>(*booster).boosterid() == 7);
}

TEST_CASE("what can't be a message is an error") {
  CHECK_THROWS(ParseMessage(0, ""));
  CHECK_THROWS(ParseMessage(183, ""));
  // The field announces five bytes, but the message ends there.
  CHECK_THROWS(ParseMessage(CodeOf<messages::LoginResponse>(), "\x0A\x05"));
}

TEST_CASE("no log shows what would open an account") {
  messages::LoginRequest login;
  login.set_id("secret");
  login.set_name("Anna");
  CHECK(TextForLog(login) == R"(LoginRequest {"id":"***","name":"Anna"})");

  messages::LoginResponse answer;
  answer.mutable_player()->set_authid("secret");
  answer.mutable_player()->set_id(5);
  // The player's id stays readable while the id of a LoginRequest is hidden, so the name of a
  // field alone doesn't decide. Protobuf's JSON writes 64-bit numbers as strings, hence "5" in
  // quotes.
  CHECK(TextForLog(answer) == R"(LoginResponse {"player":{"id":"5","authId":"***"}})");

  messages::VerifyReceiptRequest receipt;
  receipt.set_receipt("secret");
  receipt.set_transactionid("secret");
  receipt.set_itemid("coins1");
  CHECK(TextForLog(receipt).find("secret") == std::string::npos);
  CHECK(TextForLog(receipt).find("coins1") != std::string::npos);
}
