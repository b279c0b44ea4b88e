#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Files.h"
#include "library/EngineExtensions.h"

// Described values as XML, and back: an element for each field, `item` for those of a list, and the
// kind of all that is no text. A value that is as T is made gives an empty text and no file; an
// empty text and a missing file give nothing. All else that can't be written or read throws.
class XMLSerializationExtensions {
 public:
  template <class T>
  static std::string XMLSerialize_ToString(const T& obj) {
    if constexpr (requires { obj == T{}; }) {
      if (obj == T{}) return "";
    }
    return XmlOf(ToJson(obj));
  }
  template <class T>
  static std::string XMLSerialize_ToArray(const T& obj) {  // with a byte-order mark
    return EngineExtensions::EngineStringToBytes(XMLSerialize_ToString(obj));
  }
  template <class T>
  static std::optional<T> XMLDeserialize_ToObject(const std::string& text) {  // of either
    if (text.empty()) return {};
    std::optional<T> obj(std::in_place);
    FromJson(JsonOf(text), "XML", *obj);
    return obj;
  }

  // ---- Files anywhere on the disc
  template <class T>
  static void XMLSerialize_AndSaveTo(const T& obj, const std::filesystem::path& path) {
    Save(XMLSerialize_ToString(obj), Folder(path.parent_path()), path.filename());
  }
  template <class T>
  static std::optional<T> XMLDeserialize_AndLoadFrom(const std::filesystem::path& path) {
    const Folder folder(path.parent_path());
    return XMLDeserialize_ToObject<T>(Load(folder, path.filename()));
  }

  // ---- Files that the game keeps on the device, and those that it came with
  template <class T>
  static void XMLSerialize_AndSaveToPersistentDataPath(
      const T& obj, const std::string& folderName, const std::string& filename) {
    Save(XMLSerialize_ToString(obj), App::Current().files.data, Joined(folderName, filename));
  }
  template <class T>
  static std::optional<T> XMLDeserialize_AndLoadFromPersistentDataPath(
      const std::string& filename, const std::string& folderName) {
    return XMLDeserialize_ToObject<T>(
        Load(App::Current().files.data, Joined(folderName, filename)));
  }
  template <class T>
  static std::optional<T> XMLDeserialize_AndLoadFromDataPath(
      const std::string& filename, const std::string& folderName) {
    return XMLDeserialize_ToObject<T>(Load(App::Current().files, Joined(folderName, filename)));
  }

 private:
  static std::string XmlOf(const std::string& json);
  static std::string JsonOf(const std::string& xml);

  static std::string Joined(const std::string& folderName, const std::string& filename) {
    return folderName.empty() || filename.empty() ? filename : folderName + "/" + filename;
  }
  static void Save(const std::string& xml, const Folder& folder, const std::string& name);
  static std::string Load(const auto& source, const std::string& name) {
    return name.empty() ? "" : source.Read(name).value_or("");
  }
};
