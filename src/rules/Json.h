#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace rules {

// What stands in a JSON text, each value with the text form that settings keep of it: 1.0 is "1",
// true is "True".
struct Json {
  enum class Kind { Null, Text, Whole, Fraction, Bool, List, Object };

  Kind kind = Kind::Null;
  std::string key;  // in the object that it is a member of
  std::string text;
  std::vector<Json> members;  // of an object or a list
};

enum class DoubleKeys { Refuse, LastWins };

// Comments are skipped. Throws std::runtime_error that says what is wrong, and where.
Json ParseJson(std::string_view text, DoubleKeys doubleKeys);

}  // namespace rules
