#include "LevelPlan.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "LevelDrawing.h"
#include "Stacking.h"
#include "engine/App.h"
#include "engine/Content.h"
#include "game/BoardCardItem.h"
#include "levels/LevelSetup.h"

namespace {

constexpr Rect view{-8.6f, -2.6f, 17.2f, 7.5f};
constexpr float unit = 80;  // pixels

float X(float x) { return (x - view.x) * unit; }
float Y(float y) { return (view.y + view.height - y) * unit; }

std::string Hex(const Color& color) {
  const auto byte = [](float part) { return static_cast<int>(part * 255 + 0.5f); };
  return fmt::format("#{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b));
}

void DrawGrid(std::string& svg) {
  const auto draw = [&svg](Vec2 from, Vec2 to, float number) {
    const bool isWhole = number == std::floor(number);
    svg += fmt::format("<path d=\"M{} {}L{} {}\" stroke=\"#fff\" stroke-opacity=\"{}\"/>\n",
        X(from.x), Y(from.y), X(to.x), Y(to.y), isWhole ? 0.5 : 0.2);
    if (!isWhole) return;
    svg += fmt::format("<text x=\"{}\" y=\"{}\" fill=\"#fff\" font-size=\"14\">{}</text>\n",
        X(from.x) + 4, Y(from.y) - 4, number);
  };
  constexpr float width = 0.5f, height = 0.5f;
  for (float x = -8; x < view.x + view.width; x += width) {
    draw({x, view.y}, {x, view.y + view.height}, x);
  }
  for (float y = -2; y < view.y + view.height; y += height) {
    draw({view.x, y}, {view.x + view.width, y}, y);
  }
}

class Plan {
 public:
  explicit Plan(const LevelSetup& level) : level(level) {
    for (const Misplaced& each : FindMisplacedCards(level)) {
      misplaced.insert(each.elements.begin(), each.elements.end());
    }
  }

  std::string Draw() {
    std::string svg = fmt::format(
        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{0}\" height=\"{1}\" "
        "font-family=\"sans-serif\" text-anchor=\"start\">\n"
        "<rect width=\"{0}\" height=\"{1}\" fill=\"#2F5D4A\"/>\n",
        view.width * unit, view.height * unit);
    std::vector<LevelElement*> elements = level.GetElementOfType<LevelElement>();
    std::ranges::stable_sort(
        elements, std::greater(), [](const LevelElement* element) { return element->position.z; });
    for (const LevelElement* element : elements) DrawElement(svg, *element);
    for (const RopeElement* rope : level.GetElementOfType<RopeElement>()) DrawRope(svg, *rope);
    DrawGrid(svg);
    return svg + "</svg>\n";
  }

 private:
  // Directly on the highest of what lies below it.
  int LayerOf(const LevelElement& element) {
    const auto known = layers.find(&element);
    if (known != layers.end()) return known->second;
    int below = 0;
    for (const LevelElement* each : element.nodesBelow) {
      if (each->position.z <= element.position.z) continue;  // misplaced: neither is on top
      below = std::max(below, LayerOf(*each));
    }
    return layers[&element] = below + 1;
  }

  std::string Fill(const LevelElement& element) const {
    if (misplaced.contains(&element)) return "#E2483D";
    const auto* card = dynamic_cast<const CardElement*>(&element);
    if (!card) return "#7FA8C9";
    const Color tint = App::State<Content>().Get<BoardCardItem>("kinds/" + card->card).editorTint;
    const bool isCovered = !card->nodesAbove.empty();
    return Hex(Mix(tint, {0, 0, 0}, isCovered ? 0.25f : 0));
  }

  void DrawElement(std::string& svg, const LevelElement& element) {
    const Vec2 size = SizeOf(element) * unit;
    if (size.x <= 0) return;
    const auto* card = dynamic_cast<const CardElement*>(&element);
    const bool comesLater = element.state == LevelElementState::NotSpawnedYet;
    const char* edge = card && card->isUnderVine ? "#2E8B2E" : "#3A2E26";
    svg += fmt::format("<g transform=\"translate({:.1f} {:.1f}) rotate({:.1f})\">",
        X(element.position.x), Y(element.position.y), -element.rotationEuler.z);
    svg += fmt::format(
        "<rect x=\"{:.1f}\" y=\"{:.1f}\" width=\"{:.1f}\" height=\"{:.1f}\" rx=\"9\" fill=\"{}\" "
        "fill-opacity=\"{}\" stroke=\"{}\" stroke-width=\"{}\"{}/>",
        -size.x / 2, -size.y / 2, size.x, size.y, Fill(element), card ? 1 : 0.6, edge,
        card && card->isUnderVine ? 5 : 1.5, comesLater ? " stroke-dasharray=\"6 5\"" : "");
    const std::string face = card ? FaceOf(*card) : "";  // twice, since another card may hide one
    svg += fmt::format(
        "<text x=\"{:.1f}\" y=\"{:.1f}\" font-size=\"20\">{} {}</text>"
        "<text x=\"{:.1f}\" y=\"{:.1f}\" font-size=\"11\">{} {}</text></g>\n",
        -size.x / 2 + 8, -size.y / 2 + 24, comesLater ? "later" : std::to_string(LayerOf(element)),
        face, -size.x / 2 + 8, size.y / 2 - 8, element.id, face);
  }

  static void DrawRope(std::string& svg, const RopeElement& rope) {
    const Vec3 from = rope.firstElement->position, to = rope.secondElement->position;
    svg += fmt::format("<path d=\"M{} {}L{} {}\" stroke=\"{}\" stroke-width=\"6\"/>\n", X(from.x),
        Y(from.y), X(to.x), Y(to.y), rope.colorHex);
  }

  const LevelSetup& level;
  std::set<const LevelElement*> misplaced;
  std::map<const LevelElement*, int> layers;
};

}  // namespace

std::string DrawPlan(const LevelSetup& level) { return Plan(level).Draw(); }
