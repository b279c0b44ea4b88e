/*
 * Fills the popup that tells how far a series of missions has come. Init works out the progress
 * once and hands it to the texts, the row of steps and the progressor that fits the kind of story.
 * Update then keeps the time current and puts in pictures that arrive late. What was shown last is
 * kept outside the popup, so that the next one animates only what is new. On hiding, the state
 * lets the connector finish before the base class goes on.
 */
#include "liveops/VisualMissionStatsState.h"

#include "economy/OfferpackManager.h"
#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Image.h"
#include "engine/ListLayout.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "engine/Widget.h"
#include "liveops/MissionConfig.h"
#include "liveops/MissionsManager.h"
#include "liveops/StoryProgressors.h"
#include "liveops/VisualMissionConfig.h"
#include "protocol/Messages.h"

DESCRIBE(VisualMissionsStatsStateConnector, timeLeft, title, leftText, rightText, topText,
    bottomText, topCaption, bottomCaption, background, ribbon, ribbonFrame, leftBadge, rightBadge,
    iconAnimator, nextMissionIcon, progressSlider, progressRow, progressIcons, finalRewardIcon,
    comicbookProgressor, mapProgressor, elementProgressor, puzzleProgressor)
DESCRIBE(VisualMissionStatsState)

void VisualMissionsStatsStateConnector::Init(const MissionsStatStateParam& shown) {
  MissionsStatStateConnector::Init(shown);
  // Needs a story: everything below reads it without asking.
  config = shown.story;
  const int missions = static_cast<int>(config->visualElements.size());
  // The number of steps already done. With four pictures, a sequenceNr of 2 gives 2 and one of 6
  // gives 4; no mission at all means that the series is finished, so 4 as well.
  progress = shown.mission ? std::min(shown.mission->stats.sequenceNr, missions) : missions;

  title->SetText(config->titleText);
  ribbon->SetPicture(config->ribbonShape);
  ribbon->color = config->ribbonColor;
  ribbonFrame->SetPicture(config->ribbonFrameShape);
  ribbonFrame->color = config->ribbonFrameColor;
  if (shown.mission) ShowMissionIcons(shown);
  ShowTexts();
  ShowSteps();
  ShowPictures();
  // Shows the time and the pictures that are already there, without waiting for the next call.
  Update();
}

void VisualMissionsStatsStateConnector::Update() {
  if (!config) return;  // it is only looked at
  timeLeft->SetText(TimeLeftText(Manager::Get<MissionsManager>()->SecondsLeft()));
  ShowLatePictures();
}

// The story is told without them if need be.
void VisualMissionsStatsStateConnector::ShowLatePictures() {
  // Repeated with each Update, since these pictures aren't part of what BundlesDownloaded waits
  // for. The ribbon is, so Init sets it just once.
  if (config->background) background->SetPicture(config->background);
  leftBadge->UpdateBadge(
      config->leftUpperBadgeIcon, config->leftUpperBadgeText, config->leftLowerBadgeText);
  rightBadge->UpdateBadge(
      config->rightUpperBadgeIcon, config->rightUpperBadgeText, config->rightLowerBadgeText);
}

void VisualMissionsStatsStateConnector::ShowMissionIcons(const MissionsStatStateParam& shown) {
  nextMissionIcon->SetPicture(shown.mission->icon);
  // Without a previous mission there is nothing to change from, so the next icon simply stands
  // there.
  if (!shown.previous) return;
  missionIcon->SetPicture(shown.previous->icon);
  iconAnimator->Trigger("Show");
}

void VisualMissionsStatsStateConnector::ShowTexts() {
  const auto current = [this](const std::vector<std::string>& texts) -> std::string {
    const auto step = static_cast<size_t>(progress);
    // The lists may be shorter than the series. After the last of four missions progress is 4, so
    // only a fifth text would be shown then; otherwise the place stays empty.
    return step < texts.size() ? texts[step] : "";
  };
  leftText->SetText(current(config->leftTexts));
  rightText->SetText(current(config->rightTexts));
  topText->SetText(current(config->topTexts));
  bottomText->SetText(current(config->bottomTexts));
  // The caption is hidden along with its text, so that no empty box remains.
  topCaption->SetActive(!current(config->topTexts).empty());
  bottomCaption->SetActive(!current(config->bottomTexts).empty());
}

// ---- The way to the prize

void VisualMissionsStatsStateConnector::ShowSteps() {
  struct LastShown {
    float progress = 0;
    bool hasBegun = false;  // the first step was animated
  };
  const size_t missions = config->visualElements.size();
  // The shortest list decides: six icons in the layout, four named by the server and five missions
  // make four steps.
  const size_t steps = std::min({progressIcons.size(), config->progressIcons.size(), missions});
  progressSlider->Owner().SetActive(steps > 0);
  finalRewardIcon->Owner().SetActive(steps > 0 && config->finalProgressIcon);
  if (config->finalProgressIcon) finalRewardIcon->SetPicture(config->finalProgressIcon);
  // All are switched off first, as the layout may have more icons than this story uses.
  for (const auto& icon : progressIcons) icon->Owner().SetActive(false);
  // Also keeps the code below from reading the first icon of an empty row.
  if (steps == 0) return;

  // These are references into the kept state, so assigning to them is what the next popup will
  // see.
  auto& [lastShown, hasBegun] = App::State<LastShown>();
  const auto target = static_cast<float>(progress);
  // Less progress than last time is taken for a new series, whose bar starts from the beginning.
  if (target < lastShown) lastShown = 0, hasBegun = false;
  for (int i = 0; i < static_cast<int>(steps); ++i) {
    ProgressIcon& icon = *progressIcons[i];
    icon.Owner().SetActive(true);
    icon.UpdateProgressIcon(config->progressIcons[i]);
    if (i < progress) {
      // True only for steps finished since the last time. From 1 to 3, step 0 gets false, steps 1
      // and 2 get true, and step 3 becomes the active one.
      icon.SetDone(static_cast<float>(i) >= lastShown);
    } else if (i == progress) {
      // At the very start nothing has moved, 0 against 0, so the comparison alone would never
      // animate the first step. The flag lets that happen once.
      const bool isFirst = i == 0 && !std::exchange(hasBegun, true);
      icon.SetActive(lastShown < target || isFirst);
    } else {
      icon.SetInactive();
    }
  }

  // Each step has the same share of the bar.
  const float barWidth = progressSlider->Get<Widget>().SizeDelta().x;
  // An icon and its gap together fill one share: a bar of 400 with four missions and icons of 60
  // leaves gaps of 40. It divides by missions and not by steps, as the slider does, so both stay
  // in line.
  progressRow->spacing =
      barWidth / static_cast<float>(missions) - progressIcons[0]->Get<Widget>().SizeDelta().x;
  progressRow->Arrange();
  constexpr float secondsToFill = 2;
  const auto show = [this, missions](float done) {
    progressSlider->SetValue(done / static_cast<float>(missions));
  };
  // Starts from the old value and then runs to the new one, for example from 0.5 to 0.75 when the
  // third of four is done. The target is stored at once, so closing the popup early doesn't bring
  // the same animation again. This has to follow the loop, which still needs the old value.
  show(lastShown);
  ChangeValue(progressSlider->Owner(), std::exchange(lastShown, target), target, Do(show),
      {.seconds = secondsToFill});
}

// ---- The story

void VisualMissionsStatsStateConnector::ShowPictures() {
  // Read and cleared together, so one step is told as new only once. It is cleared for every kind
  // of story, though only the comic uses it.
  const bool isNew = std::exchange(Manager::Get<MissionsManager>()->storyProgressed, false);
  switch (config->type) {
    case VisualMissionType::Comic:
      comicbookProgressor->Owner().SetActive(true);
      return comicbookProgressor->Initialize(*config, progress, isNew);
    case VisualMissionType::Map:
      mapProgressor->Owner().SetActive(true);
      return mapProgressor->Initialize(*config, progress);
    case VisualMissionType::Elements:
      elementProgressor->Owner().SetActive(true);
      return elementProgressor->Initialize(*config, progress);
    case VisualMissionType::PuzzleSquare:
    // Both puzzle kinds share one progressor, which gets the type with the config.
    case VisualMissionType::PuzzleHorizontal:
      puzzleProgressor->Owner().SetActive(true);
      return puzzleProgressor->Initialize(*config, progress);
  }
}

void VisualMissionsStatsStateConnector::OnClose() {
  // Only a comic story has switched this one on, so for the other kinds there is nothing to
  // finish.
  if (comicbookProgressor->Owner().IsActive()) comicbookProgressor->OnClose();
  for (const auto& icon : progressIcons) icon->OnClose();
}

void VisualMissionStatsState::Hide(Action callback, int layer) {
  // The connector may be of another kind or not there; the cast then gives null and only the base
  // class hides.
  if (auto* ui = dynamic_cast<VisualMissionsStatsStateConnector*>(connector().Get())) ui->OnClose();
  MissionsStatState::Hide(std::move(callback), layer);
}

StartParameterPtr VisualMissionStatsState::Sample() {
  messages::MissionAvailable push;
  auto& look = *push.mutable_visualconfig();
  // Four names make a series of four missions, matched by four progress icons below.
  look.set_graphicelementsnames("comic_1@comic_2@comic_3@comic_4");
  look.set_title("story.bone.title");
  look.set_additionaluppertext("@@story.bone.top.3");
  look.set_additionallowertext("@@story.bone.bottom.3");
  look.set_progressicons("badge_feather@badge_feather@badge_feather@badge_feather");
  look.set_mainprogressicon("badge_bone");
  look.set_rewardicon("prize_bone");
  look.set_background("comic_end");
  look.set_ribbonshape("ribbon");
  look.set_hexribboncolor(0xE2566B);
  look.set_hexribbonframecolor(0xFFD9CF);

  // The base class provides the rest of the parameter; only the story is added.
  const auto shown = std::static_pointer_cast<MissionsStatStateParam>(MissionsStatState::Sample());
  shown->story = VisualMissionConfig::Load(push);
  // ShowPictures clears this flag, so it is set for each sample to have the newest picture told as
  // new.
  Manager::Get<MissionsManager>()->storyProgressed = true;
  return shown;
}
