/*
 * Asks the model's modules for their values, without an app or managers. A test builds Settings,
 * mostly from a line of JSON with one key, hands them to a new module through AssignSettings and
 * compares the answer as text. READ packs the last two steps into a function, so that keys,
 * questions and expected answers can stand side by side in tables. As the module is made anew for
 * each question, no answer can depend on an earlier one. What a getter says when its key is absent
 * is checked along with the value itself.
 */
#include <doctest/doctest.h>
#include <fmt/format.h>

#include "model/AssetBundleModule.h"
#include "model/BoosterModule.h"
#include "model/CurrencyModule.h"
#include "model/DifficultyModule.h"
#include "model/DynamicMinigameSystemModule.h"
#include "model/FacebookModule.h"
#include "model/FeaturesModule.h"
#include "model/GradingModule.h"
#include "model/HelpModule.h"
#include "model/LeagueModule.h"
#include "model/LevelsModule.h"
#include "model/OfferpacksModule.h"
#include "model/PowerUpAnimationModule.h"
#include "model/RateUsModule.h"
#include "model/SettingModule.h"
#include "model/SplashScreenModule.h"
#include "model/StreakModule.h"
#include "model/SupportEmailModule.h"
#include "model/TasksModule.h"
#include "model/TutorialModule.h"
#include "model/WheelModule.h"
#include "rules/JSONToSettings.h"
#include "rules/Json.h"

namespace {

using Model = std::shared_ptr<const rules::Settings>;
using ModelQuestion = std::string (*)(Model model);

// What a module answers, as text.
#define READ(Module, call)                   \
  [](Model model) {                          \
    Module module;                           \
    module.AssignSettings(std::move(model)); \
    return fmt::format("{}", module.call);   \
  }

// The value is pasted in without quotes, so the caller decides on its JSON type: 7 gives a number,
// true a truth value, and a text has to bring its own quotation marks. A key that occurs twice
// would be refused by the parser.
Model ModelOf(const std::string& key, const std::string& value) {
  const std::string json = "{\"" + key + "\": " + value + "}";
  return std::make_shared<rules::Settings>(rules::JSONToSettings::ParseTwoStepsSettings(
      rules::ParseJson(json, rules::DoubleKeys::Refuse)));
}

// Shared by the tests, which can't spoil it for one another, because modules receive it as a
// pointer to const Settings.
const Model emptyModel = std::make_shared<rules::Settings>();

}  // namespace

TEST_CASE("each value of the model reaches who asks for it") {
  // A getter's argument shows up in its key, so a key put together wrongly finds nothing and the
  // row fails: GetSlotIconName(3, 4) has to read help.group.3.slot.4.icon. Keys are matched letter
  // by letter, which is why starting.diffculty has to be spelled here as the module spells it.
  const struct {
    const char* key;
    // A plain function pointer is enough, since the lambda made by READ captures nothing.
    ModelQuestion read;
    // A row without a third entry expects 0. The rows that ask for a text give an empty one, and a
    // few give a default of the module's own, such as 60 for targetFPS.
    const char* withoutKey = "0";
  } values[] = {
      {"level.order.number.3", READ(LevelsModule, GetLevelNameAt(3)), ""},
      {"level.price.tier.3", READ(LevelsModule, GetEntryCostAmount(3))},
      {"level.progress.to.tier.3", READ(LevelsModule, GetEntryCostTierUnlockLevel(3))},
      {"level.reward.tier.3", READ(LevelsModule, GetRewardBaseAmount(3))},
      {"level.progress.to.tier.3", READ(LevelsModule, GetRewardBaseTierUnlockLevel(3))},
      {"UNDO.tier.3", READ(BoosterModule, GetBoosterPrice("UNDO", 3))},
      {"level.progress.to.tier.3", READ(BoosterModule, GetBoosterPriceTierUnlockLevel("UNDO", 3))},
      {"UNDO_PRC", READ(BoosterModule, GetBoosterAddPrc("UNDO"))},
      {"BOOSTER_PRC_ADDON_CAP", READ(BoosterModule, GetBoosterAddonCap())},
      {"booster.extra.card.tier.match.probability.3",
          READ(BoosterModule, GetExtraCardsMatchProbability(3))},
      {"booster.extra.cards.match.probability.tier.unlock.level.3",
          READ(BoosterModule, GetExtraCardsMatchProbabilityUnlockTierLevel(3))},
      {"booster.extra.cards.tier.match.amount.3", READ(BoosterModule, GetExtraCardsMatchAmount(3))},
      {"booster.extra.cards.match.amount.tier.unlock.level.3",
          READ(BoosterModule, GetExtraCardsMatchAmountUnlockTierLevel(3))},
      {"watering.reward.tier.3", READ(CurrencyModule, GetWateringCurrencyReward(3))},
      {"level.progress.to.tier.3", READ(CurrencyModule, GetWateringTierUnlockLevel(3))},
      {"scCard.value.tier.3", READ(CurrencyModule, GetScCardValue(3))},
      {"talon.wild.3", READ(CurrencyModule, GetTalonCardReward(3, "card.wild"))},
      {"gate.reward.3.type", READ(CurrencyModule, GetEpisodeRewardType("gate", 3)), ""},
      {"gate.reward.3.amount", READ(CurrencyModule, GetEpisodeRewardAmount("gate", 3))},
      {"reward.weight.WILD_CARD", READ(StreakModule, GetRewardWeight("WILD_CARD"))},
      {"reward.value.WILD_CARD", READ(StreakModule, GetRewardValue("WILD_CARD"))},
      {"star.requirement.3", READ(GradingModule, GetStarRequirement(3))},
      {"streak.bonus.3", READ(GradingModule, GetStreakBonus(3))},
      {"talon.card.bonus", READ(GradingModule, GetTalonCardBonus())},
      {"shovel.priority", READ(PowerUpAnimationModule, GetPowerUpConditionPriority(3)), "10"},
      {"shovel.maxTalon", READ(PowerUpAnimationModule, GetPowerUpConditionMaxTalon(3)), "-1"},
      {"shovel.modifier", READ(PowerUpAnimationModule, GetPowerUpConditionModifier(3)), "2"},
      {"seeds.difficulty.3.level.t1_b28", READ(DifficultyModule, GetSeeds(3, "t1_b28"))},
      {"difficulty.deviation.scheme", READ(DifficultyModule, GetDifficultyScheme()), ""},
      {"starting.diffculty", READ(DifficultyModule, GetStartingDifficulty())},
      {"wins.in.row.to.change.difficulty",
          READ(DifficultyModule, GetWinsInRowToChangeDifficulty())},
      {"lossess.in.row.to.change.difficulty",
          READ(DifficultyModule, GetLossessInRowToChangeDifficulty())},
      {"difficulty.change.chance.level.3", READ(DifficultyModule, GetDifficultyChangeChance(3))},
      {"wins.difficulty.change.amount", READ(DifficultyModule, GetDifficultyChangeAmount("wins"))},
      {"wins.difficulty.change.priority",
          READ(DifficultyModule, GetDifficultyChangePriority("wins"))},
      {"difficulty.change.events.counting", READ(DifficultyModule, GetCountingMethod()), ""},
      {"difficulty.selection.type", READ(DifficultyModule, GetDifficultySelectionType()), ""},
      {"difficulty.based.on.progress.3", READ(DifficultyModule, GetDifficultySelectionType(3)), ""},
      {"difficulties.level.3", READ(DifficultyModule, GetDifficultyCustomLevels(3)), ""},
      {"min.max.event.override", READ(DifficultyModule, GetMinMaxOverride())},
      {"lower.diffculty.change.cap", READ(DifficultyModule, GetLowerDifficultyCap())},
      {"higher.diffculty.change.cap", READ(DifficultyModule, GetHigherDifficultyCap())},
      {"use.difficulty.flow.with.events", READ(DifficultyModule, GetUseFlowWithEvents())},
      {"only.distinct.events", READ(DifficultyModule, GetOnlyDistinctEvents())},
      {"max.positive.talon.manipulations", READ(DifficultyModule, GetMaxPositiveManipulations())},
      {"max.negative.talon.manipulations", READ(DifficultyModule, GetMaxNegativeManipulations())},
      {"cards.left.to.start.talon.manipulation",
          READ(DifficultyModule, GetCardsLeftToStartManipulation())},
      {"difficulty.weight.level.3", READ(DifficultyModule, GetDifficultyLevelWeigth(3))},
      {"open_gate", READ(TasksModule, GetTaskPrice("open_gate"))},
      {"league.button.availibility.after.league.in.minutes",
          READ(LeagueModule, GetLeagueButtonTimeAfterLeagueInMinutes())},
      {"tournament.amount.to.fill.with.bots", READ(LeagueModule, GetLeagueAmountToFillWithBots())},
      {"wheelJackpotProgressPrc", READ(WheelModule, GetWheelJackpotProgressPrc())},
      {"wheel.alltime.levelcap", READ(WheelModule, GetAllTimeWheelLevelcap()), "100"},
      {"facebookInviteFriendReward", READ(FacebookModule, GetInviteFriendReward())},
      {"facebookConnectReward", READ(FacebookModule, GetConnectReward())},
      {"text.messenger.email.reward", READ(FacebookModule, GetTextMessengerEmailReward())},
      {"facebook.level.invitations.enabled",
          READ(FacebookModule, GetMinimumLevelProgressOfInvitations())},
      {"rateus.minimum.level.progress", READ(RateUsModule, GetMinimumLevelProgress())},
      {"rateus.max.treshold.level.progress", READ(RateUsModule, GetMaximumTresholdLevelProgress())},
      {"rateus.max.repetitions", READ(RateUsModule, GetMaximumRepetitions())},
      {"rateus.repetition.treshold", READ(RateUsModule, GetRepetitionTreshold())},
      {"rateus.repetition.range", READ(RateUsModule, GetRepetitionRange())},
      {"rateus.consecutive.wins", READ(RateUsModule, GetConsecutiveWins())},
      {"google.play.app.link", READ(SettingModule, GetLinkToStore()), ""},
      {"app.store.app.link", READ(SettingModule, GetAppStoreLink()), ""},
      {"privacy.policy.link", READ(SettingModule, GetPrivacyPolicyLink()), ""},
      {"terms.of.service.link", READ(SettingModule, GetTermsOfServiceLink()), ""},
      {"personal.data.administrator.link", READ(SettingModule, GetPersonalDataAdministratorLink()),
          ""},
      {"cookie.policy.link", READ(SettingModule, GetCookiePolicyLink()), ""},
      {"targetFPS", READ(SettingModule, GetTargetFPS()), "60"},
      {"use.restart.reconnection", READ(SettingModule, GetUseRestartReconnection()), "1"},
      {"currency.codes", READ(SettingModule, GetCurrencyCodes()), ""},
      {"leantween.spaces", READ(SettingModule, GetTweenInitSpaces())},
      {"help.group.amount", READ(HelpModule, GetGroupAmount())},
      {"help.group.3.slot.4.icon", READ(HelpModule, GetSlotIconName(3, 4)), ""},
      {"support.mailto", READ(SupportEmailModule, GetSupportEmail()), ""},
      {"event.background.12/24/2026",
          READ(SplashScreenModule, GetEventBackgroundName("12/24/2026")), ""},
      {"progress.to.change.splash.background",
          READ(SplashScreenModule, GetProgressToChangeSplash()), "0.25"},
      {"progress.bar.speed.multiplier", READ(SplashScreenModule, GetProgressBarSpeedMultipleir()),
          "1"},
      {"offerpack.asset.bundle.version", READ(AssetBundleModule, GetOfferpackAssetBundleVersion())},
      {"bonus.offer.asset.bundle.version",
          READ(AssetBundleModule, GetBonusOfferAssetBundleVersion()), "1"},
      {"survey.asset.bundle.version", READ(AssetBundleModule, GetSurveyAssetBundleVersion())},
      {"survey.slots.asset.bundle.version",
          READ(AssetBundleModule, GetSurveySlotsAssetBundleVersion())},
      {"levels.cdn.version", READ(AssetBundleModule, GetLevelsBundleVersion())},
      {"special.items.version", READ(AssetBundleModule, GetSpecialItemsVersion())},
      {"liveopsassets.map.bundle.version",
          READ(AssetBundleModule, GetVisualMissionsBundleVersion("map"))},
      {"fonts.bundle.version", READ(AssetBundleModule, GetFontsVersion())},
  };
  for (const auto& [key, read, withoutKey] : values) {
    CAPTURE(key);
    // 7 differs from each of the defaults in the table, so the answer must have come from the
    // model. It is a number in the JSON even for getters that return text, which therefore have to
    // turn it into "7".
    CHECK(read(ModelOf(key, "7")) == "7");
    // With no key at all the getter has to fall back on its default: shovel.priority gives 7 above
    // and 10 here.
    CHECK(read(emptyModel) == withoutKey);
  }
}

TEST_CASE("some switches are on at 1 alone, others at any number but 0") {
  const struct {
    const char* key;
    ModelQuestion read;
    // The one answer in which the switches differ. A getter that compares with 1 says false at 2,
    // while one that asks for anything but 0 says true, as wheel.enabled does. A new switch needs
    // a look at its getter before it gets a row.
    const char* answerAtTwo;
  } switches[] = {
      {"saga.enabled", READ(LevelsModule, IsSagaAvailable()), "false"},
      {"dynamic.minigame.system.enabled",
          READ(DynamicMinigameSystemModule, GetDynamicSystemEnabled()), "false"},
      {"adhoc.new.streak.breaking",
          READ(DynamicMinigameSystemModule, GetNewStreakBreakingEnabled()), "false"},
      {"adhoc.new.same.stack.breaking",
          READ(DynamicMinigameSystemModule, GetNewSameStackBreakingEnabled()), "false"},
      {"adhoc.new.board.cards.counting",
          READ(DynamicMinigameSystemModule, GetNewBoardCardsCountingEnabled()), "false"},
      {"push.notifications.enabled", READ(FeaturesModule, ArePushNotificationsEnabled()), "false"},
      {"dailydeals.enabled", READ(FeaturesModule, AreDailyDealsEnabled()), "false"},
      {"dailydeals.main.icon.alternative",
          READ(FeaturesModule, IsDailyDealsAlternativeMainIconEnabled()), "false"},
      {"streakrewards.reward.icon.alternative",
          READ(FeaturesModule, AreAlternativeStreakRewardSpritesEnabled()), "false"},
      {"powerup.animation.enabled", READ(FeaturesModule, ArePowerUpAnimationsEnabled()), "false"},
      {"powerup.animation.alternative",
          READ(FeaturesModule, IsAlternativePowerUpAnimationEnabled()), "false"},
      {"notebook.rewards.enabled", READ(FeaturesModule, AreNotebookRewardsEnabled()), "false"},
      {"use.alternative.firstgarden", READ(TasksModule, UseAlternativeFirstGarden()), "false"},
      {"tutorialEnabled", READ(TutorialModule, IsTutorialEnabled()), "false"},
      {"offerpack.show", READ(OfferpacksModule, GetOfferpackOn()), "true"},
      {"wheel.enabled", READ(WheelModule, IsWheelOn()), "true"},
      {"premium.wheel.enabled", READ(WheelModule, IsPremiumWheelOn()), "true"},
      {"premium.wheel.on.button.enabled", READ(WheelModule, IsPremiumWheelOnButtonEnabled()),
          "true"},
      {"wheel.alltime.enabled", READ(WheelModule, IsAllTimeWheelEnabled()), "true"},
      {"show.covid.popup.new", READ(SettingModule, ShouldShowCovidPopup()), "false"},
      {"use.level.restart.workaround", READ(SettingModule, UseLevelRestartWorkaround()), "false"},
      {"use.throbber.before.restart", READ(SettingModule, UseThrobberBeforeRestart()), "false"},
      {"enable.viral.feature.button", READ(SettingModule, IsViralFeatureButtonEnabled()), "false"},
      {"enable.socialplatform", READ(SettingModule, IsSocialPlatformEnabled()), "false"},
  };
  for (const auto& [key, read, answerAtTwo] : switches) {
    CAPTURE(key);
    CHECK(read(ModelOf(key, "1")) == "true");
    // At 1 and at 0 both kinds of switch agree, so 2 is what tells them apart.
    CHECK(read(ModelOf(key, "2")) == answerAtTwo);
    CHECK(read(ModelOf(key, "0")) == "false");
    CHECK(read(ModelOf(key, "true")) == "false");  // `true` is no number
    // A switch that the model doesn't mention is off, whichever kind it is.
    CHECK(read(emptyModel) == "false");
  }

  // Kept out of the table because this switch reads more than numbers: true and the text "1" turn
  // it on as well, whereas true leaves the others off.
  const ModelQuestion wind = READ(BoosterModule, IsWindAPowerUp());
  for (const char* on : {"1", "true", "\"1\""}) CHECK(wind(ModelOf("windABEnable", on)) == "true");
  for (const char* off : {"0", "false"}) CHECK(wind(ModelOf("windABEnable", off)) == "false");
}

TEST_CASE("the way to choose a difficulty depends on the progress") {
  // Takes the entries in order and numbers them from 0, as the keys end in .0, .1 and so on. An
  // entry such as 10@weighted holds the highest progress it is meant for and, after the @, the way
  // to choose. An empty list leaves the model without entries.
  const auto choose = [](std::initializer_list<const char*> entries, int progress) {
    auto model = std::make_shared<rules::Settings>();
    // This general setting is there to be passed over: no check below expects "last". Where no
    // entry applies, the answer is "custom" instead.
    model->SetString("difficulty.selection.type", "last");
    int number = 0;
    for (const char* entry : entries) {
      model->SetString(fmt::format("difficulty.based.on.progress.{}", number++), entry);
    }
    DifficultyModule module;
    module.AssignSettings(model);
    return module.GetDifficultySelectionTypeBasedOnProgress(progress);
  };
  // Deduced as an initializer_list, which only points to its elements. They live as long as this
  // variable does, so it can be handed to choose again and again.
  const auto entries = {"10@weighted", "40@eventBased"};
  CHECK(choose(entries, 5) == "weighted");
  // The limit belongs to its entry: 10 is still weighted, and 11 goes on to the entry that reaches
  // up to 40.
  CHECK(choose(entries, 10) == "weighted");
  CHECK(choose(entries, 11) == "eventBased");
  // 41 lies beyond the last limit, so no entry applies.
  CHECK(choose(entries, 41) == "custom");
  CHECK(choose({}, 5) == "custom");
  // The ways an entry can be malformed: no @ at all, letters for the number, letters after the
  // digits, and nothing before the @.
  for (const char* bad : {"weighted", "x@weighted", "10x@weighted", "@weighted"}) {
    CAPTURE(bad);
    // The second entry is sound and would cover a progress of 5. The answer is "custom" all the
    // same, so a bad entry ends the search and isn't just skipped.
    CHECK(choose({bad, "40@eventBased"}, 5) == "custom");
  }
}

TEST_CASE("a version is taken bit for bit") {
  const ModelQuestion version = READ(AssetBundleModule, GetFontsVersion());
  // The version is unsigned and 32 bits wide. -1 has all of its bits set, which reads as 2 to the
  // power of 32 less 1, or 4294967295; it is neither refused nor raised to 0.
  CHECK(version(ModelOf("fonts.bundle.version", "-1")) == "4294967295");
}
