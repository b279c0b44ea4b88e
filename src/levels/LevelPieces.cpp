// What the LevelGenerator lays on the board beside the cards.

#include <algorithm>

#include "engine/Animator.h"
#include "engine/Camera.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "levels/LevelGenerator.h"
#include "levels/LevelSetup.h"
#include "mechanics/Blanket.h"
#include "mechanics/ClamCracker.h"
#include "mechanics/PieceItems.h"
#include "mechanics/Rope.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "presentation/CameraManager.h"
#include "sound/AudioManager.h"

// Needs the board cards in minigameManager->boardCards, since clams, blockers and ropes look
// theirs up there. Clams and blockers have blocked the cards they hold by the time InitCards runs;
// ropes follow after it.
void LevelGenerator::GenerateSpecials() {
  // Symbol blockers let the level begin when they have come up.
  if (levelSetup->GetElementOfType<BlockerElement>().empty()) {
    minigameManager->SetState(GameState::Playing);
  }
  GenerateClamCrackers();
  GenerateBlockers();
  for (const Ref<Blanket>& blanket : Manager::Get<SpecialMechanicsManager>()->blankets) {
    blanket->StartGame();
  }
  minigameManager->InitCards();
  GenerateRopes();
}

// ---- Pieces that hold cards

void LevelGenerator::GenerateClamCrackers() {
  for (const ClamCrackerElement* element : levelSetup->GetElementOfType<ClamCrackerElement>()) {
    Log("clam " + std::to_string(element->blockedElements.size()));
    auto& clam = LayPiece<ClamCracker>(*element, element->blocker, element->ConvertRotation());
    // The held cards are passed as board cards, those inside as level elements only.
    clam.Init(HoldCards(element->blockedElements), element->cardsInside, element->requiredStreak);
  }
}

void LevelGenerator::GenerateBlockers() {
  for (const BlockerElement* element : levelSetup->GetElementOfType<BlockerElement>()) {
    // The rotation is fixed, so the element's rotationEuler has no effect on a blocker, unlike on
    // clams and blankets.
    auto& blocker = LayPiece<CardSymbolBlocker>(*element, element->blocker, Quat(1, 0, 0, 0));
    blocker.Init(element->cards, HoldCards(element->blockedElements));
    // The object may still be at the screen's edge, flying in, so the blocker is told its final
    // place separately.
    blocker.targetPosition = BoardPoint(element->position);
  }
}

// Instantiates the item's template at the element's place and returns its Piece component. The
// name must belong to a board item, as the result is used at once. With moveAtStart and no bot,
// the object is moved to the left edge and takes 1.3 seconds to reach its place, so its position
// right after this call isn't the final one.
template <class Piece>
Piece& LevelGenerator::LayPiece(
    const LevelElement& element, const std::string& itemName, const Quat& rotation) {
  constexpr float flightSeconds = 1.3f;
  const Ref<PieceItem> item = minigameManager->GetBoardItem<PieceItem>(itemName);
  const Vec3 place = BoardPoint(element.position);
  SceneObject& object = item->templateObject->Instantiate();
  object.SetWorldPosition(place);
  object.SetWorldRotation(rotation);
  // Multiplies, so the template's own scale is kept.
  object.scale *= CameraManager::GetAdjustedScale();
  if (item->moveAtStart && !minigameManager->botEnabled()) {
    object.SetWorldPosition(GetBlockerStartPos());
    MoveTo(object, place, {.seconds = flightSeconds});
    TurnTo(object, Vec3(0), Space::World, {.seconds = flightSeconds});
  }
  return object.Get<Piece>();
}

// On the left edge of the screen, at any height.
Vec3 LevelGenerator::GetBlockerStartPos() const {
  const Camera& camera = Camera::Main();
  const float halfHeight = camera.orthographicSize;
  const float height = App::State<Random>().Between(-halfHeight, halfHeight);
  // Half the width is half the height times the aspect: size 5 and aspect 0.5 give x = -2.5 and a
  // height between -5 and 5.
  return {-halfHeight * camera.Aspect(), height, 2};
}

// Also blocks each card it finds. The result keeps the order of the elements but may be shorter.
std::vector<Ref<BoardCard>> LevelGenerator::HoldCards(
    const std::vector<CardElement*>& elements) const {
  std::vector<Ref<BoardCard>> held;
  for (const CardElement* element : elements) {
    const Ref<BoardCard> card = FindCorrespondingBoardCard(element);
    if (!card) continue;  // it comes later
    card->Block();
    held.push_back(card);
  }
  return held;
}

// Compares addresses, so the element must come from this game's own levelSetup; the same card in
// another copy of the level isn't found.
Ref<BoardCard> LevelGenerator::FindCorrespondingBoardCard(const CardElement* element) const {
  const auto& cards = minigameManager->boardCards;
  const auto found = std::ranges::find(cards, element, &BoardCard::GetElement);
  return found == cards.end() ? nullptr : *found;
}

// ---- Ropes

void LevelGenerator::GenerateRopes() {
  const auto findCard = [this](const CardElement* element) {
    const Ref<BoardCard> card = FindCorrespondingBoardCard(element);
    if (!card) LogError("Could not find corresponding board card");  // it may lie in a clam
    return card;
  };
  for (const RopeElement* element : levelSetup->GetElementOfType<RopeElement>()) {
    // This is RopeElement's own name, the asset's, which hides the base's name that SetId writes;
    // renumbering leaves it alone.
    const RopeItem* item = minigameManager->GetBoardItem<RopeItem>(element->name);
    if (!item) {
      LogError("Could not find rope item in board item list");
      continue;
    }
    Color color;
    try {
      // The quotes make the hex text a JSON string. A colour that can't be read is logged, and the
      // rope is still made.
      FromJson('"' + element->colorHex + '"', "a rope's colour", color);
    } catch (const std::exception&) {
      LogError("Could not parse hex color to color from rope element");
    }
    // Either card may be null here, when findCard has only logged that it is missing.
    item->templateObject->Instantiate().Get<Rope>().Init(
        findCard(element->firstElement), findCard(element->secondElement), color);
  }
  Manager::Get<SpecialMechanicsManager>()->CheckAllRopes();  // now that all know each other
}

// ---- Blankets: they are unrolled while the cards fly in

void LevelGenerator::GenerateBlanket(int index) {
  // The index counts blankets in level order, like CardElement::blanketIndex; at() throws beyond
  // the last.
  const BlanketElement& element = *levelSetup->GetElementOfType<BlanketElement>().at(index);
  Blanket& blanket = LayPiece<Blanket>(element, element.blanketName, element.ConvertRotation());
  const Vec3 place = BoardPoint(element.position);
  const float scale = CameraManager::GetAdjustedScale();
  blanket.Owner().SetWorldPosition({place.x, place.y, place.z / 2});  // like the cards' depth
  // Replaces the scale that LayPiece set: an adjusted scale of 0.5 and an element width of 3 give
  // 1.5, whatever the template's size.
  blanket.Owner().scale = {scale * element.scale.x, scale * element.scale.y, 1};
  blanket.SetTexture(element.blanketColor);
  blanket.RegisterSpecialMechanicsItem();
  blanket.layer = element.layer;
  // The bot needs the blanket's data but neither its animation nor its sound.
  if (minigameManager->botEnabled()) return;

  blanket.Get<Animator>().Trigger("Show");
  constexpr float largeBlanket = 2;
  // Goes by the designer's width, before the screen's adjustment, so the choice of sound is the
  // same on all screens.
  Manager::Get<AudioManager>()->PlaySound(element.scale.x >= largeBlanket
                                              ? "game_smechanic_blanket_rollopen"
                                              : "game_smechanic_blanket_rollopen_small");
}

// The blanket appears 1.5 seconds after the start and the card sound follows at 3. The index is
// looked up only after the first wait.
Routine LevelGenerator::GenerateBlanketsCO(int index) {
  co_await Seconds(1.5);
  GenerateBlanket(index);
  co_await Seconds(1.5);
  Manager::Get<AudioManager>()->PlaySound("blanket_card_top");
}
