/*
 * Plays a level at random over and over and looks for faults in the game's state. The constructor
 * loads the level, and each call of Play restarts it with a seed, takes turns until the game is
 * over, given up or stuck, and returns the first problem with the turns that led to it. On the way
 * it compares the table before a move and after its undo, counts scene objects against the first
 * game, and reads the log for errors. Time passes only by App::Step, so every wait lets the game
 * run on.
 */
#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <deque>
#include <functional>
#include <map>
#include <random>
#include <set>
#include <string>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "framework/GameEvent.h"
#include "game/BoardCard.h"
#include "game/BoardCardItemNormal.h"
#include "game/BoardCardItemWild.h"
#include "game/LoadLevelState.h"
#include "game/LoseGameState.h"
#include "game/MinigameCardController.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/MinigameUndoController.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "game/WinGameState.h"
#include "levels/AdhocMinigameController.h"
#include "levels/MinigameBotController.h"
#include "levels/SolitaireBot.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/ClamCracker.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "mechanics/StreakManager.h"
#include "player/Purse.h"
#include "player/SagaStanding.h"
#include "screens/BlockInputType.h"
#include "screens/StateMachineManager.h"

// Plays levels as a player sees them, at any pace, takes moves back now and then, and gives up. It
// says what is wrong with the table afterwards, or which trace an undone move has left.
class RestlessPlayer {
 public:
  // In a running game, whose first scene is loaded.
  RestlessPlayer(App& app, const std::string& level) : app(app), game(TheLevel()) {
    game.levelProgress = 20;
    App::State<SagaStanding>().hasMap = false;  // it knows that he has won none
    // Reset before loading, so that the wait below can't take an earlier level for this one.
    game.levelGenerated = false;
    LoadLevelState::Play(level, 21);
    const auto begins = [this] {
      return game.levelGenerated && game.state() == GameState::Playing;
    };
    if (!WaitUntil(begins)) throw std::runtime_error("The level doesn't begin");
  }

  // "" when all is well, or else what is wrong and what he did last.
  std::string Play(int seed) {
    lastTurns.clear();
    const std::string problem = PlayToEnd(seed);
    return problem.empty() ? "" : fmt::format("{}, after {}", problem, fmt::join(lastTurns, ", "));
  }

  int wins = 0;
  // Set in Leave and not reset here: whoever calls Play again has to load a level first when it is
  // true.
  bool hasLeft = false;  // the level, which ends with a win or when he gives up

 private:
  std::string PlayToEnd(int seed) {
    // All choices come from this generator, so a seed makes the same draws again.
    random.seed(seed);
    for (const char* id : {"UNDO", "SCISSORS", "SHOVEL", "WILD_CARD"}) {
      // So many that he doesn't run out of tools within a game.
      Manager::Get<BoosterManager>()->playerBoosters[id] = 1000000;
    }
    game.minigameBotController().seed = seed;
    game.RestartGameNormal();
    Manager::Get<BoosterManager>()->OnMinigameStart();
    game.adhocMinigameController().GenerateSeed(game.levelName);
    App::State<Content>().Get<GameEvent>("events/LevelStart").Raise();
    if (!WaitUntil([this] { return game.state() == GameState::Playing; })) {
      return "it doesn't begin";
    }
    std::map<std::string, int> objects;
    CountObjects(WorldRoot(), objects);
    // Only the first game sets the measure. Later ones are compared with it and not with the game
    // before, so a slow growth adds up until it shows.
    if (objectsAtStart.empty()) objectsAtStart = objects;
    // With 40 objects of a name at the start, 65 still pass and 66 are reported. A name that
    // wasn't there at the start counts from 0.
    for (const auto& [name, count] : objects) {
      // Some are made once and stay, and the pool of cards grows by tens.
      if (count > objectsAtStart[name] + 25) return name + " is left over, game by game";
    }

    // The limit ends games in which undoing and tapping in vain go on without a result.
    for (int moves = 0; moves < 600 && !game.gameFinished(); ++moves) {
      // One turn in 40 is a test of undo, which may also end the game, hence the check after it.
      if (Below(40) == 0) {
        const std::string trace = TakeTurnAndUndo();
        if (!trace.empty()) return trace;
        if (game.gameFinished()) break;
      }
      if (!TakeTurn()) break;
      if (Below(200) == 0) return GiveUp();
      // After every eighth move the game has to come to rest within 30 seconds. In between, taps
      // may well fall into moves that are still under way.
      if (moves % 8 == 7 && !WaitUntil([this] { return IsGoingOn(); })) return FindProblem();
      // Pauses are 0.05, 0.2, 0.35 or 0.5 seconds, and a frame takes a thirtieth, so even the
      // shortest is longer than one.
      Wait(0.05 + Below(4) * 0.15);  // nobody taps twice within a frame
      const std::vector<std::string> errors = app.logger->TakeErrors();
      if (!errors.empty()) return errors[0];
    }
    if (game.gameFinished()) {
      // GiveUp returns before this, so only games that were played to the end count.
      ++wins;
      return Leave();
    }
    // A tool may find nothing to work on.
    if (Manager::Get<BoosterManager>()->currentBooster) {
      Manager::Get<BoosterManager>()->RevertBooster();
    }
    // Gives the last moves time to end, or FindProblem would report them as faults.
    Wait(4);
    return FindProblem();
  }

  // Whatever is going on.
  std::string GiveUp() {
    Note("giving up");
    if (const Ref<Purse> purse = game.purse()) purse->collectedItems = 0;  // or he would be warned
    game.GameOver();
    return Leave();
  }

  // Waits for the screen that shows a win or a loss, and either will do.
  std::string Leave() {
    hasLeft = true;
    const bool isShown = WaitUntil([] {
      return TheScreens().IsCurrentStateA<WinGameState>() ||
             TheScreens().IsCurrentStateA<LoseGameState>();
    });
    return isShown ? "" : "it is over, and that isn't shown";
  }

  // `count` must not be 0, so callers check first that a list has cards.
  size_t Below(size_t count) { return random() % count; }
  // Seconds of the game's clock, not of real time. It runs whole frames, so it may end slightly
  // late.
  void Wait(double seconds) {
    for (const double end = app.now + seconds; app.now < end;) app.Step(1 / 30.0);
  }
  bool WaitUntil(const std::function<bool()>& condition) {
    // The condition is checked before the first frame, and again after each one, so nothing passes
    // when it holds already.
    for (const double end = app.now + 30; !condition(); app.Step(1 / 30.0)) {
      if (app.now > end) return false;
    }
    return true;
  }

  static void CountObjects(const SceneObject& object, std::map<std::string, int>& counts) {
    // What hangs below an object that isn't alive isn't counted either.
    if (!object.Alive()) return;
    ++counts[object.name];
    for (const auto& child : object.Children()) CountObjects(*child, counts);
  }

  bool IsGoingOn() const {
    // A tool that waits for its card counts as rest, too, since the game won't go on by itself
    // then.
    return game.state() == GameState::Playing || game.gameFinished() ||
           Manager::Get<BoosterManager>()->currentBooster;
  }

  void Note(std::string turn) {
    constexpr size_t told = 12;
    lastTurns.push_back(std::move(turn));
    // Keeps the last 12 turns, enough to tell how a problem came about.
    if (lastTurns.size() > told) lastTurns.pop_front();
  }
  void Tap(BoardCard& card) {
    // Noted before the tap, which may change the card.
    Note(fmt::format("{} ({})", card.ToString(), card.cardItem->id));
    card.OnPointerDown({});
  }

  // False when there is nothing left to do.
  bool TakeTurn() {
    // One turn in 8 is an undo, if there is something to undo, and one in 30 of the others uses a
    // tool.
    if (Below(8) == 0 && game.minigameUndoController().CheckIfCanUndoCard()) {
      Note("undo");
      game.Undo(0);
      return true;
    }
    // A reference, so after the tool's wait below it shows the cards that are open by then.
    const auto& open = game.revealedBoardCards;
    if (Below(30) == 0) {
      constexpr const char* tools[] = {"SCISSORS", "SHOVEL", "WILD_CARD"};
      Note(tools[Below(3)]);
      // The tool's id is what has just been noted, so nothing may be noted in between.
      game.minigameState->connector()->InvokeBoosterWithId(lastTurns.back());
      // Waits 0, 0.3 or 0.6 seconds, so the tap may come before the tool is ready.
      Wait(Below(3) * 0.3);
      if (!open.empty()) Tap(*open[Below(open.size())]);
      return true;
    }
    const auto fitting = game.minigameBotController().bot().GetFirstMatches();
    // Nine times in ten he takes a card that fits, if there is one. Otherwise he taps any open
    // card once in ten times, and else draws. If a card fits but the talon is empty, he may also
    // do nothing, which still counts as a turn.
    if (!fitting.empty() && Below(10) != 0) {
      Tap(*fitting[Below(fitting.size())]);
    } else if (!open.empty() && Below(10) == 0) {
      Tap(*open[Below(open.size())]);  // it may refuse
    } else if (!game.talon()->talonCards.empty()) {
      Note("draw " + game.talon()->PeekAtTopCard()->cardItem->id);
      game.talon()->PeekAtTopCard()->OnPointerDown({});
    } else if (fitting.empty()) {
      // Cards may still come: by a streak, or out of a clam.
      Wait(3);
      // Looks again after the wait, and ends the game's turns only if there is neither a card to
      // draw nor one that fits.
      return !game.talon()->talonCards.empty() ||
             !game.minigameBotController().bot().GetFirstMatches().empty();
    }
    return true;
  }

  // With time for both, the table is as before.
  std::string TakeTurnAndUndo() {
    // Time for all movement to end before each look at the table: before the move, after it, and
    // after the undo. A shorter wait could show cards on their way as a difference.
    constexpr double restSeconds = 6;
    Wait(restSeconds);
    const auto fitting = game.minigameBotController().bot().GetFirstMatches();
    const bool isPlayersTurn = game.state() == GameState::Playing && !game.gameFinished() &&
                               game.inputBlock() == BlockInputType::None;
    // "" also stands for a test that couldn't be made, here and below.
    if (!isPlayersTurn || (fitting.empty() && game.talon()->talonCards.empty())) return "";

    const std::string before = DescribeTable();
    const size_t staying = CountWhatNeverComesBack();
    // Two times in three he takes a fitting card, if there is one, and else he draws.
    if (!fitting.empty() && Below(3) != 0) {
      Tap(*fitting[Below(fitting.size())]);
    } else if (!game.talon()->talonCards.empty()) {
      Note("draw " + game.talon()->PeekAtTopCard()->cardItem->id);
      game.talon()->PeekAtTopCard()->OnPointerDown({});
    } else {
      return "";
    }
    Wait(restSeconds);
    // Such a move can't be taken back as a whole, so the tables would differ without a fault.
    if (game.gameFinished() || CountWhatNeverComesBack() != staying) return "";
    if (!game.minigameUndoController().CheckIfCanUndoCard()) return "";
    Note("undo");
    game.Undo(0);
    Wait(restSeconds);
    const std::string after = DescribeTable();
    return before == after ? "" : fmt::format("undo has made of\n{}this:\n{}", before, after);
  }

  // Opened pieces, and cards that have given what they had.
  size_t CountWhatNeverComesBack() const {
    const SpecialMechanicsManager& pieces = *Manager::Get<SpecialMechanicsManager>();
    return pieces.cookies.size() + pieces.butterflies.size() + pieces.blankets.size() +
           std::ranges::count_if(game.boardCards, [](const Ref<BoardCard>& card) {
             // Counts the cards on the board that are neither normal nor wild. The number falls
             // when one of them goes.
             return !dynamic_cast<BoardCardItemNormal*>(card->cardItem.Get()) &&
                    !dynamic_cast<BoardCardItemWild*>(card->cardItem.Get());
           });
  }

  std::string DescribeTable() const {
    const auto describe = [](const Ref<BoardCard>& card) {
      return fmt::format("{} {}", card->GetElementId(), card->cardItem->id);
    };
    std::string text = "pile:";
    // Pile and talon are told in their order, since undo has to restore that as well.
    for (const auto& card : game.pile()->pilledCards) {
      text += ' ' + describe(card) + (card->IsVisible() ? "," : " unseen,");
    }
    text += "\ntalon:";
    for (const auto& card : game.talon()->talonCards) text += ' ' + describe(card) + ',';
    const StreakManager& streaks = *Manager::Get<StreakManager>();
    text +=
        fmt::format("\nstreak: {} of {}\n", streaks.currentStreakValue, streaks.currentMaxStreak);
    // Sorted, so that the order of the clams makes no difference, while two with the same number
    // both stay.
    std::multiset<int> clams;
    for (const auto& clam : Manager::Get<SpecialMechanicsManager>()->clamCrackers) {
      clams.insert(clam->GetStreakLeftToOpen());
    }
    text += fmt::format("clams: {}\n", fmt::join(clams, ", "));

    // Sorted by id, as a card that comes back may stand at another place in the list.
    std::map<int, std::string> board;
    for (const Ref<BoardCard>& card : game.boardCards) {
      // Place and size are rounded to hundredths below, so 1.234 becomes 123, and tiny differences
      // from an animation don't count.
      const Vec3 place = card->Owner().WorldPosition();
      const Vec3 size = card->visualization->scale * card->normalVisualizationTransform->scale;
      const bool isOpen = card->currentState == CardState::OnBoardRevealed;
      // Those that are held may lie face up or down.
      board[card->GetElementId()] =
          fmt::format("{} {}{} at {}, {}, {} hundredths large\n", describe(card),
              card->isBlocked ? "held"
              : isOpen        ? card->ToString()
                              : "covered",
              card->IsUnderVine() ? ", under a vine" : "", std::lround(100 * place.x),
              std::lround(100 * place.y), std::lround(100 * size.x));
    }
    for (const auto& [id, card] : board) text += card;
    return text;
  }

  // Expects a table at rest and returns the first thing that is wrong, or "". Locks and cards on
  // their way come first, because the checks of single cards mean little while those last.
  std::string FindProblem() {
    if (game.inputBlock() != BlockInputType::None) return "an input is still locked";
    if (!game.cardsMovingToPile.IsFree()) return "a card still counts as moving";
    if (!game.cardsToCome.IsFree()) return "cards are still to come";
    if (Manager::Get<BoosterManager>()->CheckIfBoosterIsActive()) return "a tool is still at work";
    if (!game.checkCardOnPile) return "every card fits";
    if (game.state() != GameState::Playing) {
      return fmt::format("its state is {}", NameOf(game.state()));
    }
    for (const Ref<BoardCard>& card : game.boardCards) {
      const bool isOpen = card->currentState == CardState::OnBoardRevealed;
      const std::string name =
          card->ToString() + " (" + std::to_string(card->GetElementId()) + ") ";
      // Checked in both directions: a card that is free has to be open, and an open one has to be
      // on top. One that is held may be either, as long as nothing covers it when open.
      const bool isFree = card->IsTop() && !card->isBlocked;
      if (isFree && !isOpen) return name + "lies free and stays face down";
      if (isOpen && !card->IsTop()) return name + "is open below a card or a blanket";
      // Only cards that can be revealed need a face.
      if (isOpen && card->cardItem->isRevealable && !card->cardValues.CheckIfCardIsSet()) {
        return name + "has no face";
      }
    }
    return "";
  }

  // Both are references, so the app and its game have to outlive this player.
  App& app;
  MinigameManager& game;
  std::mt19937 random;
  // By name, from the first game, and kept for all later ones.
  std::map<std::string, int> objectsAtStart;
  std::deque<std::string> lastTurns;
};
