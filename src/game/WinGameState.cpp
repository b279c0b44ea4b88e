/*
 * Runs the screen after a won level: it counts up the coins, lands the stars, saves the result and
 * leads back to the garden. Fill hands the start parameter to the connector, whose operations are
 * then called by the layout's clips. The player's click saves the result, and GoToGarden follows
 * as the action handed to that save. On the way out the rewards are sent flying from the layout's
 * anchors, so this has to happen before the level is unloaded. Quitting without a click saves the
 * same result with nothing to follow.
 */
#include "game/WinGameState.h"

#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "framework/PositionVariables.h"
#include "game/MinigameManager.h"
#include "game/MinigameState.h"
#include "levels/MinigameBotController.h"
#include "library/AmountText.h"
#include "mechanics/SpecialItemsManager.h"
#include "mechanics/SpecialMechanicsManager.h"
#include "model/TranslationsManager.h"
#include "player/CreditsPanel.h"
#include "player/CurrencyManager.h"
#include "player/GameplayManager.h"
#include "player/LeagueStanding.h"
#include "player/PlayerDataManager.h"
#include "player/SagaStanding.h"
#include "player/SpecialItemBadge.h"
#include "player/StarsPanel.h"
#include "presentation/CoinsEffect.h"
#include "presentation/ScreenEffectsManager.h"
#include "screens/StateMachineManager.h"
#include "sound/AudioManager.h"

DESCRIBE(WinGameStateConnector, keyAnchor, keysParent, animator, titleText, levelCoinsText,
    streakCoinsText, cardsCoinsText, purseCoinsText, sumCoinsText, purseCoinsLabel, winStarAnchors,
    specialItemBadge, creditsPanel, coinsTemplate, starsLanded, LandNextStar, OnStarsLanded,
    CountCoins, CountSum, ThrowCoins, AnimateCoinsCounter)
DESCRIBE(
    WinGameState, starsPanelPosition, leaguePanelPosition, mapTemplateResource, LevelFinishRequest)

int WinGameStateParam::GetLevelSum() const {
  // The streak coins stay out of it. With 185 for cards, 50 for the level and an empty purse it
  // gives 235, or 470 when doubled, while GetSum would also add 60 for streaks and give 295.
  return (cardsCoins + levelCoins + purseCoins) * (hadDoubleCurrency ? 2 : 1);
}

// ---- What the player sees

void WinGameStateConnector::Validate() const {
  // LandNextStar and TakeAlong index this list by star, so a layout with fewer anchors would throw
  // in the middle of the win. Checked here, it fails early.
  if (winStarAnchors.size() != 3) throw std::runtime_error("It needs three winStarAnchors");
  animator->NeedsTriggers({"Stars"});
  animator->NeedsCalls({"LandNextStar", "OnStarsLanded", "CountCoins", "CountSum", "ThrowCoins",
      "AnimateCoinsCounter"});
}

void WinGameStateConnector::Init(const WinGameStateParam& won) {
  parameter = won;
  const auto& mechanics = Manager::Get<SpecialMechanicsManager>();
  // The label depends on the mechanic and not on the amount, so a level with a purse shows it even
  // at 0 coins.
  purseCoinsLabel->SetActive(mechanics->HasMechanic(GameMechanic::ScCard));
  keysParent->SetActive(!won.isReplay);
  const LeagueStanding& league = App::State<LeagueStanding>();
  titleText->SetText(league.hasOwnLevels
                         ? fmt::format("{} {}", Translate("level.tournament"), league.ownLevel)
                         : fmt::format("{} {}", Translate("level"), won.levelNum));
  const SpecialItemsManager& items = *Manager::Get<SpecialItemsManager>();
  specialItemBadge->Init(items.GetSpecialItemSprite(), items.collectedItems);
  creditsPanel->SetCurrency(won.initialCoins);
  // Set last, when all texts and counters are filled: this number decides how many stars the clips
  // let fall.
  animator->Set("Stars", won.starsCount);
}

void WinGameStateConnector::LandNextStar() {
  // The first call lands anchor 0, the next one anchor 1. A call more than there are anchors
  // throws, because at() checks the index.
  winStarAnchors.at(landedStars++)->Get<Animator>().Trigger("Land");
}

void WinGameStateConnector::OnStarsLanded() {
  for (const Binding& call : starsLanded) call();
}

// Runs from 0 to the amount in half a second. The tween yields fractions, which are rounded to
// whole coins before they are written. The format is only known at run time, hence fmt::runtime.
static void CountUp(Text& text, int coins, const char* format = "{}") {
  const auto show = [&text, format](float shown) {
    text.SetText(fmt::format(fmt::runtime(format), AmountText(std::lround(shown))));
  };
  ChangeValue(text.Owner(), 0, static_cast<float>(coins), text.Do(show),
      {.seconds = 0.5f, .ease = TweenEaseType::easeOutQuad});
}

void WinGameStateConnector::CountCoins() {
  CountUp(*cardsCoinsText, parameter.cardsCoins);
  CountUp(*streakCoinsText, parameter.streakCoins);
  CountUp(*levelCoinsText, parameter.levelCoins);
  CountUp(*purseCoinsText, parameter.purseCoins);
}

void WinGameStateConnector::CountSum() {
  // The number itself is not doubled; the doubling is written beside it, so 295 coins read "295 X
  // 2".
  CountUp(*sumCoinsText, parameter.GetSum(), parameter.hadDoubleCurrency ? "{} X 2" : "{}");
}

void WinGameStateConnector::ThrowCoins() {
  CoinsEffect::Throw(*coinsTemplate, sumCoinsText->Owner().WorldPosition(), *creditsPanel);
}

void WinGameStateConnector::AnimateCoinsCounter() {
  // Adds what GetLevelSum gives and not the sum on show: the streak coins were paid during the
  // level and would otherwise count twice.
  creditsPanel->OnCurrencyChange(parameter.GetLevelSum(), 1, true);
}

// ---- What happens

StartParameterPtr WinGameState::Sample() {
  MinigameState::ShowEndedLevel();
  auto won = std::make_shared<WinGameStateParam>();
  won->initialCoins = 1240;
  won->cardsCoins = 185, won->streakCoins = 60, won->levelCoins = 50;
  won->levelNum = 12, won->starsCount = 3;
  return won;
}

// A league with its own levels goes before the map, so the map's layout is used only outside such
// a league.
std::string WinGameState::GetPathToTemplate() const {
  if (App::State<LeagueStanding>().hasOwnLevels) return "screens/WinGameLeague";
  return App::State<SagaStanding>().hasMap ? mapTemplateResource
                                           : UILayoutState::GetPathToTemplate();
}

void WinGameState::Fill(WinGameStateConnector& ui) {
  // A flag left over from an earlier win would make LevelFinishRequest return at once and keep
  // OnQuit from saving.
  buttonClicked = false;
  ui.Init(*startParam);
  Manager::Get<ScreenEffectsManager>()->FadeOut(false, 1, 0.5f, 0);
  Manager::Get<AudioManager>()->PlayProperMusic(MusicType::Win);
  Manager::Get<GameplayManager>()->OnLevelFinished(true);
}

// Who closes the game here has won the level all the same.
void WinGameState::OnQuit() {
  // After a click the save is already under way, and a second one would report the same win twice.
  // The empty action means that nothing follows the save.
  if (connector() && !buttonClicked) SaveResult({});
}

void WinGameState::LevelFinishRequest() {
  // The exchange sets the flag and tells its old value in one step, so a double click or the
  // system button after a click does nothing.
  if (std::exchange(buttonClicked, true)) return;
  SaveResult(Do(&WinGameState::GoToGarden));
}

void WinGameState::SaveResult(Action then) {
  PlayerDataManager& player = *Manager::Get<PlayerDataManager>();
  player.SaveMinigameResults(5, true);
  player.SaveLevelWinResult(
      startParam->levelNum, startParam->starsCount, startParam->boostersUsed, std::move(then));
}

// What the level gives stays when the screen leaves, and flies to its counter while the garden
// appears.
void WinGameState::TakeAlong() {
  ScreenEffectsManager& effects = *Manager::Get<ScreenEffectsManager>();
  const WinGameStateConnector& ui = *connector();
  const LeagueStanding& league = App::State<LeagueStanding>();
  // A league with its own levels gives a trophy and nothing else: no key, special items or stars
  // fly.
  if (league.hasOwnLevels) return effects.InstatniateThrophyEffect(*ui.keyAnchor);

  if (!startParam->isReplay) effects.InstatniateKeyEffect(*ui.keyAnchor);
  // Special items that are ready take the place of the stars; the two kinds do not fly together.
  if (Manager::Get<SpecialItemsManager>()->IsItemReady()) {
    const SpecialItemBadge& badge = *ui.specialItemBadge;
    for (int i = 0; i < Manager::Get<SpecialItemsManager>()->collectedItems; ++i) {
      effects.InstatniateSpecialItemEffect(badge.GetIconAnchor(), badge.GetSprite());
    }
  } else if (league.collectsStars) {
    // Only the stars that are new fly. With 1 star before and 3 now, those at anchors 1 and 2 do;
    // with as many before as now, none does.
    for (int i = startParam->starsBefore; i < startParam->starsCount; ++i) {
      effects.InstatniateStarEffect(*ui.winStarAnchors.at(i));
    }
  }
}

// Handed to MoveWinWinEffects as its action, so that the counters need not change before the
// effects are on their way. The league's panel may be absent and is then left out.
static void ShowWhatHasCome() {
  Manager::Get<CurrencyManager>()->ShowStars();
  const LeagueStanding& league = App::State<LeagueStanding>();
  if (league.panel) league.panel->UpdatePanel(league.trophies);
}

void WinGameState::GoToGarden() {
  connector()->creditsPanel->SetEnabled(false);  // no coin follows him
  // Reads the anchors and the badge of this screen's layout, so it has to come before the steps
  // below that take the level and its screens down.
  TakeAlong();
  // Once IsFirstWinTaught is false the effects are not held back but sent to the two positions at
  // once; when it is true they are left where TakeAlong has put them.
  if (!Manager::Get<GameplayManager>()->IsFirstWinTaught()) {
    Manager::Get<ScreenEffectsManager>()->MoveWinWinEffects(starsPanelPosition->value,
        leaguePanelPosition->value, Manager::Get<CurrencyManager>()->Do(ShowWhatHasCome));
  }
  TheLevel().minigameBotController().ResetSeedIndex();
  TheLevel().UnloadScene();
  // The answer may come while a message lies above.
  TheScreens().PopStatesUntil<WinGameState>();
  Manager::Get<GameplayManager>()->OnLevelEnded();
}

void WinGameState::FinishState() {
  SolitaireState::FinishState();
  Manager::Get<ScreenEffectsManager>()->FadeIn(false, 1, 0, 1);
}
