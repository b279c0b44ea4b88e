/*
 * Draws how far a story has come, in its four forms, with the icons and the badge around it. Each
 * form is set up from the story and the number of missions done; on the map, the shelf and the
 * puzzle, a picture is done when its index lies below that number. These three fill their places
 * through ProgressElement, while the comic book sets its two frames itself. The puzzle also
 * remembers the last progress it showed, to animate a piece only on a change.
 */
#include "liveops/StoryProgressors.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "liveops/VisualMissionConfig.h"

DESCRIBE(ProgressElement, image, additionalText, check, animator)
OPTIONAL(ProgressElement, animator)
DESCRIBE(ComicbookProgressor, currentFrame, nextFrame, connectorAnimator)
DESCRIBE(MapProgressor, mapSlots)
DESCRIBE(ElementProgressor, visualSlots)
DESCRIBE(PuzzleProgressor, horizontalPuzzleSlotsHolders, squarePuzzleSlotsHolders)
DESCRIBE(ProgressIcon, inactive, active, done, inactiveImage, activeImage, fireworksParentActive,
    fireworksParentDone, animator)
DESCRIBE(Badge, icon, upper, lower)

// ---- The pictures

void ProgressElement::Show(const VisualMissionConfig& story, int index) {
  const auto place = static_cast<size_t>(index);
  // A layout may have more places than the story has pictures. The surplus ones are switched off
  // and otherwise left as they are.
  const bool isUsed = place < story.visualElements.size();
  Owner().SetActive(isUsed);
  if (!isUsed) return;
  image->SetPicture(story.visualElements[place]);
  const auto& texts = story.visualElementsTexts;
  // There may be fewer texts than pictures. The rest are emptied, so no line of an earlier story
  // stays behind.
  additionalText->SetText(place < texts.size() ? texts[place] : "");
}

void ComicbookProgressor::Initialize(
    const VisualMissionConfig& story, int missionSeq, bool animate) {
  const auto& pages = story.visualElements;
  const auto next = static_cast<size_t>(missionSeq);
  // The page of the mission that comes next. When all are done there is none, and the background
  // takes its place.
  nextFrame->SetPicture(next < pages.size() ? pages[next] : story.background);
  // Before the first mission is done there is no earlier page to turn away.
  const bool turns = animate && missionSeq > 0;
  currentFrame->Owner().SetActive(turns);
  if (!turns) return;
  // The page before the next one, but at most the last. Of five pages, 2 missions done give index
  // 1, and 7 give index 4.
  currentFrame->SetPicture(pages[std::min(next, pages.size()) - 1]);
  connectorAnimator->Trigger("StoryChanged");
}

void ComicbookProgressor::OnClose() { currentFrame->Owner().SetActive(false); }

void MapProgressor::Initialize(const VisualMissionConfig& story, int missionSeq) {
  for (int i = 0; i < static_cast<int>(mapSlots.size()); ++i) {
    mapSlots[i]->Show(story, i);
    mapSlots[i]->check->SetActive(i < missionSeq);
    // Check and text take turns: a searched place has the check, one still ahead has its line.
    mapSlots[i]->additionalText->Owner().SetActive(i >= missionSeq);
  }
}

void ElementProgressor::Initialize(const VisualMissionConfig& story, int missionSeq) {
  for (int i = 0; i < static_cast<int>(visualSlots.size()); ++i) {
    visualSlots[i]->Show(story, i);
    // Show goes first, because it switches the slot on before its animator gets the trigger.
    visualSlots[i]->animator->Trigger(i < missionSeq    ? "Done"
                                      : i == missionSeq ? "Active"
                                                        : "Show");
  }
}

void PuzzleProgressor::Initialize(const VisualMissionConfig& story, int missionSeq) {
  struct LastShown {
    int progress = 0;
  };
  const auto& holders = story.type == VisualMissionType::PuzzleSquare
                            ? squarePuzzleSlotsHolders
                            : horizontalPuzzleSlotsHolders;
  // The holders begin with the one for 3 pictures, so 4 pictures take index 1. Fewer than 3 use
  // the first holder, more than 6 the last.
  const int pictures = std::clamp(static_cast<int>(story.visualElements.size()), 3, 6);
  SceneObject& holder = *holders.at(pictures - 3);
  holder.SetActive(true);
  const auto pieces = holder.FindAllBelow<ProgressElement>(true);
  missionSeq = std::min(missionSeq, pictures);
  for (int i = 0; i < static_cast<int>(pieces.size()); ++i) {
    pieces[i]->Show(story, i);
    // Has to follow Show, which switches on each piece the story has a picture for.
    if (i >= missionSeq) pieces[i]->Owner().SetActive(false);
  }

  int& lastShown = App::State<LastShown>().progress;
  // Stores the new progress and compares the old one in a single step. From 2 to 3 the piece at
  // index 2 is animated; filled again with 3, nothing moves. Progress 0 is stored too, but has no
  // piece to animate.
  const bool isNew = std::exchange(lastShown, missionSeq) != missionSeq;
  if (isNew && missionSeq > 0) pieces.at(missionSeq - 1)->animator->Trigger("Show");
}

// ---- Around them

void ProgressIcon::Validate() const { animator->NeedsTriggers({"Active", "Done"}); }

void ProgressIcon::UpdateProgressIcon(Ref<Picture> picture) {
  inactiveImage->SetPicture(picture);
  activeImage->SetPicture(picture);
}

// With an animation all three objects are switched off here, and the step is left to the animator.
// Without one the clip isn't used, so SetInactive can pass an empty name.
void ProgressIcon::Show(const Ref<SceneObject>& shown, const char* clip, bool shouldAnimate) {
  for (const auto& each : {inactive, active, done}) {
    each->SetActive(each == shown && !shouldAnimate);
  }
  if (shouldAnimate) animator->Trigger(clip);
}
void ProgressIcon::SetInactive() { Show(inactive, "", false); }
void ProgressIcon::SetActive(bool shouldAnimate) { Show(active, "Active", shouldAnimate); }
void ProgressIcon::SetDone(bool shouldAnimate) { Show(done, "Done", shouldAnimate); }

// Puts out only the fireworks; the step keeps its state.
void ProgressIcon::OnClose() {
  fireworksParentActive->SetActive(false);
  fireworksParentDone->SetActive(false);
}

void Badge::UpdateBadge(
    Ref<Picture> picture, const std::string& upperText, const std::string& lowerText) {
  // Without a picture the whole badge is hidden, and its old texts don't matter.
  Owner().SetActive(bool(picture));
  if (!picture) return;
  icon->SetPicture(picture);
  upper->SetText(upperText);
  lower->SetText(lowerText);
}
