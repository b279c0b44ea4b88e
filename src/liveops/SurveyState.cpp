/*
 * Runs the popup that puts one survey question and reports the tapped answer. StartState takes the
 * layout out of the start parameter, Fill hands the texts, pictures and tap actions to the
 * connector, and CloseWithChoosing sends the answer, starts the closing clip and closes. The
 * connector only shows things; sending and closing stay with the state, and both work on the same
 * SurveyParameter.
 */
#include "liveops/SurveyState.h"

#include <stdexcept>

#include "engine/Animator.h"
#include "engine/Button.h"
#include "engine/Image.h"
#include "engine/Picture.h"
#include "engine/Text.h"
#include "library/StringExtensions.h"
#include "liveops/SurveyManager.h"
#include "model/TranslationsManager.h"
#include "net/NetworkManager.h"
#include "protocol/Messages.h"
#include "screens/ButtonExtension.h"
#include "screens/LayoutSounds.h"
#include "screens/StateMachineManager.h"

DESCRIBE(SurveyButton, optionText, surveyButton)
DESCRIBE(
    SurveyStateConnector, optionButtons, titleText, descriptionText, optionsImages, chosenImage)
DESCRIBE(SurveyState)

void SurveyButton::InitializeButton(const std::string& option, Action action) {
  // Only the key is put in lower case; the option itself goes along as it was given, so
  // "Treehouse" is looked up as "survey.option.treehouse".
  optionText->SetText(Translate("survey.option." + StringExtensions::ToLower(option), option));
  ButtonExtension::AddClickListener(surveyButton, std::move(action), true);
}

void SurveyStateConnector::Validate() const {
  Get<Animator>().NeedsTriggers({"Choose", "Hide"});
  // Init walks both lists with one index, so they must have the same length.
  if (optionsImages.size() != optionButtons.size()) {
    throw std::runtime_error("Each answer needs a button and an image");
  }
}

void SurveyStateConnector::Init(const SurveyParameter& survey) {
  titleText->SetText(Translate("survey.title." + survey.translationKey, "STORY TITLE"));
  descriptionText->SetText(Translate("survey.description." + survey.translationKey, "OR"));
  for (size_t i = 0; i < optionButtons.size(); ++i) {
    // A layout may have more buttons than there are options: with three buttons and two options
    // the third is switched off. Options beyond the last button aren't shown.
    const bool isUsed = i < survey.options.size();
    optionButtons[i]->Owner().SetActive(isUsed);
    // end() stands both for an unused button and for a picture that isn't there, and the test
    // comes first so that options is never read past its end.
    const auto image =
        isUsed ? survey.optionsImages.find(survey.options[i]) : survey.optionsImages.end();
    if (image != survey.optionsImages.end()) optionsImages[i]->SetPicture(*image->second);
  }
}

// Its clip ends with the popup, and has a sound of its own.
void SurveyStateConnector::Choose(Ref<Picture> answer) {
  chosenImage->SetPicture(answer);
  Get<LayoutSounds>().hide.clear();
  Get<Animator>().Trigger("Choose");
}

void SurveyState::StartState(StartParameterPtr parameter) {
  const auto survey = std::dynamic_pointer_cast<SurveyParameter>(parameter);
  // Has to be set before the base class starts. A parameter without a layout leaves the template
  // as it was.
  if (survey && survey->layout) uiTemplate = survey->layout;
  SolitaireState::StartState(std::move(parameter));
}

void SurveyState::Fill(SurveyStateConnector& ui) {
  ui.Init(*startParam);
  for (size_t i = 0; i < ui.optionButtons.size() && i < startParam->options.size(); ++i) {
    const std::string& option = startParam->options[i];
    // The action keeps its own copy of the option, although the loop only has a reference.
    ui.optionButtons[i]->InitializeButton(
        option, Do([this, option] { CloseWithChoosing(option); }));
  }
}

void SurveyState::CloseWithChoosing(const std::string& option) {
  // A second tap while the popup is leaving must not send another answer.
  if (IsLeaving()) return;
  const auto& options = startParam->options;
  // The event has room for two options, whatever their number; a lone one is sent with an empty
  // second.
  Manager::Get<NetworkManager>()->SendSurveyDatapileEvent(
      options.front(), options.size() > 1 ? options[1] : "", startParam->name, option);
  connector()->Choose(startParam->optionsImages.at(option).get());
  Close();
}

StartParameterPtr SurveyState::Sample() {
  messages::SurveyToDisplay survey;
  survey.set_name("build");
  survey.set_questiontext("build");
  survey.set_layout("Two");
  for (const char* option : {"treehouse", "glasshouse"}) survey.add_options(option);
  return Manager::Get<SurveyManager>()->InitializeDownloadingAssets(survey);
}
