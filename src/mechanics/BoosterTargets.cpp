// Which cards a tool works on, and how it begins.

#include <algorithm>

#include "engine/Camera.h"
#include "engine/Collider.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/Booster.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/Scissors.h"
#include "mechanics/Shovel.h"
#include "mechanics/Wind.h"
#include "presentation/CameraManager.h"

namespace {

using Cards = std::vector<Ref<BoardCard>>;

bool IsAmong(const Cards& cards, const Ref<BoardCard>& card) {
  return std::ranges::find(cards, card) != cards.end();
}

float PlaceX(const Ref<BoardCard>& card) { return card->Owner().WorldPosition().x; }

}  // namespace

// Needs currentBooster to be set, since its boosterItem supplies the template. The new object
// replaces whatever boosterObj referred to.
SceneObject& BoosterManager::InstantiateBoosterObj(Vec3 position) {
  SceneObject& tool = currentBooster->boosterItem->boosterTemplate->Instantiate();
  tool.scale *= CameraManager::GetAdjustedScale();
  tool.SetWorldPosition(position);
  boosterObj = tool;
  return tool;
}

// ---- Scissors: all that lies at the height of the tap

std::vector<Ref<BoardCard>> BoosterManager::GetCardsInScissorsWay(Vec2 point, float margin) const {
  Cards cards;
  for (const Ref<BoardCard>& card : TheLevel().revealedBoardCards) {
    // The margin is a share of the card's height, taken off at both ends. For a card 2 high that
    // spans y 1 to 3, a margin of 0.1 leaves 1.2 to 2.8; a margin of 0 leaves the whole span,
    // edges included.
    const float left = card->boxColliders.at(0)->WorldBox().size.y * margin;
    const bool isCut = point.y >= card->GetLowestDetectorPos() + left &&
                       point.y <= card->GetHighestDetectorPos() - left && !card->isBlocked;
    if (isCut) cards.push_back(card);
  }
  return ExcludeRopedCards(std::move(cards));
}

// Who takes one of two roped cards gets the other as well: only the right one stays.
std::vector<Ref<BoardCard>> BoosterManager::ExcludeRopedCards(
    std::vector<Ref<BoardCard>> cards) const {
  Cards roped;
  std::ranges::copy_if(cards, std::back_inserter(roped),
      [](const Ref<BoardCard>& card) { return card->cardMechanicsController->isRoped(); });
  // Larger x comes first, so of two tied cards at x 1 and 4 the one at 4 enters staying, and the
  // one at 1 then finds it there and is erased. Just direct ties count: in a chain at x 1, 2 and 3
  // the middle card goes and both ends stay.
  std::ranges::stable_sort(roped, std::greater(), PlaceX);
  Cards staying;
  for (const Ref<BoardCard>& card : roped) {
    const Cards tied = card->cardMechanicsController->GetAllRopeConnectedCards();
    const bool comesAlong = std::ranges::any_of(
        tied, [&staying](const Ref<BoardCard>& other) { return IsAmong(staying, other); });
    if (comesAlong) {
      std::erase(cards, card);
    } else {
      staying.push_back(card);
    }
  }
  return cards;
}

void BoosterManager::RunScissors(Vec2 screenPosition) {
  constexpr float startX = 12;
  const Vec3 point = Camera::Main().ScreenToWorld(screenPosition, 0);
  // Only the height of the tap matters here: the tool starts at a fixed x, and the cards are
  // picked by y alone.
  InstantiateBoosterObj({startX, point.y, 0}).Get<Scissors>().Init(GetCardsInScissorsWay(point, 0));
  OnBoosterUsed();
  FadeInAllCards();
}

// ---- The trowel: a card, and what it uncovers

void BoosterManager::RunShovel(BoardCard& card) {
  InstantiateBoosterObj(card.Owner().WorldPosition() + shovelOsffset)
      .FindBelow<Shovel>()
      ->Init(shovelOsffset, card);
  OnBoosterUsed();
  FadeInAllCards();
}

Ref<BoardCard> BoosterManager::FindNextCardForShovel(BoardCard& card) const {
  // A card with autoCollect is no target of its own, so the search goes on from that card and may
  // again end in nullptr.
  const auto unlessItGoesByItself = [this](const Ref<BoardCard>& next) {
    return next->cardItem->autoCollect ? FindNextCardForShovel(*next) : next;
  };
  const Cards below = card.GetCardsToRevealForShovel(true);
  // There is no next card if nothing would be revealed, or if the card lies directly on a blanket.
  // A vine lifts the blanket rule, because the card itself can then still be the target.
  if (below.empty() ||
      (!card.IsUnderVine() && !card.blanketsBelow.empty() && card.LiesDirectlyOnBlanket())) {
    return nullptr;
  }
  if (below.size() == 1) {
    if (card.IsUnderVine()) return Ref(card);  // first the vine, then the card
    // The first query, with true, may name a card that this one, with false, leaves out; the
    // result can therefore be empty although below had one entry.
    const Cards free = card.GetCardsToRevealForShovel(false);
    return free.empty() ? nullptr : unlessItGoesByItself(free[0]);
  }
  // Several cards would be revealed: the one with the greatest stack depth wins, and on a tie the
  // earlier in the list. Depths 2, 4 and 4 give the second card.
  return unlessItGoesByItself(*std::ranges::max_element(
      below, std::less(), [](const Ref<BoardCard>& each) { return each->GetStackDepth(true); }));
}

// ---- The wind

std::vector<Ref<BoardCard>> BoosterManager::GetCardsToBlowByWind() const {
  Cards candidates = TheLevel().revealedBoardCards;
  std::erase_if(candidates, [](const Ref<BoardCard>& card) {
    return !card->cardItem->isAffectedByWind || card->isBlocked;
  });
  std::vector<Card> faces;
  for (const Ref<BoardCard>& card : candidates) faces.push_back(card->ToNewCard());

  Cards blown;
  // The scenario controller chooses among bare faces, so each chosen face has to be matched to a
  // board card again by color and value. A face without a match is skipped.
  for (const Card& face : TheLevel().levelScenarioController().GetCardsToBlowByWind(faces)) {
    const auto card = std::ranges::find_if(candidates, [&face](const Ref<BoardCard>& each) {
      return each->cardValues.color == face.color && each->cardValues.value == face.value;
    });
    if (card == candidates.end()) continue;
    blown.push_back(*card);
    // A matched card leaves the candidates, so two equal faces find two different cards. It is
    // copied to blown first, as erasing invalidates the iterator.
    candidates.erase(card);
  }
  return blown;
}

void BoosterManager::EnableWind(std::vector<Ref<BoardCard>> cards, const Template& wind,
    bool countStreak, bool isRevertable, Action callback) {
  SceneObject& object = wind.Instantiate();
  boosterObj = object;
  object.Get<Wind>().Init(
      ExcludeRopedCards(std::move(cards)), countStreak, isRevertable, std::move(callback));
}
