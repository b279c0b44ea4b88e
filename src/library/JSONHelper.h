#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Content.h"
#include "engine/ForeignJson.h"

class DeserializationException : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// A field that a record can't be without is missing.
class DeserializationConstraintException : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// Described values as JSON for other programs, and back.
class JSONHelper {
 public:
  // Takes what others write, see engine/ForeignJson.h.
  template <class T>
  static T Deserialize(std::string_view d) {
    T value{};
    try {
      FromForeignJson(d, "JSON", value);
    } catch (const MissingField& error) {
      throw DeserializationConstraintException(error.what());
    } catch (const std::runtime_error& error) {
      throw DeserializationException(error.what());
    }
    return value;
  }

  // For people: a line for each field and element, with tabs before it from the second on.
  template <class T>
  static std::string ToJSON(const T& ob, int intendation = 0) {
    return InLines(::ToJson(ob), intendation);
  }
  // As the line of a field: "name" : value
  template <class T>
  static std::string ToJSON(const std::string& fieldName, const T& ob, int intendation) {
    std::string line;
    Intend(line, intendation);
    return line + ::ToJson(fieldName) + " : " + ToJSON(ob, intendation);
  }
  static void Intend(std::string& text, int intendation) { text.append(intendation, '\t'); }

  // Lists in an object, as some readers want them: {"Items":[…]}
  template <class T>
  static std::vector<T> FromJson(std::string_view json) {
    std::map<std::string, std::vector<T>> wrapper;
    ::FromJson(json, "JSON", wrapper);
    return wrapper["Items"];
  }
  template <class T>
  static std::string ToJson(const std::vector<T>& array, bool prettyPrint = false) {
    return ::ToJson(std::map<std::string, std::vector<T>>{{"Items", array}}, prettyPrint ? 4 : -1);
  }

 private:
  static std::string InLines(const std::string& json, int intendation);
};
