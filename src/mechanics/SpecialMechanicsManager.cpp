/*
 * Knows which special mechanics a level has and holds their pieces, so that the rest of the game
 * can address them together. CheckUsedMechanics reads the mechanics from the level's name, and
 * StartGame splits the cards into those held by pieces and the free ones. During play it passes
 * events on to the pieces. The deal asks it which cards are needed and how pressing a match is,
 * and both answers compare what the pieces still want with the free cards that are left. StartGame
 * therefore needs the cards dealt and the pieces in their lists.
 */
#include "mechanics/SpecialMechanicsManager.h"

#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "engine/CanvasGroup.h"
#include "engine/Tween.h"
#include "framework/PositionVariables.h"
#include "game/BoardCardItemChanging.h"
#include "game/BoardCardItemExtra.h"
#include "game/BoardCardItemSC.h"
#include "game/BoardCardItemWild.h"
#include "game/MinigameManager.h"
#include "levels/LevelGenerator.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/Blanket.h"
#include "mechanics/CardMechanicsController.h"
#include "mechanics/ClamCracker.h"
#include "mechanics/Rope.h"

DESCRIBE(SpecialMechanicsManager, specialMechanicsPosition, VineCutCardTime, VineTakeOffTime,
    GameOver, SetPositions, OnBoardCardTaken, OnTaloonCardTaken, OnGameLost)

namespace {

using Cards = std::vector<Ref<BoardCard>>;

// In the order of GameMechanic.
constexpr const char* mechanicTokens[] = {
    "weed", "bf", "v", "sc", "c", "blanky", "e", "mor", "chan", "clam", "rope", "w"};

template <class T>
void Append(std::vector<Ref<ISpecialMechanicsItem>>& items, const std::vector<Ref<T>>& more) {
  // Turns each list into one of the common interface and drops references that are empty.
  for (const Ref<T>& item : more) {
    if (item) items.push_back(item);
  }
}

template <class Kind>
bool IsOfKind(const BoardCard& card) {
  // An empty item or one of another kind gives null, hence false; classes derived from the kind
  // count as well.
  return dynamic_cast<Kind*>(card.cardItem.Get());
}

// By something that must go first, like a blanket, on which the blocker may lie itself.
bool IsHeld(const BoardCard& card) {
  // Climbs through all cards above, so a card is held even if the blocked one lies several layers
  // higher: with A on B on C, a blocked A holds B and C.
  return card.isBlocked || std::ranges::any_of(card.aboveCards,
                               [](const Ref<BoardCard>& above) { return above && IsHeld(*above); });
}

// For a piece that waits for cards. Coin, extra and wind cards go by themselves.
bool CanBeTaken(const BoardCard& card) {
  return !card.cardItem->doesntRequireCollectingToWin && !IsHeld(card);
}

}  // namespace

void SpecialMechanicsManager::Validate() const {
  if (!specialMechanicsPosition) {
    throw std::runtime_error("Special mechanics position is not assigned");
  }
}

// ---- The level's name

void SpecialMechanicsManager::CheckUsedMechanics(const std::string& levelName) {
  levelMechanics.clear();
  std::istringstream parts(levelName.empty() ? LevelGenerator::levelName() : levelName);
  for (std::string part; std::getline(parts, part, '_');) {
    // Cuts off trailing digits. The name "weed2_rope_12" gives "weed", "rope" and an empty part,
    // as a part of digits alone is erased whole, and that one matches no token.
    part.erase(part.find_last_not_of("0123456789") + 1);
    const auto token = std::ranges::find(mechanicTokens, part);
    if (token != std::end(mechanicTokens)) {
      // The position in the table is the enum's value, so a token put in the wrong place would
      // silently stand for another mechanic.
      levelMechanics.push_back(static_cast<GameMechanic>(token - std::begin(mechanicTokens)));
    }
  }
}

bool SpecialMechanicsManager::HasMechanic(GameMechanic mechanic) const {
  return std::ranges::find(levelMechanics, mechanic) != levelMechanics.end();
}

// ---- The level's life

void SpecialMechanicsManager::ClearLists() {
  // The ropes aren't among these; GameOver empties their list and destroys them.
  blankets.clear();
  cookies.clear();
  butterflies.clear();
  clamCrackers.clear();
}

void SpecialMechanicsManager::StartGame() {
  // Collects the cards held by cookies, butterflies and clams. Blankets and ropes don't count
  // here, since AllItems leaves them out.
  cardsBlockedByMechanics.clear();
  for (const Ref<ISpecialMechanicsItem>& blocker : AllItems()) {
    for (const Ref<MonoCard>& held : blocker->GetAffectedCards()) {
      const Ref<BoardCard> card = dynamic_cast<BoardCard*>(held.Get());
      // Two pieces may hold the same card, which is to be listed once.
      const bool isNew =
          std::ranges::find(cardsBlockedByMechanics, card) == cardsBlockedByMechanics.end();
      if (card && isNew) cardsBlockedByMechanics.push_back(card);
    }
  }
  // The rest of the board. Both questions of the deal count on this list, which is not rebuilt as
  // cards leave, so they check each card's state themselves.
  cardsNotBlockedByMechanics = TheLevel().boardCards;
  std::erase_if(cardsNotBlockedByMechanics, [this](const Ref<BoardCard>& card) {
    return std::ranges::find(cardsBlockedByMechanics, card) != cardsBlockedByMechanics.end();
  });
  weedCardsTaken = 0;
  wasWeedTaken = false;
}

void SpecialMechanicsManager::GameOver() {
  // The list is emptied before the first rope goes, so a rope that takes itself out of it can't
  // disturb the loop.
  for (const Ref<Rope>& rope : std::exchange(ropes, {})) {
    if (rope) rope->Destroy();
  }
}

// Where a lesson points.
void SpecialMechanicsManager::SetPositions() {
  // Sorted as a copy, because the board's own order must stay.
  Cards cards = TheLevel().boardCards;
  std::ranges::stable_sort(cards, {}, [](const Ref<BoardCard>& card) {
    return card->aboveCards.size();  // what can be seen best
  });
  const auto show = [this](const auto& thing) {
    // With nothing to show, the position keeps its last value.
    if (thing) specialMechanicsPosition->value = thing->Owner().WorldPosition();
  };
  const auto showFirst = [&](const auto& things) {
    if (!things.empty()) show(things[0]);
  };
  const auto showCard = [&](auto fits) {
    // Goes through std::invoke, so that a lambda and a member function such as IsUnderVine both
    // fit.
    const auto card = std::ranges::find_if(
        cards, [&fits](const Ref<BoardCard>& each) { return std::invoke(fits, *each); });
    if (card != cards.end()) show(*card);
  };

  // All mechanics write to the same position, so the last one in the level's name that has
  // something to show wins.
  for (const GameMechanic mechanic : levelMechanics) {
    switch (mechanic) {
      case GameMechanic::Butterfly: showFirst(butterflies); break;
      case GameMechanic::Cookie: showFirst(cookies); break;
      case GameMechanic::ClamCracker: showFirst(clamCrackers); break;
      case GameMechanic::Blanket: showFirst(blankets); break;
      case GameMechanic::Rope:
        if (!ropes.empty()) show(ropes[0]->card1);
        break;
      case GameMechanic::Weed:
        showCard([](const BoardCard& card) { return card.cardMechanicsController->isWeeded; });
        break;
      case GameMechanic::Vine: showCard(&BoardCard::IsUnderVine); break;
      case GameMechanic::ScCard: showCard(IsOfKind<BoardCardItemSC>); break;
      case GameMechanic::ExtraCard: showCard(IsOfKind<BoardCardItemExtra>); break;
      case GameMechanic::MorphingCard:
        showCard([](const BoardCard& card) {
          return card.normalCardVariation == NormalCardVariationType::Morphing;
        });
        break;
      case GameMechanic::ChangerCard:
        showCard([](const BoardCard& card) {
          // Takes in each variation that the enum lists after Morphing, so the order there
          // matters.
          return card.normalCardVariation > NormalCardVariationType::Morphing;
        });
        break;
      case GameMechanic::Wild: showCard(IsOfKind<BoardCardItemWild>); break;
    }
  }
}

// ---- What the pieces hear

std::vector<Ref<ISpecialMechanicsItem>> SpecialMechanicsManager::AllItems() const {
  // A new list for each call, which lets a piece leave its own list while it is being told
  // something.
  std::vector<Ref<ISpecialMechanicsItem>> items;
  Append(items, cookies);
  Append(items, butterflies);
  Append(items, clamCrackers);
  return items;
}

// Whoever opens leaves its list.
void SpecialMechanicsManager::OnBoardCardTaken() {
  for (const Ref<ISpecialMechanicsItem>& item : AllItems()) item->OnCardTaken();
}

void SpecialMechanicsManager::OnTaloonCardTaken() {
  for (const Ref<ISpecialMechanicsItem>& item : AllItems()) item->OnTaloonTaken();
  // Copied for the same reason: a card may leave the board during the loop.
  for (const Ref<BoardCard>& card : Cards(TheLevel().boardCards)) {
    if (card) card->cardMechanicsController->OnTaloonCardTaken();
  }
}

// The wind takes all of them along with the cards.
void SpecialMechanicsManager::OnGameLost() {
  for (const Ref<ISpecialMechanicsItem>& item : AllItems()) item->OnGameLost();
  for (const Ref<Blanket>& blanket : blankets) blanket->OnGameLost();
  for (const Ref<BoardCard>& card : TheLevel().boardCards) {
    card->cardMechanicsController->OnGameLost();
  }
}

void SpecialMechanicsManager::CheckAllRopes() {
  // Walks a copy, in case a check changes the list.
  for (const Ref<Rope>& rope : std::vector(ropes)) {
    if (rope) rope->CheckIfNeedsToBeBlocked();
  }
}

void SpecialMechanicsManager::FadePieces(float grey, float seconds) {
  const auto fade = [=](LayeredBoardObject& piece) {
    CanvasGroup& group = piece.Get<CanvasGroup>();
    const auto shade = [&group](float amount) { group.tint = {amount, amount, amount, 1}; };
    // An earlier fade would otherwise go on and fight with the new one over the tint.
    DropTweens(piece.Owner());
    // Starts from the present shade, so a fade broken off halfway doesn't jump. Red can speak for
    // all three channels, as shade sets them alike.
    ChangeValue(piece.Owner(), group.tint.r, grey, group.Do(shade), {.seconds = seconds});
  };
  const auto fadeBlockers = [&](const auto& blockers) {
    for (const auto& blocker : blockers) {
      fade(*blocker);
      if (grey == 1) blocker->ShadeCards();  // these don't grow as bright as others
    }
  };
  fadeBlockers(cookies);
  fadeBlockers(butterflies);
  fadeBlockers(clamCrackers);
  for (const Ref<Blanket>& blanket : blankets) fade(*blanket);
}

// ---- For the deal

std::vector<Card> SpecialMechanicsManager::TryToRestrictCards(
    std::vector<Card> candidates, const std::vector<Card>& alreadyRevealed) const {
  // Cookies and butterflies alone ask for certain faces; clams ask for a streak, which
  // ChangeNextMatchPropability deals with.
  if (cookies.empty() && butterflies.empty()) return candidates;
  // The free cards whose face can still be chosen: hidden, without a set value, not collected by
  // themselves and not held by anything.
  const auto left = static_cast<int>(
      std::ranges::count_if(cardsNotBlockedByMechanics, [](const Ref<BoardCard>& card) {
        return card && card->currentState == CardState::OnBoardHidden &&
               !card->cardItem->autoCollect && !card->cardValues.CheckIfCardIsSet() &&
               CanBeTaken(*card);
      }));
  const LevelScenarioController& deal = TheLevel().levelScenarioController();
  const auto keepNeeded = [&](const auto& blockers, auto face, const char* faces) {
    std::vector<std::remove_cvref_t<decltype(Card().*face)>> needed;
    for (const auto& blocker : blockers) {
      // Copied for each blocker, since one revealed card may serve several blockers but only one
      // symbol of each. A cookie that wants 5, 5, 9 with a single 5 revealed still needs 5 and 9.
      std::vector<Card> revealed = alreadyRevealed;  // each serves one of its symbols
      for (const Card& wanted : blocker->cards) {
        const auto card = std::ranges::find(revealed, wanted.*face, face);
        if (card == revealed.end()) {
          needed.push_back(wanted.*face);
        } else {
          revealed.erase(card);
        }
      }
    }
    const int count = static_cast<int>(needed.size());
    deal.DebugMessage("needed {0}: {1} cards left: {2}", faces, count, left);
    // As long as there are more cards than needs, the deal stays free. With needs 5 and 9, three
    // cards left change nothing, while with two left only a 5 or a 9 may come.
    if (count == 0 || count < left) return;
    deal.DebugMessage(
        "There are {0} nessesary different {1} and there are {2} cards left. So the system will "
        "filter cards to contai only nessesary {1}",
        count, faces, left);
    // Compares one side of the card, so for a needed value every candidate of that value stays,
    // whatever its colour.
    std::erase_if(candidates, [&needed, face](const Card& card) {
      return std::ranges::find(needed, card.*face) == needed.end();
    });
  };
  // Both work on the same candidates. If both are pressing, a card must fit a needed colour and a
  // needed value, so the result can be empty.
  keepNeeded(butterflies, &Card::color, "colors");
  keepNeeded(cookies, &Card::value, "values");
  return candidates;
}

int SpecialMechanicsManager::ChangeNextMatchPropability() const {
  // The answer is -1 without clams, and also when none of them is pressed.
  if (clamCrackers.empty()) return -1;
  // Unlike the count in TryToRestrictCards, this one includes cards that already lie open, since
  // they too can add to a streak.
  const int left = static_cast<int>(std::ranges::count_if(cardsNotBlockedByMechanics,
      [](const Ref<BoardCard>& card) { return card && card->IsOnBoard() && CanBeTaken(*card); }));
  for (const Ref<ClamCracker>& clam : clamCrackers) {
    const int missing = clam->GetStreakLeftToOpen();
    TheLevel().levelScenarioController().DebugMessage(
        "A clam has streak left {0} and there are {1} cards left", missing, left);
    // One pressed clam is enough: 4 missing with 4 cards left gives 100, with 5 left the next clam
    // is asked.
    if (missing >= left) return 100;
  }
  return -1;
}

float SpecialMechanicsManager::GetGlobalMechanicsBoardCardsModificatior() const {
  // Ropes that are no longer active don't count, though the message names the size of the whole
  // list. Two active ropes give -2.
  const int active = static_cast<int>(
      std::ranges::count_if(ropes, [](const Ref<Rope>& rope) { return rope && rope->IsActive(); }));
  if (active > 0) {
    TheLevel().levelScenarioController().DebugMessage(
        "There are {0} ropes so board cards will by modified by {1}",
        static_cast<int>(ropes.size()), -active);
  }
  return static_cast<float>(-active);
}

// ---- For the bot

bool SpecialMechanicsManager::CheckIfCanPlayFurther() const {
  // With no pieces this is true, and one piece that can't go on makes it false.
  return std::ranges::all_of(
      AllItems(), [](const Ref<ISpecialMechanicsItem>& item) { return item->CanPlayFurther(); });
}

void SpecialMechanicsManager::OnWeedCardSpawned() {
  // Both last for one level, as StartGame resets them.
  wasWeedTaken = true;
  ++weedCardsTaken;
}
