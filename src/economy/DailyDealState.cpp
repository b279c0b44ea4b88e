/*
 * Plays the daily present: the layout's clip shuffles the cards and calls InitCards, a tap leads
 * to OnCardPicked, and after a delay ShowRest pays out and reveals all three. After another delay
 * onEnd closes the screen. The contents come from DailyDealManager, and the tapped card receives
 * the drawn one only at the tap, so the choice never changes what is won.
 */
#include "economy/DailyDealState.h"

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "engine/Timer.h"
#include "framework/PositionVariables.h"
#include "library/AmountText.h"
#include "mechanics/CurrencyReward.h"
#include "model/FeaturesModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "player/CurrencyManager.h"
#include "player/SolitaireEventsSender.h"
#include "sound/AudioManager.h"

DESCRIBE(DailyDealCard, animator, button, claimSuite, restSuite, mainIconImage, rewardImages,
    rewardTexts, rareSuit, alternativeMainIcon, coinsSpawnPosition)
DESCRIBE(DailyDealStateConnector, creditsPanel, cards, hint, showRestDelay, rewardShowTime,
    PlayShuffleSound, InitCards)
DESCRIBE(DailyDealState)

constexpr float musicVolume = 0.7f;

static void PlaySound(const char* key) { Manager::Get<AudioManager>()->PlaySound(key); }

// ---- A card

void DailyDealCard::Validate() const {
  animator->NeedsTriggers({"Show", "OpenBlue", "OpenYellow"});
}

void DailyDealCard::InitCard(Action picked) {
  button->SetListener(Do([this, picked] {
    // The first tap reaches SetCard on all three cards through picked(), and that sets this flag
    // on each. Later taps, on whichever card, therefore do nothing.
    if (isRewardChosen) return;
    animator->Trigger("OpenBlue");
    picked();
    PlaySound("mains_daily_rew_fanfare_jingle");
  }));
  animator->Trigger("Show");
}

void DailyDealCard::SetCard(const DailyDealContent& shown, bool shouldUseAlternativeMainIcon) {
  content = shown;
  // Set even on cards that weren't tapped, which locks them too.
  isRewardChosen = true;
  if (shouldUseAlternativeMainIcon) mainIconImage->SetPicture(alternativeMainIcon);
  if (content.isRare) {
    claimSuite->SetPicture(rareSuit);
    restSuite->SetPicture(rareSuit);
  }
  // Stops at the shorter of the two lists, so a card with fewer rewards than pictures leaves the
  // remaining pictures as the layout has them. Each picture needs a text at the same index, or
  // at() throws.
  for (size_t i = 0; i < rewardImages.size() && i < content.rewards.size(); ++i) {
    rewardImages[i]->SetPicture(content.rewards[i].reward->sprite);
    rewardTexts.at(i)->SetText("+" + AmountText(content.rewards[i].amount));
  }
}

void DailyDealCard::ShowYellow() { animator->Trigger("OpenYellow"); }

void DailyDealCard::ClaimReward() {
  // The place must be set before HandOver, so that the coins burst out of this card and not from
  // where an earlier one left it.
  coinsSpawnPosition->value = Owner().WorldPosition();
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.HandOver(Manager::Get<DailyDealManager>()->present);
  // The statistic has room for the coins and one other reward. For 300 coins and 2 "UNDO" it gets
  // 300, the player's coins as they stand after HandOver, "UNDO" and 2. Of several others only the
  // last would be reported, and with none the id is empty.
  int coins = 0;
  RewardWrapper other;
  for (const RewardWrapper& won : content.rewards) {
    Log("[GIFT] Daily present: " + won.reward->id);
    if (won.reward->GetType().Is(CurrencyReward::type)) {
      coins = won.amount;
    } else {
      other = won;
    }
  }
  Manager::Get<SolitaireEventsSender>()->SendDailyRewardRecievedStat(
      coins, currency.coinsAmount, other.reward ? other.reward->id : "", other.amount);
}

// ---- The table

void DailyDealStateConnector::Validate() const {
  // DailyDealManager holds exactly three contents: with a fourth card OnCardPicked would reach
  // beyond them, and with fewer a content would stay unseen.
  if (cards.size() != 3) throw std::runtime_error("It needs three cards");
  Get<Animator>().NeedsCalls({"PlayShuffleSound", "InitCards"});
}

void DailyDealStateConnector::PlayShuffleSound() { PlaySound("mains_daily_rew_shuffle"); }

void DailyDealStateConnector::InitCards() {
  for (const Ref<DailyDealCard>& card : cards) {
    // Taps are listened to only from here on, so a card can't be taken while they are still being
    // shuffled.
    card->InitCard(Do([this, card] { OnCardPicked(*card); }));
  }
}

// Whichever it is, it holds what the server has drawn.
void DailyDealStateConnector::OnCardPicked(DailyDealCard& picked) {
  const bool hasOtherIcon =
      ModelManager::GetModule<FeaturesModule>()->IsDailyDealsAlternativeMainIconEnabled();
  const auto& contents = Manager::Get<DailyDealManager>()->cards;
  size_t next = 1;
  for (const Ref<DailyDealCard>& card : cards) {
    // If the second card is tapped, it gets content 0, the first card gets 1 and the third gets 2.
    // Comparing addresses finds the tapped one, so the order on the table doesn't matter.
    card->SetCard(contents.at(card == &picked ? 0 : next++), hasOtherIcon);
  }
  hint->SetActive(false);
  // The tapped card opens at once, and the delay gives the player time to look at it before the
  // present is paid out and the others turn.
  After(showRestDelay, Do([this, &picked] { ShowRest(picked); }));
}

void DailyDealStateConnector::ShowRest(DailyDealCard& picked) {
  // The present is handed over here and not at the tap, so until then it is still held by
  // DailyDealManager.
  picked.ClaimReward();
  for (const Ref<DailyDealCard>& card : cards) card->ShowYellow();
  PlaySound("mains_daily_rew_reward");
  After(rewardShowTime, Do([this] {
    onEnd();
    PlaySound("mains_daily_rew_out");
  }));
}

// ---- The screen

void DailyDealState::Fill(DailyDealStateConnector& ui) {
  // ShowRest calls onEnd without checking it, so it has to be set before a card can be tapped.
  ui.onEnd = Do(&DailyDealState::Close);
  PlaySound("mains_daily_rew_enter_jingle");
  Manager::Get<AudioManager>()->PlayProperMusic(MusicType::Daily_Reward, false, musicVolume);
}

void DailyDealState::FinishState() {
  // Fill has replaced the garden's music, and this brings it back when the screen ends.
  Manager::Get<AudioManager>()->PlayProperMusic(MusicType::MainHub, false, musicVolume);
}

StartParameterPtr DailyDealState::Sample() {
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  const auto card = [&](int coins, const char* id, int amount, bool isRare) {
    return DailyDealContent{{{coins, currency.GetDailyDealReward("CURRENCY")},
                                {amount, currency.GetDailyDealReward(id)}},
        isRare};
  };
  // The first card is the one that gets won, as in a real answer, so here a tap on any card shows
  // 300 coins and 2 "UNDO".
  Manager::Get<DailyDealManager>()->cards = {
      card(300, "UNDO", 2, false), card(800, "WILD_CARD", 1, true), card(250, "ENTRIES", 1, false)};
  return std::make_shared<StartParameter>(UIStateCanvas::Canvas, true);
}
