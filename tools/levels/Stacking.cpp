#include "Stacking.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/Collider.h"
#include "game/LayeredBoardObject.h"
#include "levels/LevelSetup.h"

namespace {

constexpr Vec2 cardSize{1.25f, 1.75f};

// What the level screen leaves free, for whole cards.
constexpr Rect table{-7.3f, -1.75f, 14.6f, 5.45f};

// An overlap that vanishes when each card loses this much on every side is hard to see.
constexpr float doubtfulMargin = 0.04f;

// The cards of a level as plain boxes, which know what lies above and below them.
class Boxes {
 public:
  Boxes(const LevelSetup& level, Vec2 size) {
    for (CardElement* card : level.GetElementOfType<CardElement>()) {
      SceneObject& object = SceneObject::Create(card->name);
      object.position = card->position;
      object.rotation = card->ConvertRotation();
      object.Add<Collider>().size = Vec3(size, 0.01f);
      boxes.push_back(object.Add<LayeredBoardObject>());
      boxes.back()->levelElement = card;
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

using Pair = std::pair<const LevelElement*, const LevelElement*>;  // the second covers the first

std::vector<Pair> FindCovered(const LevelSetup& level, Vec2 size) {
  const Boxes board(level, size);
  std::vector<Pair> pairs;
  for (const auto& box : board.boxes) {
    for (const auto& above : box->aboveLayerObjects) {
      pairs.emplace_back(box->levelElement, above->levelElement);
    }
  }
  return pairs;
}

bool LiesOnTable(const CardElement& card) {
  return std::ranges::all_of(std::array{Vec2(1, 1), Vec2(1, -1)}, [&card](Vec2 corner) {
    const Vec2 arm = card.ConvertRotation() * Vec3(corner * cardSize / 2.0f, 0);
    const Vec2 center = card.position;
    return table.Contains(center + arm) && table.Contains(center - arm);
  });
}

// "CardElement 3 at -1.05 2.5": designers know their cards by place.
std::string Describe(const LevelElement& card) {
  return fmt::format("{} at {} {}", card.name, card.position.x, card.position.y);
}

}  // namespace

void FindStacking(LevelSetup& level) {
  const Boxes board(level, cardSize);
  for (const auto& box : board.boxes) box->ClearOverlay();
  for (const auto& box : board.boxes) {
    box->levelElement->nodesAbove = ElementsOf(box->aboveLayerObjects);
    box->levelElement->nodesBelow = ElementsOf(box->belowLayerObjects);
  }
}

std::vector<std::string> FindMisplacedCards(const LevelSetup& level) {
  std::vector<std::string> problems;
  for (const CardElement* card : level.GetElementOfType<CardElement>()) {
    if (!LiesOnTable(*card)) problems.push_back(Describe(*card) + " lies outside the table");
  }

  const std::vector<Pair> surelyCovered = FindCovered(level, cardSize - 2 * doubtfulMargin);
  for (const Pair& pair : FindCovered(level, cardSize)) {
    const auto& [card, above] = pair;
    if (above->position.z == card->position.z) {
      if (above->id < card->id) continue;  // such a pair is found from both sides
      problems.push_back(Describe(*card) + " touches " + Describe(*above) +
                         " and neither is on top: a stack would lay one on the other");
    } else if (std::ranges::find(surelyCovered, pair) == surelyCovered.end()) {
      problems.push_back(Describe(*above) + " hardly touches " + Describe(*card));
    }
  }
  return problems;
}
