/*
 * Fills a prompt with a booster's translated texts and picture, and slides between shown and
 * hidden through two Animator triggers.
 */
#include "mechanics/BoosterCardPanel.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "model/TranslationsManager.h"

DESCRIBE(BoosterCardPanel, titleText, descriptionText, boosterImage)

void BoosterCardPanel::Validate() const {
  if (!titleText || !descriptionText || !boosterImage) {
    throw std::runtime_error("A part of the prompt is not assigned");
  }
  Get<Animator>().NeedsTriggers({"Show", "Hide"});
}

void BoosterCardPanel::ShowPrompt(
    const std::string& title, const std::string& text, Ref<Picture> picture) {
  // Texts and picture are replaced before the trigger, so the animation doesn't start with those
  // of the previous booster.
  titleText->SetText(Translate(title));
  descriptionText->SetText(Translate(text));
  boosterImage->SetPicture(picture);
  Get<Animator>().Trigger("Show");
}

void BoosterCardPanel::HidePrompt() { Get<Animator>().Trigger("Hide"); }
