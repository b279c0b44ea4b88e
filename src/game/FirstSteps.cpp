/*
 * Picks, frame by frame, the sentence that suits the player's situation, and makes a fitting card
 * blink when no move has come for a while. Update decides, Say changes the text only when the
 * sentence is a new one, and once enough levels are done the object switches itself off in favour
 * of its successor.
 */
#include "game/FirstSteps.h"

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Text.h"
#include "game/BoardCard.h"
#include "game/MinigameManager.h"
#include "game/Pile.h"
#include "game/Talon.h"
#include "model/TranslationsManager.h"

DESCRIBE(FirstSteps, levels, hintAfter, sentence, animator, afterwards)

void FirstSteps::Update() {
  MinigameManager& game = TheLevel();
  if (game.levelProgress >= levels) {
    if (afterwards) afterwards->SetActive(true);
    return Owner().SetActive(false);
  }
  const bool isDealt = game.pile() && !game.pile()->pilledCards.empty();
  if (isDealt && game.state() == GameState::Dealing) return;  // a prize flies in: she just watches
  if (!isDealt || game.state() != GameState::Playing || game.gameFinished()) return Say("");

  const bool fits = game.IsMatchingCardOnBoard();
  const size_t played = game.pile()->pilledCards.size();
  // Any change of the pile's size counts as a move, also when it shrinks. The exchange stores the
  // new size in the same step.
  if (played != std::exchange(moves, played)) waited = 0;
  waited += App::Current().frameTime;
  if (waited > hintAfter) {
    // Starts again even if no card fits, so the next blink is a full hintAfter away.
    waited = 0;
    if (fits) ShowFittingCard();
  }
  if (!fits && game.talon()->talonCards.empty()) return Say("");
  Say(!fits ? "first.steps.draw" : played < 3 ? "first.steps.take" : "first.steps.streak");
}

void FirstSteps::Say(const std::string& key) {
  // Update asks in each frame; without this the animator would be triggered each time. When
  // hiding, the old text is left in place.
  if (key == said) return;
  if (!key.empty()) TranslationsManager::LocalizeTextHolder(sentence, key);
  animator->Trigger(key.empty() ? "Hide" : "Show");
  said = key;
}

void FirstSteps::ShowFittingCard() const {
  MinigameManager& game = TheLevel();
  for (const Ref<BoardCard>& card : game.revealedBoardCards) {
    if (game.pile()->CanAddToPile(*card)) return card->Blink(false);
  }
}
