// Boosters that are chosen first, and then used on a card.

#include "engine/Animator.h"
#include "engine/App.h"
#include "game/BoardCard.h"
#include "game/LevelEvents.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "levels/DifficultyManager.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/PlayerBooster.h"
#include "mechanics/Reward.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "player/CurrencyManager.h"
#include "presentation/ScreenEffectsManager.h"
#include "screens/StateMachineManager.h"

// The screen is darkened by the first value, while cards and pieces fade to the second. Fading
// them to 1 brings them back.
constexpr float dark = 0.7f, cardsInTheDark = 0.3f, fadeSeconds = 1;

// Payment is checked last, so the popup about coins appears only when nothing else stands in the
// way. Having a current booster is enough to refuse, which is why UsePlayerBoost deals with that
// case before it asks.
bool BoosterManager::CheckIfCanUseBooster(PlayerBooster& booster) {
  const MinigameManager& game = TheLevel();
  if (isBoosterRunning() || currentBooster || game.state() != GameState::Playing) return false;
  if (TheLevel().gameFinished() || !booster.boosterItem->reward->CanBeClaimed()) return false;
  if (game.CheckIfInputIsBlocked(BlockInputType::Booster)) return false;
  if (game.CheckIfInputIsBlocked(BlockInputType::Talon)) return false;
  if (CanPay(booster)) return true;
  ShowTooFewCoins(Do([] { CurrencyManager::OfferFriends({}); }));
  return false;
}

void BoosterManager::UsePlayerBoost(PlayerBooster& booster) {
  // This has to come before the check, which would refuse because a booster is already chosen.
  // Outside a lesson, a tap on a different tool does get refused there, and the chosen one stays.
  if (currentBooster.Get() == &booster) return RevertBooster();
  const bool isLesson = TheScreens().IsStateInStack("TutorialState");
  if (isLesson) RevertBooster();  // the lesson is about another one
  if (!CheckIfCanUseBooster(booster)) return;

  const BoosterItem& item = *booster.boosterItem;
  currentBooster = booster;
  isTaught = isLesson;
  boosterActive = boosterCardClicked = false;
  boosterCurrentWaitTime = 0;
  booster.Get<Animator>().Trigger("Pressed");
  TheLevel().SetState(GameState::Booster);
  TheLevel().EnableCardChecking(!item.disableCardChecking);
  FadeOutAllCards(CardState::OnBoardRevealed);
  if (!item.promptText.empty()) {
    TheLevel().minigameState->ShowPrompt(item.title, item.promptText, item.reward->sprite);
  }
  // Without a waiting time it begins right here. With one of 3 seconds, Update starts it once the
  // summed frame times reach 3, or sooner if its card is tapped or a card is added to the pile.
  if (item.waitTime <= 0) InitBooster();
}

void BoosterManager::Update() {
  if (!currentBooster || boosterActive || TheLevel().state() != GameState::Booster) return;
  boosterCurrentWaitTime += App::Current().realFrameTime;
  if (boosterCardClicked || boosterCurrentWaitTime >= currentBooster->boosterItem->waitTime) {
    InitBooster();
  }
}

void BoosterManager::OnCardAddedToPile() {
  if (currentBooster && !boosterActive && TheLevel().state() == GameState::Booster) InitBooster();
}

void BoosterManager::InitBooster() {
  const BoosterItem& item = *currentBooster->boosterItem;
  // Set before the reward is claimed, so that if the claim puts a card on the pile,
  // OnCardAddedToPile doesn't start the booster a second time.
  boosterActive = true;
  item.reward->ClaimReward(item.boosterAmount, false);
  rewardReceivedEvent->received = item.reward;
  rewardReceivedEvent->Raise();
  // A tool that waits for a tap stays chosen and isn't charged here, so RevertBooster can still
  // put it back for free.
  if (!item.waitForInput) OnBoosterUsed();
}

void BoosterManager::OnBoosterUsed() {
  if (!isTaught) ++nonUndoBoostersUsed;
  Manager::Get<DifficultyManager>()->AddBoosterCount(
      currentBooster->boosterItem->countToChangeDifficulty);
  // ResetBooster charges the current booster and clears it, but LetGo needs it once more for its
  // Animator. It is therefore remembered and put back in between.
  const Ref<Booster> used = currentBooster;
  ResetBooster();
  currentBooster = used;
  LetGo();
}

// Does nothing when no booster is chosen, so it can be called at any time. LetGo leaves the
// darkness as it is, hence the separate fade afterwards.
void BoosterManager::RevertBooster() {
  if (!currentBooster) return;
  LetGo();
  FadeInAllCards();
}

// There must be a current booster, since its Animator is used without a check. Card checking is
// switched on again whether or not this booster had turned it off.
void BoosterManager::LetGo() {
  const Ref<Booster> chosen = std::exchange(currentBooster, nullptr);
  boosterActive = false;
  TheLevel().EnableCardChecking(true);
  DisableCardsForBoosters();
  if (TheLevel().minigameState) TheLevel().minigameState->HidePrompt();
  chosen->Get<Animator>().Trigger("Idle");
  TheLevel().GoOn();
}

bool BoosterManager::IsBlockingCardPicking() const {
  return currentBooster && currentBooster->boosterItem->blockPickingCards;
}

// ---- The next tap is for the tool

void BoosterManager::EnableCardsForScissors() {
  cutCardsCount = 0;
  for (const Ref<BoardCard>& card : TheLevel().revealedBoardCards) card->EnableForScissors();
}

void BoosterManager::EnableCardsForShovel() {
  for (const Ref<BoardCard>& card : TheLevel().revealedBoardCards) card->EnableForShovel();
}

void BoosterManager::OnCardRevealed(BoardCard& card) {
  // A card that opens while the tool waits for its tap has missed the first claim and was faded
  // with the rest. It is made usable and brightened here.
  if (!currentBooster || !boosterActive || !currentBooster->boosterItem->waitForInput) return;
  currentBooster->boosterItem->reward->ClaimReward(1, false);  // once more for all open cards
  card.FadeCard(1, fadeSeconds);
}

void BoosterManager::DisableCardsForBoosters() {
  // This goes through all board cards, not just the open ones, so a card is also reset if it was
  // enabled earlier and has since been covered.
  for (const Ref<BoardCard>& card : TheLevel().boardCards) card->DisableBoosters();
}

// ---- The dark

void BoosterManager::FadeOutAllCards(CardState stateToOmmit) {
  isDark = true;
  if (ScreenEffectsManager* effects = Manager::Get<ScreenEffectsManager>()) {
    effects->FadeOut(false, fadeSeconds, dark, 0);
  }
  TheLevel().FadeAllCards(stateToOmmit, cardsInTheDark, fadeSeconds);
  Manager::Get<SpecialMechanicsManager>()->FadePieces(cardsInTheDark, fadeSeconds);
}

void BoosterManager::FadeInAllCards() {
  // Reads and clears the flag in one step. A second call, or a level start on a bright board,
  // therefore plays no fade.
  if (!std::exchange(isDark, false)) return;
  if (ScreenEffectsManager* effects = Manager::Get<ScreenEffectsManager>()) {
    effects->FadeIn(false, fadeSeconds, 0, dark);
  }
  // Without a pile the cards are left alone, but the pieces are still brightened.
  if (TheLevel().pile()) TheLevel().FadeAllCards(CardState::None, 1, fadeSeconds);
  Manager::Get<SpecialMechanicsManager>()->FadePieces(1, fadeSeconds);
}
