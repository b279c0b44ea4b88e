#include "Stacking.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <set>
#include <typeinfo>

#include "engine/Collider.h"
#include "game/LayeredBoardObject.h"
#include "levels/LevelSetup.h"

namespace {

constexpr Vec2 cardSize{1.25f, 1.75f};

// Clams, cookies and butterflies: what they show without their round corners.
constexpr Vec2 pieceSize{2.3f, 1.7f};

// What the level screen leaves free, for whole cards.
constexpr Rect table{-7.3f, -1.75f, 14.6f, 5.45f};

// An overlap that vanishes when each card loses this much on every side is hard to see.
constexpr float doubtfulMargin = 0.04f;

bool HoldsCards(const LevelElement& element) {
  return dynamic_cast<const BlockerElement*>(&element) ||
         dynamic_cast<const ClamCrackerElement*>(&element);
}

// What weeds and clams bring onto the board.
std::set<const LevelElement*> FindLaterCards(const LevelSetup& level) {
  std::set<const LevelElement*> later;
  for (const auto* weed : level.GetElementOfType<WeedElement>()) {
    later.insert(weed->weededCards.begin(), weed->weededCards.end());
  }
  for (const auto* clam : level.GetElementOfType<ClamCrackerElement>()) {
    later.insert(clam->cardsInside.begin(), clam->cardsInside.end());
  }
  return later;
}

// Elements of a level as plain boxes, which know what lies above and below them.
class Boxes {
 public:
  Boxes(const std::vector<LevelElement*>& elements, float margin = 0) {
    for (LevelElement* element : elements) {
      const Vec2 size = SizeOf(*element) - 2 * margin;
      if (size.x <= 0) continue;
      SceneObject& object = SceneObject::Create(element->name);
      object.position = element->position;
      object.rotation = element->ConvertRotation();
      object.Add<Collider>().size = Vec3(size, 0.01f);
      boxes.push_back(object.Add<LayeredBoardObject>());
      boxes.back()->levelElement = element;
    }
    for (const auto& box : boxes) box->DetectOverlay();
  }
  ~Boxes() {
    for (const auto& box : boxes) box->Owner().Destroy();
  }

  std::vector<Ref<LayeredBoardObject>> boxes;
};

std::vector<LevelElement*> ElementsOf(const std::vector<Ref<LayeredBoardObject>>& boxes) {
  std::vector<LevelElement*> elements;
  for (const auto& box : boxes) elements.push_back(box->levelElement);
  return elements;
}

std::vector<CardElement*> CardsAmong(const std::vector<LevelElement*>& elements) {
  std::vector<CardElement*> cards;
  for (LevelElement* element : elements) {
    if (auto* card = dynamic_cast<CardElement*>(element)) cards.push_back(card);
  }
  return cards;
}

// Blankets are unrolled one after the other, and what lies on one comes after it.
void LayOnBlanket(const LevelElement& below, int index, BlanketElement& blanket) {
  for (CardElement* card : CardsAmong(below.nodesAbove)) {
    if (card->blanketIndex == index) continue;
    card->blanketIndex = index;
    blanket.cardsOnBlanket.push_back(card);
    LayOnBlanket(*card, index, blanket);
  }
}

using Pair = std::pair<const LevelElement*, const LevelElement*>;  // the second covers the first

std::vector<Pair> FindCovered(const LevelSetup& level, float margin) {
  const auto later = FindLaterCards(level);
  const Boxes board(level.GetElementOfType<LevelElement>(), margin);
  std::vector<Pair> pairs;
  for (const auto& box : board.boxes) {
    for (const auto& above : box->aboveLayerObjects) {
      const Pair pair(box->levelElement, above->levelElement);
      const bool neverMeet = later.contains(pair.first) && HoldsCards(*pair.second);
      if (!neverMeet) pairs.push_back(pair);
    }
  }
  return pairs;
}

bool LiesOnTable(const LevelElement& element) {
  return std::ranges::all_of(std::array{Vec2(1, 1), Vec2(1, -1)}, [&element](Vec2 corner) {
    const Vec2 arm = element.ConvertRotation() * Vec3(corner * SizeOf(element) / 2.0f, 0);
    const Vec2 center = element.position;
    return table.Contains(center + arm) && table.Contains(center - arm);
  });
}

// "CardElement 3 at -1.05 2.5": designers know their cards by place.
std::string Describe(const LevelElement& card) {
  return fmt::format("{} at {} {}", card.name, card.position.x, card.position.y);
}

bool Ties(const RopeElement& rope, const LevelElement& card) {
  return rope.firstElement == &card || rope.secondElement == &card;
}

// What is still there while a level is played by somebody whom every face suits, and who may spare
// a card.
class Clearing {
 public:
  explicit Clearing(const LevelSetup& level, const CardElement* spared = nullptr)
      : spared(spared), ropes(level.GetElementOfType<RopeElement>()) {
    const auto later = FindLaterCards(level);
    for (const LevelElement* element : level.GetElementOfType<LevelElement>()) {
      if (dynamic_cast<const RopeElement*>(element) || later.contains(element)) continue;
      left.insert(element);
    }
    for (const auto* blocker : level.GetElementOfType<BlockerElement>()) {
      inVain += static_cast<int>(blocker->cards.size()) - 1;
    }
    while (const LevelElement* element = FindFree()) Take(*element);
  }

  std::set<const LevelElement*> left;

 private:
  const LevelElement* FindFree() const {
    const auto free =
        std::ranges::find_if(left, [this](const auto* element) { return CanGo(*element); });
    return free == left.end() ? nullptr : *free;
  }

  bool CanGo(const LevelElement& element) const {
    if (&element == spared) return false;
    if (dynamic_cast<const BlockerElement*>(&element)) return chosen > inVain;
    if (const auto* clam = dynamic_cast<const ClamCrackerElement*>(&element)) {
      return taken >= clam->requiredStreak;
    }
    return IsOpen(element) && std::ranges::none_of(ropes, [&](const RopeElement* rope) {
      return Ties(*rope, element) && std::ranges::any_of(ropes, [&](const RopeElement* next) {
        return (Ties(*next, *rope->firstElement) || Ties(*next, *rope->secondElement)) &&
               !(IsOpen(*next->firstElement) && IsOpen(*next->secondElement));
      });
    });
  }
  bool IsOpen(const LevelElement& element) const {
    return std::ranges::none_of(
        element.nodesAbove, [this](const auto* above) { return left.contains(above); });
  }

  void Take(const LevelElement& element) {
    left.erase(&element);
    if (dynamic_cast<const BlockerElement*>(&element)) ++inVain;
    const auto* card = dynamic_cast<const CardElement*>(&element);
    if (card && !GoesByItself(*card)) {
      ++taken;
      const bool isFaceByChance = card->isRevealedAtStart && !card->nodesAbove.empty();
      if (!isFaceByChance) ++chosen;
    }
    if (const auto* weed = dynamic_cast<const WeedElement*>(&element)) {
      left.insert(weed->weededCards.begin(), weed->weededCards.end());
    }
    if (const auto* clam = dynamic_cast<const ClamCrackerElement*>(&element)) {
      left.insert(clam->cardsInside.begin(), clam->cardsInside.end());
    }
  }

  const CardElement* spared;
  std::vector<RopeElement*> ropes;
  int taken = 0;

  // The deal brings what cookies and butterflies want, in any order: so many of the cards that it
  // has chosen may have come, and no other piece has all of its own.
  int chosen = 0, inVain = 0;
};

// A rope looks no further than to the next one, and a card has one lock for all that holds it.
void FindUnfitRopes(const LevelSetup& level, std::vector<std::string>& problems) {
  const auto ropes = level.GetElementOfType<RopeElement>();
  for (const RopeElement* rope : ropes) {
    const auto isTiedToOthers = [&](const CardElement* card) {
      return std::ranges::any_of(
          ropes, [&](const RopeElement* other) { return other != rope && Ties(*other, *card); });
    };
    if (isTiedToOthers(rope->firstElement) && isTiedToOthers(rope->secondElement)) {
      problems.push_back(Describe(*rope->firstElement) + " and " + Describe(*rope->secondElement) +
                         " are tied in the middle of a chain, which can have two ropes");
    }
    for (const CardElement* card : {rope->firstElement, rope->secondElement}) {
      for (const LevelElement* above : card->nodesAbove) {
        if (dynamic_cast<const CardElement*>(above)) continue;
        problems.push_back(Describe(*card) + " is held by a rope and by " + Describe(*above) +
                           ": whatever goes first sets it free");
      }
    }
  }
}

// Nothing lies on it but cards that go by themselves.
bool IsFreeAtOnce(const LevelElement& element) {
  return std::ranges::all_of(element.nodesAbove, [](const LevelElement* above) {
    const auto* card = dynamic_cast<const CardElement*>(above);
    return card && GoesByItself(*card) && IsFreeAtOnce(*card);
  });
}

// Wild, coin, extra and wind cards have none.
bool HasFace(const LevelElement* element) {
  return typeid(*element) == typeid(CardElement) ||
         dynamic_cast<const ChangingCardElement*>(element) ||
         dynamic_cast<const WeedElement*>(element);
}

}  // namespace

Vec2 SizeOf(const LevelElement& element) {
  if (dynamic_cast<const CardElement*>(&element)) return cardSize;
  if (HoldsCards(element)) return pieceSize;
  return Vec2(element.scale) * blanketSize;  // a rope has none
}

bool GoesByItself(const CardElement& card) {
  return dynamic_cast<const SCCardElement*>(&card) ||
         dynamic_cast<const ExtraCardElement*>(&card) ||
         dynamic_cast<const WindCardElement*>(&card);
}

bool Covers(const CardElement& card, Vec2 place) {
  const Vec2 distance = glm::inverse(card.ConvertRotation()) * Vec3(place - Vec2(card.position), 0);
  return std::abs(distance.x) < cardSize.x / 2 && std::abs(distance.y) < cardSize.y / 2;
}

void FindStacking(LevelSetup& level) {
  const auto later = FindLaterCards(level);
  std::vector<LevelElement*> elements = level.GetElementOfType<LevelElement>();
  std::erase_if(elements, [&later](const auto* element) { return later.contains(element); });

  const Boxes board(elements);
  for (const auto& box : board.boxes) box->ClearOverlay();
  for (const auto& box : board.boxes) {
    box->levelElement->nodesAbove = ElementsOf(box->aboveLayerObjects);
    box->levelElement->nodesBelow = ElementsOf(box->belowLayerObjects);
  }
  for (auto* blocker : level.GetElementOfType<BlockerElement>()) {
    blocker->blockedElements = CardsAmong(blocker->nodesBelow);
  }
  const auto blankets = level.GetElementOfType<BlanketElement>();
  for (size_t i = 0; i < blankets.size(); ++i) {
    blankets[i]->cardsOnBlanket.clear();
    LayOnBlanket(*blankets[i], static_cast<int>(i), *blankets[i]);
  }
}

std::vector<Misplaced> FindMisplacedCards(const LevelSetup& level) {
  std::vector<Misplaced> found;
  for (const LevelElement* element : level.GetElementOfType<LevelElement>()) {
    if (LiesOnTable(*element)) continue;
    found.push_back({{element}, Describe(*element) + " lies outside the table"});
  }

  const std::vector<Pair> surelyCovered = FindCovered(level, doubtfulMargin);
  for (const Pair& pair : FindCovered(level, 0)) {
    const auto& [card, above] = pair;
    if (above->position.z == card->position.z) {
      if (above->id < card->id) continue;  // such a pair is found from both sides
      found.push_back({{card, above}, Describe(*card) + " touches " + Describe(*above) +
                                          " and neither is on top: move them apart, or let a "
                                          "stack lay one on the other"});
    } else if (std::ranges::find(surelyCovered, pair) == surelyCovered.end()) {
      found.push_back({{card, above}, Describe(*above) + " hardly touches " + Describe(*card)});
    }
  }
  return found;
}

std::vector<std::string> FindStuckCards(const LevelSetup& level) {
  std::vector<std::string> problems;
  for (const LevelElement* element : Clearing(level).left) {
    const bool isBlocker = dynamic_cast<const BlockerElement*>(element);
    problems.push_back(Describe(*element) +
                       (isBlocker ? " may wait for cards that never come" : " never goes away"));
  }
  FindUnfitRopes(level, problems);
  for (const BlanketElement* blanket : level.GetElementOfType<BlanketElement>()) {
    if (!blanket->cardsOnBlanket.empty()) continue;
    problems.push_back(Describe(*blanket) + " never appears: cards have to lie on it");
  }
  const auto later = FindLaterCards(level);
  for (const WindCardElement* wind : level.GetElementOfType<WindCardElement>()) {
    if (later.contains(wind) || !IsFreeAtOnce(*wind)) continue;
    problems.push_back(
        Describe(*wind) + " blows before anybody can play: lay something on top that stays");
  }

  std::vector<std::string> lastCards;
  for (const WildCardElement* wild : level.GetElementOfType<WildCardElement>()) {
    const auto left = Clearing(level, wild).left;
    if (std::ranges::none_of(left, HasFace)) lastCards.push_back(Describe(*wild));
  }
  if (lastCards.size() > 1) {
    problems.push_back(
        fmt::format("{} can be all that is left, and don't fit on each other: lay "
                    "something below",
            fmt::join(lastCards, " and ")));
  }
  return problems;
}
