#include "server/GameContent.h"

#include <google/protobuf/util/json_util.h>

#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "rules/Languages.h"
#include "rules/ModelDocuments.h"

namespace {

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path);
  std::ostringstream text;
  text << file.rdbuf();
  if (!file) throw std::runtime_error(path.string() + " can't be read");
  return text.str();
}

std::string WithoutComments(const std::string& json) {
  return nlohmann::json::parse(json, nullptr, true, true).dump();
}

}  // namespace

GameContent::GameContent(std::filesystem::path folder) : folder(std::move(folder)) { Reload(); }

void GameContent::Reload() {
  rules::ModelDocuments documents;
  messages::ModelResponse newDocuments;
  for (size_t i = 0; i < documents.size(); ++i) {
    const std::string name = rules::modelDocumentNames[i];
    documents[i] = ReadFile(folder / "model" / (name + ".json"));
  }
  rules::Settings newModel = rules::ReadModel(documents);
  for (size_t i = 0; i < documents.size(); ++i) {
    const auto* field = newDocuments.GetDescriptor()->FindFieldByName(rules::modelDocumentNames[i]);
    newDocuments.GetReflection()->SetString(&newDocuments, field, WithoutComments(documents[i]));
  }

  const std::filesystem::path settingsFile = folder / "server.json";
  records::Settings newSettings;
  const auto status = google::protobuf::util::JsonStringToMessage(
      WithoutComments(ReadFile(settingsFile)), &newSettings);
  if (!status.ok()) throw std::runtime_error(settingsFile.string() + ": " + status.ToString());

  levels.clear();
  for (int number = 1;; ++number) {
    const std::string name = newModel.GetString("level.order.number." + std::to_string(number));
    if (!std::filesystem::exists(folder / "levels" / (name + ".json"))) break;
    levels.push_back(name);
  }
  model = std::move(newModel);
  modelDocuments = std::move(newDocuments);
  settings = std::move(newSettings);
}

std::string GameContent::LevelName(int number) const {
  return number < 1 || number > static_cast<int>(levels.size()) ? "" : levels[number - 1];
}

std::string GameContent::Background(int number) const {
  if (settings.backgrounds().empty()) return "";
  return settings.backgrounds(number % settings.backgrounds_size());
}

std::string GameContent::Texts(const std::string& language) const {
  // Only a name that the game knows becomes a file name.
  const auto known = rules::TextFileOf(rules::LanguageOfName(language));
  const std::filesystem::path file = folder / "texts" / (std::string(known) + ".json");
  return WithoutComments(ReadFile(std::filesystem::exists(file) ? file : folder / "texts/en.json"));
}
