/*
 * Works with message types at run time, through protobuf's descriptors. A code is the type's place
 * in the schema file plus one, so reordering messages there changes the codes. Bytes and JSON both
 * start from an empty message made by ParseMessage(), and logging prints a masked copy.
 */
#include "protocol/Messages.h"

#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <iterator>
#include <stdexcept>

namespace {

using google::protobuf::FieldDescriptor;

bool IsCredential(const FieldDescriptor& field) {
  constexpr std::string_view names[] = {
      "authId", "auth_id", "auth_code", "signature", "salt", "receipt", "transactionId", "txId"};
  if (std::ranges::find(names, std::string_view(field.name())) != std::end(names)) return true;
  // A field called "id" counts only in the login request; elsewhere it stays readable.
  return field.containing_type() == messages::LoginRequest::descriptor() && field.name() == "id";
}

void MaskCredentials(Message& message) {
  const auto* reflection = message.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  // Only fields that are set are listed, so masking doesn't make an absent one appear.
  reflection->ListFields(message, &fields);

  for (const FieldDescriptor* field : fields) {
    if (IsCredential(*field)) {
      // SetString() demands a single string field, so a field with one of the names above must be
      // one.
      reflection->SetString(&message, field, "***");
    } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE && !field->is_repeated()) {
      MaskCredentials(*reflection->MutableMessage(&message, field));
    }
  }
}

}  // namespace

int CodeOf(const Message& message) { return message.GetDescriptor()->index() + 1; }

std::unique_ptr<Message> ParseMessage(int code, std::string_view payload) {
  const auto* schema = messages::LoginRequest::descriptor()->file();
  // message_type() needs a valid index, and the code may come from outside.
  if (code < 1 || code > schema->message_type_count())
    throw std::runtime_error("There is no message with code " + std::to_string(code));

  const auto* type = schema->message_type(code - 1);
  const Message* prototype =
      google::protobuf::MessageFactory::generated_factory()->GetPrototype(type);
  // The prototype belongs to the factory; New() makes an empty message that the caller owns.
  std::unique_ptr<Message> message(prototype->New());
  if (!message->ParseFromArray(payload.data(), static_cast<int>(payload.size())))
    throw std::runtime_error("A " + type->name() + " has come that can't be read");

  message->DiscardUnknownFields();
  return message;
}

std::unique_ptr<Message> ReadMessage(const std::string& name, const std::string& json) {
  const auto* type = messages::LoginRequest::descriptor()->file()->FindMessageTypeByName(name);
  if (!type) throw std::runtime_error("There is no message \"" + name + "\"");

  // An empty payload sets no field, which leaves a blank message for the JSON to fill.
  auto message = ParseMessage(type->index() + 1, "");
  const auto status = google::protobuf::util::JsonStringToMessage(json, message.get());
  // A field name that the type doesn't have fails here as well.
  if (!status.ok()) throw std::runtime_error(name + ": " + status.ToString());
  return message;
}

std::string TextForLog(const Message& message) {
  // The caller's message must keep its real values.
  std::unique_ptr<Message> masked(message.New());
  masked->CopyFrom(message);
  MaskCredentials(*masked);

  std::string json;
  const auto status = google::protobuf::util::MessageToJsonString(*masked, &json);
  return message.GetDescriptor()->name() + " " + (status.ok() ? json : status.ToString());
}
