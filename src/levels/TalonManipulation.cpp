/*
 * Before a draw, plays the rest of the game through in thought and, if it would end otherwise than
 * meant, swaps the face of a talon card for one from the deck of the deal. HandleDraw repeats
 * ChangeOneCard, and each round simulates anew, so a later swap builds on the earlier ones. The
 * simulation moves the real card objects and the game's own list of open cards. It therefore has
 * to run, be judged and be searched for a new face while a TableAsItLies is alive, and the swap
 * itself comes after that has put the cards back.
 */
#include "levels/TalonManipulation.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/Log.h"
#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/MinigameManager.h"
#include "game/Talon.h"
#include "levels/BotInfo.h"
#include "levels/DifficultyRequirement.h"
#include "levels/SolitaireBot.h"
#include "levels/deal/LevelScenarioController.h"
#include "mechanics/CardMechanicsController.h"
#include "model/DifficultyModule.h"
#include "model/ModelManager.h"

namespace {

// Remembers the table, and puts it back in the end.
class TableAsItLies {
 public:
  // Takes down the two things that Simulate writes on a card, its state and its vine, and copies
  // the list of open cards whole. Faces are not kept here.
  explicit TableAsItLies(MinigameManager& game) : game(game), openCards(game.revealedBoardCards) {
    for (const auto* cards : {&game.boardCards, &game.talon()->talonCards}) {
      for (const Ref<BoardCard>& card : *cards) {
        states.push_back({card, card->currentState, card->IsUnderVine()});
      }
    }
  }
  TableAsItLies(const TableAsItLies&) = delete;

  ~TableAsItLies() {
    for (const auto& [card, state, isUnderVine] : states) {
      card->currentState = state;
      card->cardMechanicsController->isUnderVine = isUnderVine;
    }
    game.revealedBoardCards = openCards;
  }

 private:
  struct CardInfo {
    Ref<BoardCard> card;
    CardState state;
    bool wasUnderVine;
  };

  MinigameManager& game;
  const std::vector<Ref<BoardCard>> openCards;
  std::vector<CardInfo> states;
};

bool IsOnPile(const Ref<BoardCard>& card) { return card->currentState == CardState::Pile; }

bool Accepts(BoardCard& card, const Ref<BoardCard>& next) {
  return card.cardItem->CheckMatch(card, *next);
}

}  // namespace

TalonManipulation::TalonManipulation(
    SolitaireBot& bot, MinigameManager& manager, const TalonLoseManiputalionConfig& situations)
    : bot(bot),
      minigameManager(manager),
      situations(situations),
      maxPositiveManipulations(
          ModelManager::GetModule<DifficultyModule>()->GetMaxPositiveManipulations()),
      maxNegativeManipulations(
          ModelManager::GetModule<DifficultyModule>()->GetMaxNegativeManipulations()) {}

// One draw changes at most ten cards. The count goes up once for each draw, even if nothing
// changed, and after the loop, so that all runs of a draw are held against the same limit.
void TalonManipulation::HandleDraw(bool shouldWin) {
  constexpr int mostRuns = 10;
  int run = 1;
  while (run <= mostRuns && ChangeOneCard(shouldWin, run)) ++run;
  ++manipulationCount;
}

bool TalonManipulation::ChangeOneCard(bool shouldWin, int run) {
  NewFace found;
  {
    // Has to outlive FindFace, which picks its targets by the states that the simulated game left
    // on the cards.
    const TableAsItLies table(minigameManager);
    const Simulation end = Simulate();
    if (IsChangeWanted(end, shouldWin, run)) found = FindFace(end, shouldWin);
  }
  if (!found.card) return false;

  const Card former = found.card->cardValues;
  DeckOfCards& deck = minigameManager.levelScenarioController().deck;
  // The former face goes back before the new one leaves. In the other order a deck with one face
  // left would run empty for a moment, and RemoveCardFromDeck would fill it up again.
  deck.AddToDeck(former.color, former.value);
  found.card->SetVisualisation(found.face.color, found.face.value, true);
  deck.RemoveCardFromDeck(found.face.color, found.face.value);
  Log(fmt::format(
      "[BOT] RUN: {} NEW: {} {}", run, ToString(found.face.value), ToString(found.face.color)));
  Log(fmt::format("[BOT] RUN: {} OLD: {} {}", run, ToString(former.value), ToString(former.color)));
  return true;
}

// Plays on cards that lie where they lay: only what they count as changes.
TalonManipulation::Simulation TalonManipulation::Simulate() {
  // The lists are copies, but their cards are the ones on the table. The talon is turned round
  // because its next card lies at the back.
  Simulation game{
      .boardCards = minigameManager.boardCards, .talonCards = minigameManager.talon()->talonCards};
  std::ranges::reverse(game.talonCards);
  // A reference, so that the list always shows the table of the simulated game; Describe later
  // reads what is left in it.
  Cards& open = minigameManager.revealedBoardCards;

  for (const Ref<BoardCard>& drawn : game.talonCards) {
    Ref<BoardCard> top = drawn;
    for (;;) {
      Cards matches = open;
      std::erase_if(matches, [&top](const Ref<BoardCard>& card) { return !Accepts(*top, card); });
      if (matches.empty()) break;

      top = bot.TakeBoardCard(*top, matches);
      top->currentState = CardState::Pile;
      std::erase(open, top);
      if (top->IsUnderVine()) {
        top->cardMechanicsController->isUnderVine = false;  // the cut takes a card, too
        continue;
      }
      ++game.taken;
      for (const Ref<BoardCard>& below : top->belowCards) {
        // A card opens when the last card above it is on the pile: one that lies under two others
        // stays hidden after the first is taken. Asking for the hidden state keeps a card from
        // being opened twice.
        const bool isFree = below && below->currentState == CardState::OnBoardHidden &&
                            std::ranges::all_of(below->aboveCards, IsOnPile);
        if (!isFree) continue;
        below->currentState = CardState::OnBoardRevealed;
        open.push_back(below);
      }
    }
    // The top differs from the drawn card as soon as one board card went on it.
    game.hasMatch.push_back(top != drawn);
    if (!game.IsLost()) break;
  }
  // Leaves out talon cards that were not needed, so that both lists have one entry for each draw.
  // A game won with the third of eight cards keeps three.
  game.talonCards.resize(game.hasMatch.size());
  return game;
}

bool TalonManipulation::IsChangeWanted(const Simulation& end, bool shouldWin, int run) const {
  // With a limit of 3, the draws that find a count of 0, 1 or 2 may still change cards.
  if (shouldWin) return end.IsLost() && manipulationCount < maxPositiveManipulations;
  if (!end.IsLost()) return manipulationCount < maxNegativeManipulations;

  // It is lost as it should be. Once in a level it may still be made to look better.
  const bool isFirst = run == 1 && manipulationCount == 0;
  return isFirst && !situations.CheckIfMetAnySituation(Describe(end));
}

BotInfo TalonManipulation::Describe(const Simulation& end) const {
  const size_t cut = bot.GetBestCut().size();
  // A cut counts if it takes all open cards and more than one: three of three give a minScissors
  // of 1, one of one gives 0.
  const bool cutWins = cut > 1 && cut == minigameManager.revealedBoardCards.size();
  return {.cardsLeftOnBoard =
              static_cast<int>(std::ranges::count_if(end.boardCards, std::not_fn(IsOnPile))),
      .stacks = bot.InterpretShovel(),
      .minScissors = cutWins ? 1 : 0};
}

// To win, a card of the talon that was of no use takes a face on which an open card goes; to lose,
// one that was of use takes a face that refuses a card.
TalonManipulation::NewFace TalonManipulation::FindFace(const Simulation& end, bool win) const {
  // To win, the targets are the open cards that were left over; to lose, the cards that were
  // taken.
  Cards targets = end.boardCards;
  std::erase_if(targets, [win](const Ref<BoardCard>& card) {
    return card->currentState != (win ? CardState::OnBoardRevealed : CardState::Pile);
  });
  const std::vector<Card> faces = minigameManager.levelScenarioController().deck.allCards;
  // Goes in the order of the draws, so the earliest card for which a face is found gets changed.
  for (size_t i = 0; i < end.talonCards.size(); ++i) {
    if (end.hasMatch[i] == win) continue;
    BoardCard& card = *end.talonCards[i];
    const Card former = card.cardValues;
    // Tries the face on the card itself, because the match is asked of the card's item. One
    // fitting target is enough; whether the game then ends as meant, the next run's simulation
    // tells.
    const auto isWanted = [&](const Card& face) {
      card.SetValues(face.color, face.value, former.cardId);
      return std::ranges::any_of(
          targets, [&](const Ref<BoardCard>& target) { return Accepts(card, target) == win; });
    };
    const auto face = std::ranges::find_if(faces, isWanted);
    // Undoes the last face tried, found or not, since TableAsItLies would not.
    card.cardValues = former;
    if (face != faces.end()) return {card, *face};
  }
  return {};
}
