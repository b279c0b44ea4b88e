#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "protocol/MessageTypes.h"
#include "protocol/Messages.pb.h"

// Every message of the game and its server. This header is large: include it in a .cpp. For a
// header that names messages, protocol/MessageTypes.h is enough.

// What a frame carries to say which message it holds: the message's place in Messages.proto.
int CodeOf(const Message& message);

template <typename T>
int CodeOf() {
  return T::descriptor()->index() + 1;
}

// Fields that this version doesn't know are dropped. Throws when there is no such message
// or the payload is broken.
std::unique_ptr<Message> ParseMessage(int code, std::string_view payload);

// A message as developers write it: "SetNameNotification", {"name": "Anna"}. Throws when it is
// none.
std::unique_ptr<Message> ReadMessage(const std::string& name, const std::string& json);

// The message's name and its fields as JSON, for people. Whatever would let a reader take over an
// account or a payment reads "***".
std::string TextForLog(const Message& message);
