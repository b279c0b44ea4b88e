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
    {"Card SC", "sc", true},
    {"Card Extra", "e", true},
    {"Card Wind", "", true},
    {"Card Weed", "weed", true},
    {"vine", "v", true},
    {"morphing", "mor", true},
    {"rising or falling", "chan", true},
    {"Cookie", "c", true},
    {"Butterfly", "bf", true},
    {"Clam", "clam", true},
    {"Rope Item", "rope", true},
    {"Blanket", "blanky", true},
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
