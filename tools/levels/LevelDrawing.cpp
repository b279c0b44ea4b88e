#include "LevelDrawing.h"

#include <algorithm>
#include <cmath>
#include <sstream>
#include <stdexcept>

#include "Stacking.h"
#include "levels/LevelSetup.h"

namespace {

constexpr float layerDistance = 0.1f;

// Files need no digits that nobody can see.
float Rounded(float value) { return std::round(value * 100) / 100; }

// The words of a line, one after the other.
class Words {
 public:
  explicit Words(const std::string& line) : stream(line.substr(0, line.find('#'))) { Step(); }

  bool AreOver() const { return next.empty(); }
  bool Accept(std::string_view word) {
    if (next != word) return false;
    Step();
    return true;
  }
  std::string Word() {
    if (next.empty()) throw std::runtime_error("something is missing at its end");
    const std::string word = next;
    Step();
    return word;
  }
  float Number() {
    const std::string word = Word();
    size_t end = 0;
    float number = 0;
    try {
      number = std::stof(word, &end);
    } catch (const std::exception&) {
    }
    if (end != word.size()) throw std::runtime_error("a number is needed, not " + word);
    return number;
  }
  Vec2 Point() {
    const float x = Number();
    return {x, Number()};
  }

 private:
  void Step() {
    next.clear();
    stream >> next;
  }

  std::istringstream stream;
  std::string next;
};

// "10H" is the ten of hearts.
void SetFace(CardElement& card, const std::string& face) {
  static const std::string values[] = {
      "A", "K", "Q", "J", "10", "9", "8", "7", "6", "5", "4", "3", "2"};
  const auto value = std::ranges::find(values, face.substr(0, face.size() - 1));
  const size_t suit = std::string("HDCS").find(face.back());
  if (value == std::end(values) || suit == std::string::npos) {
    throw std::runtime_error("a face like 10H is needed, not " + face);
  }
  card.value = static_cast<CardValue>(value - std::begin(values));
  card.color = static_cast<CardColor>(suit);
  card.isCardSet = card.isCardSetManually = true;
}

template <class Kind>
std::unique_ptr<Kind> NewCard() {
  auto card = std::make_unique<Kind>();
  card->card = "Card Normal";
  card->color = CardColor::None;
  card->value = CardValue::None;
  card->scale = Vec3(1);
  return card;
}

// From the side on which it lies, never across the talon.
CardSpawnPosition SpawnSide(Vec2 place) {
  if (std::abs(place.x) < 2) return CardSpawnPosition::Up;
  const bool isHigh = place.y > 1.5f;
  if (place.x < 0) return isHigh ? CardSpawnPosition::UpperLeft : CardSpawnPosition::Left;
  return isHigh ? CardSpawnPosition::UpperRight : CardSpawnPosition::Right;
}

// A card looks the same the other way around, but its face doesn't: none stands on its head, and
// those that lie do so on the same side, so that nobody takes a 6 for a 9.
float Readable(float turn) { return 20 + std::remainder(turn - 20, 180.0f); }

// Cards along a line, as one line of the drawing describes them.
struct Run {
  int count = 0;
  Vec2 from{0}, to{0};
  float turnFrom = 0, turnTo = 0;  // degrees
  float arch = 0;                  // how far its middle rises

  // A ring around `from`, as far away as this, between two bearings: 0 is up, 90 to the left.
  float radiusFrom = 0, radiusTo = 0;
  float bearingFrom = 0, bearingTo = 0;

  bool isStack = false;  // each card covers the one before
  std::vector<std::string> faces;

  Vec2 Place(float fraction) const {
    const float rise = 4 * fraction * (1 - fraction) * arch;
    const float bearing = glm::radians(std::lerp(bearingFrom, bearingTo, fraction));
    const float radius = std::lerp(radiusFrom, radiusTo, fraction);
    return glm::mix(from, to, fraction) +
           Vec2(-std::sin(bearing) * radius, std::cos(bearing) * radius + rise);
  }
  float Turn(float fraction) const {  // on a ring they point outward
    return std::lerp(turnFrom, turnTo, fraction) + std::lerp(bearingFrom, bearingTo, fraction);
  }
};

Run ReadRun(Words& words, bool isStack) {
  Run run;
  run.isStack = isStack;
  run.count = static_cast<int>(words.Number());
  run.from = run.to = words.Point();
  if (words.Accept("to")) run.to = words.Point();
  while (!words.AreOver()) {
    if (words.Accept("turn")) {
      run.turnFrom = run.turnTo = words.Number();
      if (words.Accept("to")) run.turnTo = words.Number();
    } else if (words.Accept("arch")) {
      run.arch = words.Number();
    } else if (words.Accept("ring")) {
      run.radiusFrom = run.radiusTo = words.Number();
      if (words.Accept("to")) run.radiusTo = words.Number();
      run.bearingTo = 360 - 360 / static_cast<float>(run.count);
      if (words.Accept("from")) {
        run.bearingFrom = words.Number();
        if (!words.Accept("to")) throw std::runtime_error("a ring's second bearing is missing");
        run.bearingTo = words.Number();
      }
    } else if (words.Accept("faces")) {
      while (!words.AreOver()) run.faces.push_back(words.Word());
    } else {
      throw std::runtime_error("nobody knows what is meant by " + words.Word());
    }
  }
  return run;
}

class Drawing {
 public:
  void ReadLine(Words words) {
    if (words.AreOver()) return;
    if (words.Accept("talon")) return ReadTalon(words);

    const bool isTwice = words.Accept("both");
    const bool isStack = words.Accept("stack");
    if (!isStack && !words.Accept("row")) {
      throw std::runtime_error("a line begins with talon, row or stack, not with " + words.Word());
    }
    Lay(ReadRun(words, isStack), isTwice);
  }

  LevelSetup Finish() {
    LevelSetup level;
    for (auto& card : board) {
      card->position.z = Rounded(card->position.z + layerDistance * static_cast<float>(layers));
      level.AddNewNode(std::move(card));
    }
    for (auto& card : talon) level.AddNewNode(std::move(card));
    FindStacking(level);
    level.AssignNodesIds();
    level.boardGenerated = true;
    return level;
  }

 private:
  void ReadTalon(Words& words) {
    while (!words.AreOver()) {
      const std::string word = words.Word();
      if (std::isalpha(word.back())) {
        SetFace(*talon.emplace_back(NewCard<TalonCardElement>()), word);
      } else {
        for (int left = std::stoi(word); left > 0; --left) {
          talon.push_back(NewCard<TalonCardElement>());
        }
      }
    }
  }

  // With its mirror image, the faces go to the left and the right card in turn.
  void Lay(const Run& run, bool isTwice) {
    size_t faces = 0;
    if (!run.isStack) ++layers;
    for (int i = 0; i < run.count; ++i) {
      if (run.isStack) ++layers;
      const float fraction =
          run.count > 1 ? static_cast<float>(i) / static_cast<float>(run.count - 1) : 0;
      const Vec2 exact = run.Place(fraction);
      const Vec2 place(Rounded(exact.x), Rounded(exact.y));
      const float turn = Rounded(run.Turn(fraction));
      for (const int side : {1, -1}) {
        if (side < 0 && !isTwice) break;
        auto card = NewCard<CardElement>();
        const Vec2 mirrored(place.x * static_cast<float>(side), place.y);
        card->position = Vec3(mirrored, -layerDistance * static_cast<float>(layers));
        card->rotationEuler.z =
            Rounded(std::fmod(Readable(turn * static_cast<float>(side)) + 360, 360.0f));
        card->spawnPosition = SpawnSide(mirrored);
        if (faces < run.faces.size()) SetFace(*card, run.faces[faces++]);
        board.push_back(std::move(card));
      }
    }
    if (faces < run.faces.size()) throw std::runtime_error("there are more faces than cards");
  }

  std::vector<std::unique_ptr<CardElement>> board;
  std::vector<std::unique_ptr<TalonCardElement>> talon;
  int layers = 0;
};

}  // namespace

LevelSetup ReadDrawing(const std::string& text) {
  Drawing drawing;
  std::istringstream lines(text);
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    try {
      drawing.ReadLine(Words(line));
    } catch (const std::exception& error) {
      throw std::runtime_error("line " + std::to_string(number) + ": " + error.what());
    }
  }
  return drawing.Finish();
}
