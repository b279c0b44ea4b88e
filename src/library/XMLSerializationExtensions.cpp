/*
 * Turns JSON into XML and back, and writes the XML to a folder. XmlOf parses the JSON and lets
 * AddElement build the tree; JsonOf parses the XML and lets ValueOf read the tree. Those two
 * recursive functions must agree on the "kind" attribute and on what its absence means, or saved
 * files no longer load. The ordered JSON type keeps fields in their order.
 */
#include "library/XMLSerializationExtensions.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <pugixml.hpp>
#include <sstream>
#include <stdexcept>

using Json = nlohmann::ordered_json;

namespace {

// Bytes above 127 pass, so letters in UTF-8 are allowed; "2nd" and "a b" are not. The letter is
// unsigned because std::isalnum is undefined for negative values.
bool CanNameElement(const std::string& name) {
  const auto isLetter = [](unsigned char letter) {
    return std::isalnum(letter) || letter == '_' || letter == '-' || letter == '.' || letter > 127;
  };
  return !name.empty() &&
         std::string_view("0123456789-.").find(name[0]) == std::string_view::npos &&
         std::ranges::all_of(name, isLetter);
}

void AddElement(pugi::xml_node& parent, const std::string& name, const Json& value) {
  if (!CanNameElement(name)) throw std::runtime_error("\"" + name + "\" can't name an XML element");
  pugi::xml_node element = parent.append_child(name.c_str());
  // {"hp": 5} becomes an element "value" of kind object, and in it "hp" of kind number with the
  // text 5. Without the kind, 5 would come back as the text "5".
  if (!value.is_string()) element.append_attribute("kind") = value.type_name();

  if (value.is_string()) {
    element.text().set(value.get<std::string>().c_str());
  } else if (!value.is_structured()) {
    element.text().set(value.dump().c_str());
  } else {
    for (const auto& [key, part] : value.items()) {
      // The keys of an array are its indices, which can't name an element.
      AddElement(element, value.is_object() ? key : "item", part);
    }
  }
}

Json ValueOf(const pugi::xml_node& element) {
  const std::string kind = element.attribute("kind").value();
  if (kind.empty()) return element.text().get();
  // Numbers, booleans and null were written as JSON literals, so the parser reads them back, and
  // throws on anything else.
  if (kind != "object" && kind != "array") return Json::parse(element.text().get());

  Json value = kind == "object" ? Json::object() : Json::array();
  for (const pugi::xml_node& part : element.children()) {
    if (part.type() != pugi::node_element) continue;
    if (value.is_object()) {
      // If a name comes twice, the later element wins.
      value[part.name()] = ValueOf(part);
    } else {
      value.push_back(ValueOf(part));
    }
  }
  return value;
}

}  // namespace

std::string XMLSerializationExtensions::XmlOf(const std::string& json) {
  pugi::xml_document document;
  AddElement(document, "value", Json::parse(json));
  std::ostringstream text;
  document.save(text, "", pugi::format_raw);
  return text.str();
}

std::string XMLSerializationExtensions::JsonOf(const std::string& xml) {
  pugi::xml_document document;
  // Keeps a text of nothing but blanks when it is all that its element holds; by default it would
  // come back empty.
  constexpr unsigned options = pugi::parse_default | pugi::parse_ws_pcdata_single;
  const auto result = document.load_buffer(xml.data(), xml.size(), options);
  if (!result)
    throw std::runtime_error("The XML can't be read: " + std::string(result.description()));
  return ValueOf(document.document_element()).dump();
}

void XMLSerializationExtensions::Save(
    const std::string& xml, const Folder& folder, const std::string& name) {
  // Nothing to save leaves a file that is already there as it is.
  if (xml.empty() || name.empty()) return;
  if (!folder.WriteWhole(name, xml)) throw std::runtime_error(name + " can't be written");
}
