/*
 * Pours over the garden and hands over its coins once, however it ends. Init holds the amount back
 * from the balance, and AddCurrency releases it: by timer, when FinishWateringCan cuts the pouring
 * short, or at the latest in OnDestroy.
 */
#include "economy/WateringCan.h"

#include "engine/Animator.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Particles.h"
#include "engine/Timer.h"
#include "player/CurrencyManager.h"
#include "presentation/CoinsEffect.h"
#include "sound/AudioManager.h"

DESCRIBE(WateringCan, coinsRewardDelay, coinsDestroyDelay, fadeTime, coinsEffectTemplate)

void WateringCan::Init(int brought, int balance) {
  amount = brought;
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  // Held back before SetCurrency, so that the new balance doesn't show these coins too early.
  coins = currency.KeepBack({{amount, currency.GetDailyDealReward("CURRENCY")}});
  currency.SetCurrency(balance);
  Get<Animator>().Trigger("Show");
  Manager::Get<AudioManager>()->PlaySound("mains_water_effect");
  After(coinsRewardDelay, Do(&WateringCan::AddCurrency));
  Owner().DestroyAfter(coinsDestroyDelay);
  CoinsEffect::Throw(*coinsEffectTemplate, Owner().WorldPosition(), *this);
}

void WateringCan::FinishWateringCan() {
  AddCurrency();
  SetEnabled(false);  // its coins go
  for (const Ref<Particles>& water : Owner().FindAllBelow<Particles>()) water->Stop();
  Get<Animator>().Trigger("Fade");
  Owner().DestroyAfter(fadeTime);
}

void WateringCan::AddCurrency() {
  // The timer, FinishWateringCan and OnDestroy all come here; if coins is empty, an earlier call
  // has done the work.
  if (!coins) return;
  Log("[GIFT] Watering");
  CurrencyManager& currency = *Manager::Get<CurrencyManager>();
  currency.AnimateCounter(amount);
  // Added up before coins is cleared, which ends the holding back: 450 in coinsAmount and 50 kept
  // back make 500.
  const int balance = currency.coinsAmount + currency.KeptBack("CURRENCY");  // it may have grown
  coins = nullptr;
  currency.SetCurrency(balance);
}

void WateringCan::OnDestroy() {
  if (Manager::Contains<CurrencyManager>()) AddCurrency();
}
