/*
 * Runs a booster's button during a level: whether it is visible, what it displays and what a tap
 * does. Init resets the button for the level, decides on visibility and fills in count and price.
 * A tap passes through UseBoost to the BoosterManager, which does the checking and charging and
 * calls SetCharge again afterwards.
 */
#include "mechanics/Booster.h"

#include <stdexcept>

#include "engine/App.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/Text.h"
#include "engine/Widget.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/PositionVariables.h"
#include "game/MinigameManager.h"
#include "mechanics/BoosterItem.h"
#include "mechanics/BoosterManager.h"
#include "mechanics/Reward.h"
#include "player/Lesson.h"
#include "player/TutorialProgress.h"
#include "screens/ButtonExtension.h"

DESCRIBE(Booster, boosterItem, spawnPos, connectedTutorial, boosterButton, image, chargeObj,
    priceObj, chargeText, priceText)
OPTIONAL(Booster, connectedTutorial, image, spawnPos)

void Booster::Validate() const {
  if (!boosterItem) throw std::runtime_error("A booster's button needs to know which booster");
  if (!boosterButton || !chargeObj || !priceObj || !chargeText || !priceText) {
    throw std::runtime_error("A part of the button is missing");
  }
}

void Booster::Init() {
  // The price depends on this number, so what was bought in an earlier level no longer makes the
  // next one dearer.
  boosterUsages = 0;
  isBoosterEnabled = true;
  if (image) image->SetPicture(boosterItem->reward->sprite);
  ButtonExtension::AddClickListener(boosterButton, Do(&Booster::UseBoost), true);
  EnableVisualisation(IsIntroduced());
  SetCharge();
}

// New players get one booster after the other, each in a level of its own, where its tutorial shows
// it when it helps.
bool Booster::IsIntroduced() const {
  // Without a lesson the level name is empty, which counts as not taught, so the button shows at
  // once.
  const std::string level = connectedTutorial ? connectedTutorial->ConnectedLevel() : "";
  const bool isTaught = !level.empty() && App::State<TutorialProgress>().isTeaching;
  if (!isTaught || TheLevel().AreBasicTutorialsFinished()) return true;
  if (connectedTutorial->isDone() || DeveloperModeBehaviour::get()->isDeveloper) return true;

  // Suppose the lesson belongs to level A. In level B the button stays hidden while the stored
  // number isn't 1. Playing A stores 1 but still returns false, so Init hides the button there. In
  // a later level C the 1 is found and it shows.
  const std::string key = "should.show.booster.next" + boosterItem->id;
  Preferences& stored = App::Current().preferences();
  if (TheLevel().levelName != level) return stored.GetInt(key) == 1;
  stored.SetInt(key, 1);
  return false;
}

void Booster::SetCharge() {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  const int owned = boosters.GetBoosterCount(boosterItem->id);
  // Exactly one of the two is active. With none owned, or a negative count, the price takes the
  // place of the count.
  chargeObj->SetActive(owned > 0);
  priceObj->SetActive(owned <= 0);
  chargeText->SetText(std::to_string(owned));
  priceText->SetText(std::to_string(boosters.GetPrice(*this)));
}

void Booster::UseBoost() {
  BoosterManager& boosters = *Manager::Get<BoosterManager>();
  // Such a tap is dropped without any message. The level's state and the payment are checked
  // later, in UseNormalBoost.
  if (!isBoosterEnabled || boosters.isBoosterRunning()) return;
  boosters.UseNormalBoost(*this);
}

void Booster::SetPosition() {
  if (spawnPos) spawnPos->value = Get<Widget>().WorldCenter();
}

void Booster::EnableBooster() { isBoosterEnabled = true; }
void Booster::DisableBooster() { isBoosterEnabled = false; }
void Booster::EnableVisualisation(bool on) { Owner().SetActive(on); }
