/*
 * Reads the content folder into memory, checks it on the way and answers from there; only texts
 * are read from the disk at each call. The constructor throws when a document is missing or
 * damaged, so an object that exists is complete. Reload builds a whole new object before it
 * replaces this one: when that fails, the old content stays in use and the next call tries again.
 */
#include "server/GameContent.h"

#include <google/protobuf/util/json_util.h>

#include <algorithm>
#include <fstream>
#include <limits>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>
#include <utility>

#include "protocol/DealSettings.h"
#include "protocol/FrameCodec.h"
#include "rules/Languages.h"
#include "rules/ModelDocuments.h"
#include "server/subjects/Balances.h"

namespace {

std::string ReadFile(const std::filesystem::path& path) {
  std::ifstream file(path);
  std::ostringstream text;
  text << file.rdbuf();
  // Asks the file and not the text stream, whose failbit an empty file would set.
  if (!file) throw std::runtime_error(path.string() + " can't be read");
  return text.str();
}

std::string WithoutComments(const std::string& json) {
  // The flags make the parser throw on bad JSON and skip comments; dump() writes it out again
  // without them.
  return nlohmann::json::parse(json, nullptr, true, true).dump();
}

// All rewards in it, wherever they stand.
void FindRewards(Message& settings, std::vector<records::Reward*>& found) {
  if (auto* reward = dynamic_cast<records::Reward*>(&settings)) found.push_back(reward);

  const auto* reflection = settings.GetReflection();
  std::vector<const google::protobuf::FieldDescriptor*> fields;
  // Lists only fields that are set. So MutableMessage below creates no empty messages, and a type
  // that contains itself comes to an end.
  reflection->ListFields(settings, &fields);
  for (const auto* field : fields) {
    if (field->cpp_type() != field->CPPTYPE_MESSAGE) continue;
    if (!field->is_repeated()) {
      FindRewards(*reflection->MutableMessage(&settings, field), found);
      continue;
    }
    for (int i = 0; i < reflection->FieldSize(settings, field); ++i)
      FindRewards(*reflection->MutableRepeatedMessage(&settings, field, i), found);
  }
}

void CheckRewards(records::Settings& settings, const rules::Settings& model) {
  std::vector<records::Reward*> rewards;
  // The pointers lead into the settings themselves, so an id changed below is changed there.
  FindRewards(settings, rewards);
  const bool isWindATool = model.GetBool("windABEnable");
  for (records::Reward* reward : rewards) {
    if (!IsReward(reward->id()))
      throw std::runtime_error("there is no reward \"" + reward->id() + "\"");
    // Where the wind is a tool, the game has no trowel.
    if (isWindATool && reward->id() == "SHOVEL") reward->set_id("SCISSORS");
  }
}

records::Settings ReadSettings(const std::filesystem::path& file, const rules::Settings& model) {
  records::Settings settings;
  const auto status =
      google::protobuf::util::JsonStringToMessage(WithoutComments(ReadFile(file)), &settings);
  // A field name that the settings don't know fails here, too, which catches misspelled ones.
  if (!status.ok()) throw std::runtime_error(file.string() + ": " + status.ToString());
  try {
    CheckRewards(settings, model);
  } catch (const std::runtime_error& error) {
    // CheckRewards doesn't know the file, so its name is put in front here.
    throw std::runtime_error(file.string() + ": " + error.what());
  }
  return settings;
}

}  // namespace

// The time is taken before anything is read: a file that changes meanwhile differs from readAt,
// and the next Reload reads it again. LastChange() needs the folder, which must therefore be
// declared before readAt.
GameContent::GameContent(const std::filesystem::path& from) : folder(from), readAt(LastChange()) {
  rules::ModelDocuments documents;
  for (size_t i = 0; i < documents.size(); ++i) {
    const std::string name = rules::modelDocumentNames[i];
    documents[i] = ReadFile(folder / "model" / (name + ".json"));
  }
  model = rules::ReadModel(documents);
  for (size_t i = 0; i < documents.size(); ++i) {
    // Each name serves twice, as a file in model/ and as a string field of this message. A new
    // document needs both, or the field is null here.
    const auto* field =
        modelDocuments.GetDescriptor()->FindFieldByName(rules::modelDocumentNames[i]);
    modelDocuments.GetReflection()->SetString(
        &modelDocuments, field, WithoutComments(documents[i]));
  }
  constexpr size_t longestMessage = FrameCodec::MAX_LENGTH - FrameCodec::FIXED_LENGTH;
  if (modelDocuments.ByteSizeLong() > longestMessage)
    throw std::runtime_error((folder / "model").string() + " is longer than a message can be");

  settings = ReadSettings(folder / "server.json", model);
  deal = ReadFile(folder / "deal.json");
  // The result is dropped, since Deal() reads the text anew for each number of levels won. This
  // makes damage show at the start and not in the middle of a game.
  ReadDealSettings(deal, std::numeric_limits<int>::max());  // throws when it is damaged

  for (int number = 1;; ++number) {
    const std::string name = model.GetString("level.order.number." + std::to_string(number));
    // The first number without a file ends the list: with files for 1, 2 and 4 there are two
    // levels.
    if (!std::filesystem::exists(folder / "levels" / (name + ".json"))) break;
    levels.push_back(name);
  }
}

void GameContent::Reload() {
  // Unequal and not just later, because removing the newest file or putting back an older one can
  // move the time backwards.
  if (LastChange() != readAt) *this = GameContent(folder);
}

std::filesystem::file_time_type GameContent::LastChange() const {
  auto last = std::max(std::filesystem::last_write_time(folder / "server.json"),
      std::filesystem::last_write_time(folder / "deal.json"));
  // The texts aren't looked at, since Texts() reads them afresh anyway.
  for (const char* name : {"model", "levels"}) {
    // The folder's own time counts as well: a removed or renamed file shows there and not in the
    // times of the others.
    last = std::max(last, std::filesystem::last_write_time(folder / name));
    for (const auto& file : std::filesystem::directory_iterator(folder / name))
      last = std::max(last, file.last_write_time());
  }
  return last;
}

std::string GameContent::LevelName(int number) const {
  // Levels count from 1 and the vector from 0, so level 1 is levels[0].
  return number < 1 || number > static_cast<int>(levels.size()) ? "" : levels[number - 1];
}

std::string GameContent::Background(int number) const {
  const auto& backgrounds = settings.levels().backgrounds();
  // Goes round: with 3 backgrounds, levels 1, 2, 3 and 4 get places 1, 2, 0 and 1. The number must
  // not be negative, or the place would be, too.
  return backgrounds.empty() ? "" : backgrounds[number % backgrounds.size()];
}

messages::AdHocConfig GameContent::Deal(int levelsWon) const {
  return ReadDealSettings(deal, levelsWon);
}

std::string GameContent::Texts(const std::string& language) const {
  // Only a name that the game knows becomes a file name.
  const auto known = rules::TextFileOf(rules::LanguageOfName(language));
  const std::filesystem::path file = folder / "texts" / (std::string(known) + ".json");
  // A language without a file of its own gets the English texts.
  return WithoutComments(ReadFile(std::filesystem::exists(file) ? file : folder / "texts/en.json"));
}
