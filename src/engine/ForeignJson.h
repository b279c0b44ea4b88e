#pragma once

#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/Describe.h"

// JSON that others have written, read by the descriptions that serve content. What nobody has
// described is skipped; numbers may come as texts, texts as numbers; an empty list may stand for an
// empty object, and null for anything empty. Throws a sentence that names `where` and the field.
template <class T>
void FromForeignJson(std::string_view text, const std::string& where, T& value);

// The fields without which a record can't be, in its .cpp:
//
//   DESCRIBE_RECORD(Order, id, price, note)
//   static const Required orderNeeds(Order::type, "id, price");
class Required {
 public:
  Required(const Type& record, std::string_view fields);
  static std::string_view FieldsOf(const Type& record);
};

class MissingField : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

void ReadForeignJson(
    std::string_view text, const std::string& where, void* value, void (*read)(Reader&, void*));

template <class T>
void FromForeignJson(std::string_view text, const std::string& where, T& value) {
  ReadForeignJson(
      text, where, &value, [](Reader& reader, void* to) { Read(reader, *static_cast<T*>(to)); });
}
