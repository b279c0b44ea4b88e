#include "LevelDrawing.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <sstream>
#include <stdexcept>

#include "Stacking.h"
#include "engine/BezierSpline.h"
#include "levels/LevelSetup.h"

namespace {

constexpr float layerDistance = 0.1f;

// Files need no digits that nobody can see.
float Rounded(float value) { return std::round(value * 100) / 100; }
Vec2 Rounded(Vec2 place) { return {Rounded(place.x), Rounded(place.y)}; }

// The words of a line, one after the other.
class Words {
 public:
  explicit Words(const std::string& line) : stream(line.substr(0, line.find('#'))) { Step(); }

  bool AreOver() const { return next.empty(); }
  bool IsNumberNext() const { return !next.empty() && (std::isdigit(next[0]) || next[0] == '-'); }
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

constexpr std::string_view values[] = {
    "A", "K", "Q", "J", "10", "9", "8", "7", "6", "5", "4", "3", "2"};
constexpr std::string_view suits = "HDCS";

CardValue ReadCardValue(const std::string& word) {
  const auto value = std::ranges::find(values, word) - std::begin(values);
  return static_cast<CardValue>(value);  // None for other words
}

CardValue ReadValue(const std::string& word) {
  const CardValue value = ReadCardValue(word);
  if (value == CardValue::None) {
    throw std::runtime_error("a value like 10 or K is needed, not " + word);
  }
  return value;
}

CardColor ReadSuit(char letter) {
  const size_t suit = suits.find(letter);
  return suit == std::string::npos ? CardColor::None : static_cast<CardColor>(suit);
}

// "10H" is the ten of hearts.
void SetFace(CardElement& card, const std::string& face) {
  card.value = ReadCardValue(face.substr(0, face.size() - 1));
  card.color = ReadSuit(face.back());
  if (card.value == CardValue::None || card.color == CardColor::None) {
    throw std::runtime_error("a face like 10H is needed, not " + face);
  }
  card.isCardSet = card.isCardSetManually = true;
}

template <class Kind>
std::unique_ptr<Kind> NewCard(const char* itemName = "Card Normal") {
  auto card = std::make_unique<Kind>();
  card->card = itemName;
  card->color = CardColor::None;
  card->value = CardValue::None;
  card->scale = Vec3(1);
  return card;
}

using CardPointer = std::unique_ptr<CardElement>;

template <NormalCardVariationType type>
CardPointer NewChangingCard() {
  auto card = NewCard<ChangingCardElement>("Card Changing");
  card->normalCardVariationType = type;
  return card;
}

// What cards can be, by the word that a drawing has for it.
const std::map<std::string, CardPointer (*)()> cardKinds = {
    {"wild", []() -> CardPointer { return NewCard<WildCardElement>("Card Wild"); }},
    {"wind", []() -> CardPointer { return NewCard<WindCardElement>("Card Wind"); }},
    {"coin", []() -> CardPointer { return NewCard<SCCardElement>("Card SC"); }},
    {"weed", []() -> CardPointer { return NewCard<WeedElement>("Card Weed"); }},
    {"extra", []() -> CardPointer { return NewCard<ExtraCardElement>("Card Extra"); }},
    {"morphing", NewChangingCard<NormalCardVariationType::Morphing>},
    {"rising", NewChangingCard<NormalCardVariationType::ChangingCharger>},
    {"falling", NewChangingCard<NormalCardVariationType::ChangingDischarger>},
};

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

// What some cards of a line are, as in "vine 2 5". Without numbers, all of them are.
struct Mark {
  std::string word;
  std::vector<int> cards;  // from 1

  bool IsOn(int card) const {
    return cards.empty() || std::ranges::find(cards, card) != cards.end();
  }
};

// Cards along a line, as one line of the drawing describes them.
struct Run {
  int count = 0;
  Vec2 from{0}, to{0};
  float turnFrom = 0, turnTo = 0;  // degrees
  float arch = 0;                  // how far its middle rises

  // A ring around `from`, as far away as this, between two bearings: 0 is up, 90 to the left.
  float radiusFrom = 0, radiusTo = 0;
  float bearingFrom = 0, bearingTo = 0;

  std::optional<BezierSpline> curve;  // in place of the straight line
  bool lookForward = false;           // the cards lie along it

  bool isStack = false;  // each card covers the one before
  std::vector<std::string> faces;
  std::vector<Mark> marks;
  int brings = 3;  // an extra card, for the talon

  float Fraction(int number) const {  // from 0
    const int steps = curve && curve->IsLoop() ? count : count - 1;
    return steps > 0 ? static_cast<float>(number) / static_cast<float>(steps) : 0;
  }
  Vec2 Place(float fraction) const {
    const float rise = 4 * fraction * (1 - fraction) * arch;
    const float bearing = glm::radians(std::lerp(bearingFrom, bearingTo, fraction));
    const float radius = std::lerp(radiusFrom, radiusTo, fraction);
    return (curve ? curve->GetPoint(fraction) : glm::mix(from, to, fraction)) +
           Vec2(-std::sin(bearing) * radius, std::cos(bearing) * radius + rise);
  }
  float Turn(float fraction) const {  // on a ring they point outward
    const float turn =
        std::lerp(turnFrom, turnTo, fraction) + std::lerp(bearingFrom, bearingTo, fraction);
    if (!lookForward) return turn;
    const Vec2 ahead = curve ? curve->GetDirection(fraction) : to - from;
    return turn + glm::degrees(std::atan2(-ahead.x, ahead.y));
  }

  CardPointer NewCardAt(int number) const {  // from 1
    CardPointer card = NewCard<CardElement>();
    bool isUnderVine = false, isOpen = false;
    for (const Mark& mark : marks) {
      if (!mark.IsOn(number)) continue;
      if (mark.word == "vine") {
        isUnderVine = true;
      } else if (mark.word == "open") {
        isOpen = true;
      } else {
        card = cardKinds.at(mark.word)();
      }
    }
    if (isUnderVine && GoesByItself(*card)) {
      throw std::runtime_error(
          "no vine can hold coin, wind and extra cards: they go by themselves");
    }
    card->isUnderVine = isUnderVine;
    card->isRevealedAtStart = isOpen && !GoesByItself(*card);  // those have no face to show
    if (dynamic_cast<ExtraCardElement*>(card.get())) card->amount = brings;
    return card;
  }
};

Mark ReadMark(Words& words, int count) {
  Mark mark{words.Word()};
  if (mark.word != "vine" && mark.word != "open" && !cardKinds.contains(mark.word)) {
    throw std::runtime_error("nobody knows what is meant by " + mark.word);
  }
  while (words.IsNumberNext()) {
    mark.cards.push_back(static_cast<int>(words.Number()));
    if (mark.cards.back() < 1 || mark.cards.back() > count) {
      throw std::runtime_error("it has no card " + std::to_string(mark.cards.back()));
    }
  }
  return mark;
}

Run ReadRun(Words& words, bool isStack) {
  Run run;
  run.isStack = isStack;
  const float count = words.Number();
  run.count = static_cast<int>(count);
  if (count < 1 || count != std::floor(count)) {
    throw std::runtime_error("it needs a number of cards, like 4");
  }
  run.from = run.to = words.Point();
  if (words.Accept("to")) run.to = words.Point();
  while (!words.AreOver()) {
    if (words.Accept("turn")) {
      run.turnFrom = run.turnTo = words.Number();
      if (words.Accept("to")) run.turnTo = words.Number();
    } else if (words.Accept("curve")) {
      std::vector<Vec2> points{run.from};
      while (words.IsNumberNext()) points.push_back(words.Point());
      run.curve = BezierSpline(points);
    } else if (words.Accept("forward")) {
      run.lookForward = true;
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
    } else if (words.Accept("brings")) {
      run.brings = static_cast<int>(words.Number());
    } else {
      run.marks.push_back(ReadMark(words, run.count));
    }
  }
  return run;
}

// What lies between, on or over the cards, as a line describes it.
struct Piece {
  std::string kind;
  Vec2 from{0}, to{0};
  std::vector<std::string> wants;
  size_t color = 0;  // of colors
};

struct PieceColor {
  const char* word;
  BlanketColors ofBlanket;
  const char* ofRope;
};
constexpr PieceColor colors[] = {{"pink", BlanketColors::Pink, "#F0718C"},
    {"green", BlanketColors::Green, "#7DBB4C"}, {"blue", BlanketColors::Blue, "#4FA6C9"},
    {"orange", BlanketColors::Orange, "#F59B3A"}};

Piece ReadPiece(const std::string& kind, Words& words) {
  constexpr const char* kinds[] = {"blanket", "rope", "clam", "cookie", "butterfly"};
  if (std::ranges::find(kinds, kind) == std::end(kinds)) {
    throw std::runtime_error("no line begins with " + kind);
  }
  Piece piece{kind};
  piece.from = piece.to = words.Point();
  if (words.Accept("to")) piece.to = words.Point();
  if (words.Accept("wants")) {
    while (!words.AreOver()) piece.wants.push_back(words.Word());
  }
  if (kind == "blanket" && (piece.from.x == piece.to.x || piece.from.y == piece.to.y)) {
    throw std::runtime_error("a blanket goes from corner to corner");
  }
  if (words.AreOver()) return piece;

  const std::string word = words.Word();
  piece.color = std::ranges::find(colors, word, &PieceColor::word) - std::begin(colors);
  if (piece.color == std::size(colors)) {
    throw std::runtime_error("a colour is needed, not " + word);
  }
  return piece;
}

// A cookie's "5" is any five, a butterfly's "H" any heart.
Card ReadSymbol(const std::string& pieceKind, const std::string& word) {
  if (pieceKind == "cookie") return {.value = ReadValue(word)};
  const CardColor suit = word.size() == 1 ? ReadSuit(word[0]) : CardColor::None;
  if (suit == CardColor::None) throw std::runtime_error("a suit like H is needed, not " + word);
  return {.color = suit};
}

class Drawing {
 public:
  void ReadLine(Words words) {
    if (words.AreOver()) return;
    if (words.Accept("talon")) return ReadTalon(words);
    if (words.Accept("deck")) return ReadDeck(words);

    const bool isLater = words.Accept("later");
    const std::vector<Vec2> sides =
        words.Accept("both") ? std::vector{Vec2(1), Vec2(-1, 1)} : std::vector{Vec2(1)};
    const std::string what = words.Word();
    if (what == "row" || what == "stack")
      return Lay(ReadRun(words, what == "stack"), sides, isLater);

    const Piece piece = ReadPiece(what, words);
    givers.clear();
    for (const Vec2 side : sides) Lay(piece, side);
  }

  LevelSetup Finish() {
    for (auto& element : board) {
      element->position.z =
          Rounded(element->position.z + layerDistance * static_cast<float>(layers));
      level.AddNewNode(std::move(element));
    }
    for (auto& piece : pieces) level.AddNewNode(std::move(piece));
    for (auto& card : talon) level.AddNewNode(std::move(card));
    FindStacking(level);
    level.AssignNodesIds();
    level.boardGenerated = true;
    return std::move(level);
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

  void ReadDeck(Words& words) {
    level.lowestValue = ReadValue(words.Word());
    if (!words.Accept("to")) throw std::runtime_error("a deck goes from 7 to A, for instance");
    level.highestValue = ReadValue(words.Word());
    if (level.lowestValue < level.highestValue) {
      throw std::runtime_error("a deck goes up, and its aces are the highest");
    }
    level.continousSet = words.Accept("continuous");
    if (!words.AreOver()) throw std::runtime_error("nobody knows a deck that is " + words.Word());
  }

  // With its mirror image, the faces go to the left and the right card in turn.
  void Lay(const Run& run, const std::vector<Vec2>& sides, bool isLater) {
    size_t faces = 0, laid = 0;
    if (!isLater) givers.clear();
    if (isLater && givers.empty()) throw std::runtime_error("no clam or weed before brings them");
    if (!run.isStack) ++layers;
    for (int i = 0; i < run.count; ++i) {
      if (run.isStack) ++layers;
      const float fraction = run.Fraction(i);
      const Vec2 place = Rounded(run.Place(fraction));
      const float turn = Rounded(run.Turn(fraction));
      for (const Vec2 side : sides) {
        CardPointer card = run.NewCardAt(i + 1);
        card->position = Vec3(place * side, -layerDistance * static_cast<float>(layers));
        card->rotationEuler.z = Rounded(std::fmod(Readable(turn * side.x) + 360, 360.0f));
        card->spawnPosition = SpawnSide(place * side);
        if (faces < run.faces.size()) SetFace(*card, run.faces[faces++]);
        if (isLater) {
          later.insert(card.get());
          givers[laid++ % givers.size()]->push_back(card.get());
        } else if (auto* weed = dynamic_cast<WeedElement*>(card.get())) {
          givers.push_back(&weed->weededCards);
        }
        board.push_back(std::move(card));
      }
    }
    if (faces < run.faces.size()) throw std::runtime_error("there are more faces than cards");
  }

  void Lay(const Piece& piece, Vec2 side) {
    if (piece.kind == "blanket") {
      ++layers;
      auto blanket = std::make_unique<BlanketElement>();
      blanket->blanketName = "Blanket";
      blanket->blanketColor = colors[piece.color].ofBlanket;
      blanket->position = Vec3(Rounded((piece.from + piece.to) / 2.0f) * side,
          -layerDistance * static_cast<float>(layers));
      blanket->scale = Vec3(Rounded(glm::abs(piece.to - piece.from) / blanketSize), 1);
      board.push_back(std::move(blanket));
    } else if (piece.kind == "rope") {
      auto rope = std::make_unique<RopeElement>();
      rope->firstElement = &CardAt(piece.from * side);
      rope->secondElement = &CardAt(piece.to * side);
      if (rope->firstElement == rope->secondElement) {
        throw std::runtime_error("both ends of the rope are on the same card");
      }
      rope->colorHex = colors[piece.color].ofRope;
      pieces.push_back(std::move(rope));
    } else if (piece.kind == "clam") {
      auto clam = std::make_unique<ClamCrackerElement>();
      clam->blocker = "Clam";
      clam->requiredStreak = piece.wants.size() == 1 ? std::atoi(piece.wants[0].c_str()) : 0;
      if (clam->requiredStreak < 1) throw std::runtime_error("a clam wants a number of cards");
      givers.push_back(&clam->cardsInside);
      LayOnTop(std::move(clam), piece.from * side);
    } else {
      auto blocker = std::make_unique<BlockerElement>();
      blocker->blocker = piece.kind == "cookie" ? "Cookie" : "Butterfly";
      if (piece.wants.empty()) throw std::runtime_error("it doesn't say what the piece wants");
      for (const std::string& symbol : piece.wants) {
        blocker->cards.push_back(ReadSymbol(piece.kind, symbol));
      }
      LayOnTop(std::move(blocker), piece.from * side);
    }
  }

  void LayOnTop(std::unique_ptr<LevelElement> piece, Vec2 place) {
    piece->position = Vec3(place, -layerDistance);
    pieces.push_back(std::move(piece));
  }

  // The card that is seen there when the level begins.
  CardElement& CardAt(Vec2 place) const {
    for (auto element = board.rbegin(); element != board.rend(); ++element) {
      auto* card = dynamic_cast<CardElement*>(element->get());
      if (!card || !Covers(*card, place) || later.contains(card)) continue;
      if (!GoesByItself(*card)) return *card;
      throw std::runtime_error(
          "no rope can hold coin, wind and extra cards: they go by themselves");
    }
    throw std::runtime_error("there is no card for an end of the rope");
  }

  LevelSetup level;  // gets its elements in the end

  LevelElement::List board;   // from the lowest
  LevelElement::List pieces;  // above all cards
  std::vector<std::unique_ptr<TalonCardElement>> talon;
  int layers = 0;

  std::set<const CardElement*> later;  // they come while the level is played
  // Where those go: into the clams or weeds of the last line that had some.
  std::vector<std::vector<CardElement*>*> givers;
};

}  // namespace

std::string FaceOf(const CardElement& card) {
  if (card.color == CardColor::None || card.value == CardValue::None) return "";
  return std::string(values[static_cast<int>(card.value)]) + suits[static_cast<int>(card.color)];
}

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
