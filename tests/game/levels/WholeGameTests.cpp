// Seeds are graded by the bot's games, so a player's games must be the same.

#include <algorithm>

#include "engine/TestFinger.h"
#include "game/Garden.h"
#include "game/HastyPlayer.h"
#include "levels/AdhocMinigameController.h"

namespace {

std::string PlayedFaces() {
  std::string faces;
  for (const auto& card : Manager::Get<MinigameManager>()->pile()->pilledCards) {
    faces += card->cardValues.ToString() + ", ";
  }
  return faces;
}

// Plays like the bot, with a finger: takes the first card that fits, or else draws.
void PlayByHand(App& app, const std::string& level, int seed) {
  MinigameManager& game = *Manager::Get<MinigameManager>();
  game.adhocMinigameController().debugSeed = seed;
  LoadLevelState::Play(level, 2);
  const auto wait = [&app](double seconds) {
    for (int frame = 0; frame < seconds * 60; ++frame) app.Step(1 / 60.0);
  };
  wait(10);
  while (!game.gameFinished()) {
    const Ref<BoardCard> top = game.pile()->PeekAtTopPileCard();
    const auto card = std::ranges::find_if(game.revealedBoardCards,
        [&top](const Ref<BoardCard>& card) { return top->cardItem->CheckMatch(*top, *card); });
    if (card == game.revealedBoardCards.end() && game.talon()->talonCards.empty()) return;

    const bool draws = card == game.revealedBoardCards.end();
    TestFinger{app}.Tap(draws ? game.talon()->PeekAtTopCard()->Owner() : (*card)->Owner());
    wait(1.5);
  }
}

}  // namespace

TEST_CASE("a player gets the cards that the bot gets with the same seed") {
  for (const int seed : {1, 6}) {  // a win and a loss
    CAPTURE(seed);
    std::string byBot;
    {
      Garden garden;
      HastyPlayer player(garden.app, "t3_b24");
      player.StartAgain(seed);
      player.PlayToEnd();
      byBot = PlayedFaces();
    }
    Garden garden;
    garden.app.Play(1);
    PlayByHand(garden.app, "t3_b24", seed);
    CHECK(byBot.size() > 300);
    CHECK(PlayedFaces() == byBot);
  }
}
