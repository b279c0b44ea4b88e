#pragma once

#include <algorithm>
#include <functional>
#include <stdexcept>
#include <vector>

#include "game/BoardCard.h"
#include "game/BoardCardItem.h"
#include "game/LoadLevelState.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "levels/MinigameBotController.h"
#include "screens/StateMachineManager.h"

// The free cards that go on the pile, in the order of the level's file.
inline std::vector<Ref<BoardCard>> CardsThatFit(MinigameManager& game) {
  const Ref<BoardCard> top = game.pile()->PeekAtTopPileCard();
  std::vector<Ref<BoardCard>> cards = game.revealedBoardCards;
  std::erase_if(cards, [&](const Ref<BoardCard>& card) {
    return !top->cardItem->CheckMatch(*top, *card) ||
           game.CheckIfIsDoublingWildCards(card->cardItem.Get());
  });
  std::ranges::stable_sort(
      cards, {}, [](const Ref<BoardCard>& card) { return card->GetElementId(); });
  return cards;
}

// Opens levels and plays them while the bot is on: it takes a card that fits, or else draws.
// Everything that it does goes through the game's own operations, so whole games take a moment.
class HastyPlayer {
 public:
  // In a running game, whose first scene is loaded.
  HastyPlayer(App& app, const std::string& levelName) : game(*Manager::Get<MinigameManager>()) {
    game.SetBotEnabled(true);
    game.levelGenerated = false;
    LoadLevelState::Play(levelName, 1);
    for (const double end = app.now + 60; !game.levelGenerated; app.Advance(1 / 60.0)) {
      if (app.now > end) throw std::runtime_error("The level doesn't begin");
    }
  }

  void StartAgain(int seed) {
    constexpr int gamesInAFrame = 20;  // what a game leaves is freed when the frame ends
    if (++gamesPlayed % gamesInAFrame == 0) App::Current().Step(0.01);
    game.minigameBotController().seed = seed;
    game.RestartGameBot();
    game.StartGame();
  }

  bool PlayToEnd() {  // true for a win
    while (!game.gameFinished()) {
      if (const auto cards = CardsThatFit(game); !cards.empty()) {
        const Ref<BoardCard> card = cards[choose(cards)];
        card->cardItem->Play(*card, true);
      } else if (game.talon()->talonCards.empty()) {
        return false;
      } else {
        game.GetTaloonCard();
      }
    }
    return true;
  }

  MinigameManager& game;
  int gamesPlayed = 0;

  // Which of the cards that fit is taken.
  std::function<size_t(const std::vector<Ref<BoardCard>>& fitting)> choose = [](const auto&) {
    return 0;
  };
};
