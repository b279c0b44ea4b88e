/*
 * Takes surveys from the network and shows them when the garden is free. OpenSurvey passes over
 * those already opened, starts the downloads and leaves the rest to a routine that waits for them.
 * Routine and downloads share one SurveyParameter: the routine holds it firmly, the downloads only
 * weakly, so they don't keep a survey alive that was given up.
 */
#include "liveops/SurveyManager.h"

#include <fmt/format.h>

#include "engine/App.h"
#include "engine/Content.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Preferences.h"
#include "engine/Random.h"
#include "liveops/SurveyState.h"
#include "model/AssetBundleModule.h"
#include "model/ModelManager.h"
#include "net/NetworkManager.h"
#include "net/ResourcesManager.h"
#include "net/downloads/AssetBundleManager.h"
#include "net/downloads/CDNDownloader.h"
#include "protocol/Messages.h"
#include "screens/StateMachineManager.h"
#include "story/GardenManager.h"

DESCRIBE(SurveyManager)

namespace {

constexpr const char* layoutsBundle = "survey layouts";

std::string OpenedKey(const std::string& survey) { return "survey.opened." + survey; }

// Some layouts come with the game, others from the content host.
void FindLayout(const std::shared_ptr<SurveyParameter>& survey, const std::string& layoutName) {
  const std::string name = "Survey_" + layoutName;
  Content& content = App::State<Content>();
  // A layout from the game is there at once. Otherwise it is set later, when the bundle has come.
  if (content.Has<Template>("screens/" + name)) {
    survey->layout = &content.Get<Template>("screens/" + name);
    return;
  }
  Manager::Get<ResourcesManager>()->DownloadSurveyAssetBundle(
      layoutsBundle, TheScreens().Do([name, waiting = std::weak_ptr(survey)] {
        // Null if the survey was given up in the meantime. If not, the lock keeps it alive to the
        // end of the callback.
        const auto survey = waiting.lock();
        if (!survey) return;
        survey->layout =
            AssetBundleManager::instance().GetFileFromBundle<Template>(layoutsBundle, name);
        if (!survey->layout) LogWarning("There is no layout " + name + " for a survey");
      }));
}

void FetchPictures(const std::shared_ptr<SurveyParameter>& survey) {
  const uint32_t version =
      ModelManager::GetModule<AssetBundleModule>()->GetSurveySlotsAssetBundleVersion();
  for (const std::string& option : survey->options) {
    // The option "red" of a survey "pets" asks for "red_pets_surveyOptionImage". Each picture is
    // stored under its option, so it doesn't matter which arrives first.
    CDNDownloader::DownloadSprite(fmt::format("{}_{}_surveyOptionImage", option, survey->name),
        "Survey Slots/SurveySlots", version,
        [option, waiting = std::weak_ptr(survey)](std::unique_ptr<Picture> picture) {
          if (const auto survey = waiting.lock())
            survey->optionsImages[option] = std::move(picture);
        });
  }
}

// To be on top is not enough: while screens change, the survey has to wait as well.
bool IsGardenFree() { return GardenManager::IsOnTop() && !TheScreens().IsChanging(); }

}  // namespace

void SurveyManager::Init() {
  NetworkManager::Hear<messages::SurveyToDisplay>(Do(&SurveyManager::OpenSurvey));
}

void SurveyManager::OpenSurvey(const messages::SurveyToDisplay& survey) {
  if (App::Current().preferences().GetInt(OpenedKey(survey.name())) == 1) return;
  // A newer survey takes the place of one that still waits. That one was not marked as opened, so
  // it can be sent again.
  if (waiting) waiting->Stop();
  waiting = OpenStorySurveyCO(InitializeDownloadingAssets(survey)).Life();
}

std::shared_ptr<SurveyParameter> SurveyManager::InitializeDownloadingAssets(
    const messages::SurveyToDisplay& push) {
  const auto survey = std::make_shared<SurveyParameter>();
  survey->name = push.name();
  survey->translationKey = push.questiontext();
  survey->options = {push.options().begin(), push.options().end()};
  // Each player may see the options in another order. The pictures are found by the option's text,
  // so they stay with the right one.
  App::State<Random>().Shuffle(survey->options);
  FindLayout(survey, push.layout());
  FetchPictures(survey);
  return survey;
}

// The survey is taken by value, since a reference might not last through the waiting. Both
// conditions are asked anew each frame, as the player can leave the garden while pictures load.
Routine SurveyManager::OpenStorySurveyCO(std::shared_ptr<SurveyParameter> survey) {
  while (!survey->IsComplete() || !IsGardenFree()) co_await NextFrame();
  TheScreens().PushState<SurveyState>(survey);
  // Marked only once it is shown, so a survey that was still waiting when the game ended doesn't
  // count as opened.
  App::Current().preferences().SetInt(OpenedKey(survey->name), 1);
}
