#include "SpecialPieces.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <string>

#include "levels/LevelSetup.h"

namespace {

// Whoever brings one to life says so here; then make-levels takes its levels into the order.
constexpr SpecialPiece pieces[] = {
    {"Card Wild", "w", true},
    {"Card SC", "sc"},
    {"Card Extra", "e"},
    {"Card Wind", ""},
    {"Card Weed", "weed"},
    {"vine", "v"},
    {"morphing", "mor"},
    {"rising or falling", "chan"},
    {"Cookie", "c"},
    {"Butterfly", "bf"},
    {"Clam", "clam"},
    {"Rope Item", "rope"},
    {"Blanket", "blanky"},
};

}  // namespace

std::vector<SpecialPiece> FindSpecialPieces(const LevelSetup& level) {
  std::set<std::string, std::less<>> names;
  for (const LevelElement* element : level.GetElementOfType<LevelElement>()) {
    names.insert(element->ItemName());
    const auto* card = dynamic_cast<const CardElement*>(element);
    if (card && card->isUnderVine) names.insert("vine");
    if (const auto* changing = dynamic_cast<const ChangingCardElement*>(card)) {
      const bool isMorphing =
          changing->normalCardVariationType == NormalCardVariationType::Morphing;
      names.insert(isMorphing ? "morphing" : "rising or falling");
    }
  }

  std::vector<SpecialPiece> found;
  std::ranges::copy_if(pieces, std::back_inserter(found),
      [&names](const SpecialPiece& piece) { return names.contains(piece.name); });
  return found;
}
