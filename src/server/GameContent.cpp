#include "server/GameContent.h"

#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "rules/Languages.h"
#include "rules/ModelDocuments.h"
#include "server/subjects/Balances.h"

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

// The id of a reward that the game doesn't know, wherever it stands; "" when there is none.
std::string WrongReward(const Message& settings) {
  if (const auto* reward = dynamic_cast<const records::Reward*>(&settings))
    return IsReward(reward->id()) ? "" : reward->id();

  const auto* reflection = settings.GetReflection();
  std::vector<const google::protobuf::FieldDescriptor*> fields;
  reflection->ListFields(settings, &fields);
  for (const auto* field : fields) {
    if (field->cpp_type() != field->CPPTYPE_MESSAGE) continue;
    const int count = field->is_repeated() ? reflection->FieldSize(settings, field) : 1;
    for (int i = 0; i < count; ++i) {
      const std::string wrong =
          WrongReward(field->is_repeated() ? reflection->GetRepeatedMessage(settings, field, i)
                                           : reflection->GetMessage(settings, field));
      if (!wrong.empty()) return wrong;
    }
  }
  return "";
}

}  // namespace

GameContent::GameContent(std::filesystem::path folder) : folder(std::move(folder)) { Reload(); }

std::filesystem::file_time_type GameContent::LastChange() const {
  auto last = std::filesystem::last_write_time(folder / "server.json");
  for (const char* name : {"model", "levels"}) {
    last = std::max(last, std::filesystem::last_write_time(folder / name));
    for (const auto& file : std::filesystem::directory_iterator(folder / name))
      last = std::max(last, file.last_write_time());
  }
  return last;
}

void GameContent::Reload() {
  const auto lastChange = LastChange();
  if (lastChange == readAt) return;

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
  if (const std::string wrong = WrongReward(newSettings); !wrong.empty())
    throw std::runtime_error(settingsFile.string() + ": there is no reward \"" + wrong + "\"");

  levels.clear();
  for (int number = 1;; ++number) {
    const std::string name = newModel.GetString("level.order.number." + std::to_string(number));
    if (!std::filesystem::exists(folder / "levels" / (name + ".json"))) break;
    levels.push_back(name);
  }
  model = std::move(newModel);
  modelDocuments = std::move(newDocuments);
  settings = std::move(newSettings);
  readAt = lastChange;
}

std::string GameContent::LevelName(int number) const {
  return number < 1 || number > static_cast<int>(levels.size()) ? "" : levels[number - 1];
}

std::string GameContent::Background(int number) const {
  const auto& backgrounds = settings.levels().backgrounds();
  return backgrounds.empty() ? "" : backgrounds[number % backgrounds.size()];
}

std::string GameContent::Texts(const std::string& language) const {
  // Only a name that the game knows becomes a file name.
  const auto known = rules::TextFileOf(rules::LanguageOfName(language));
  const std::filesystem::path file = folder / "texts" / (std::string(known) + ".json");
  return WithoutComments(ReadFile(std::filesystem::exists(file) ? file : folder / "texts/en.json"));
}
