/*
 * Runs the loading screen from its first frame until its own scene is unloaded. OnStart begins a
 * routine that loads the next scene without activating it, moves the bar each frame, waits for
 * model and resources, and then covers the screen for the switch. The event picture is either set
 * in OnCreate or faded in by separate routines, which read the bar but never hold up the loading.
 */
#include "screens/SceneOpener.h"

#include <fmt/core.h>

#include <algorithm>
#include <cmath>

#include "engine/Animator.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Scenes.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "model/ModelManager.h"
#include "model/SplashScreenModule.h"
#include "net/ResourcesManager.h"
#include "screens/CanvasManager.h"

DESCRIBE(SceneOpener, m_loadingSlider, m_loadingText, m_fadePanel, initialCanavas, loadingBG,
    dogAnimator, logoAnimator, sceneName, m_progressBarSpeed, m_fadeOutSpeed, m_fadeInSpeed,
    m_backgroundfadeOutSpeed, m_fadeColor, OpenScene)
OPTIONAL(SceneOpener, dogAnimator, logoAnimator)

void SceneOpener::OnCreate() {
  SetFade(m_fadeColor.a);
  const Ref<Picture> today = CanvasManager::FindEventSplash();
  if (!today) return;
  StopAnimators();
  // The parts below the splash are hidden because they belong to the usual picture; only the
  // splash's own image gets the new one.
  for (const auto& part : loadingBG->Children()) part->SetActive(false);
  loadingBG->Get<Image>().SetPicture(today);
}

// ---- Opening

Routine SceneOpener::LoadLevelAsyncCO(std::string sceneToOpen) {
  // The scene must wait for Activate, which comes once the panel covers the screen.
  constexpr bool activateWhenReady = false;
  const auto load = App::State<Scenes>().LoadInBackground(sceneToOpen, activateWhenReady);
  for (float shown = 0; shown < 1;) {
    SetFade(m_fadePanel->color.a - App::Current().frameTime * m_fadeOutSpeed);
    shown = UpdateUI(shown, CalculateProgress(*load));
    co_await NextFrame();
  }
  // A full bar doesn't prove that these two are done, so both are asked separately.
  const Ref<ModelManager> model = Manager::Get<ModelManager>();
  const Ref<ResourcesManager> resources = Manager::Get<ResourcesManager>();
  while (!model->modelDownloaded() || !resources->isReady()) co_await NextFrame();
  co_await FadeScreenAndLoadCO(load);
}

Routine SceneOpener::FadeScreenAndLoadCO(std::shared_ptr<SceneLoad> load) {
  if (logoAnimator && logoAnimator->IsEnabled()) logoAnimator->Trigger("Open");
  while (m_fadePanel->color.a < 1) {
    SetFade(m_fadePanel->color.a + App::Current().frameTime * m_fadeInSpeed);
    co_await NextFrame();
  }
  // By now the panel is opaque and hides the change. "Initial" is unloaded last, once the new
  // scene is there.
  load->Activate();
  co_await load->Done();
  App::State<Scenes>().Unload("Initial");
}

// The first half of the bar is the scene, the second half what is downloaded.
float SceneOpener::CalculateProgress(const SceneLoad& load) const {
  // A scene loaded to 0.6 gives 0.3; once it is ready, a download at 0.5 gives 0.75. Local bundles
  // or the first episode count as fully downloaded.
  if (!load.IsReady()) return std::clamp(load.Progress() / 2, 0.0f, 1.0f);
  const ResourcesManager& resources = *Manager::Get<ResourcesManager>();
  if (resources.useLocalBundles || resources.isInFirstEpisode) return 1;
  return std::clamp((resources.currentDownloadProgress + 1) / 2, 0.0f, 1.0f);
}

float SceneOpener::UpdateUI(float sliderValue, float progress) {
  // Limits how far the bar moves in one frame. At speed 1, multiplier 1 and a frame of 0.02 s, a
  // bar at 0.30 with a progress of 0.50 goes to 0.32 and reads "32%".
  const float step = m_progressBarSpeed * progressBarSpeedMultiplier * App::Current().frameTime;
  const float value = std::min(1.0f, sliderValue + std::clamp(progress - sliderValue, -step, step));
  m_loadingSlider->SetValue(value);
  m_loadingText->SetText(fmt::format("{:.0f}%", value * 100));
  return value;
}

void SceneOpener::SetFade(float alpha) {
  m_fadePanel->color = m_fadeColor;
  // Callers add or subtract a frame's share without checking, so the clamp is what lets their
  // loops end at exactly 1.
  m_fadePanel->color.a = std::clamp(alpha, 0.0f, 1.0f);
}

void SceneOpener::DisableLoading() {
  loadingBG->SetActive(false);
  initialCanavas->SetActive(false);
}

// ---- Special days

void SceneOpener::TryToEnableEventBackground(Picture& background) {
  const auto* model = ModelManager::GetModule<SplashScreenModule>();
  progressToChangeBackground = model->GetProgressToChangeSplash();
  progressBarSpeedMultiplier = model->GetProgressBarSpeedMultipleir();
  ShowEventBackgroundCO(background);
}

void SceneOpener::StopAnimators() {
  for (const Ref<Animator>& animator : {dogAnimator, logoAnimator}) {
    if (animator) animator->SetEnabled(false);
  }
}

Routine SceneOpener::ShowEventBackgroundCO(Ref<Picture> background) {
  const Ref<Image> splash = loadingBG->Get<Image>();
  // OnCreate may already have set this picture, and then there is nothing to change.
  if (splash->picture == background) co_return;
  while (m_loadingSlider->Value() < progressToChangeBackground) co_await NextFrame();
  StopAnimators();
  co_await NextFrame();
  for (const Ref<Image>& picture : loadingBG->FindAllBelow<Image>()) {
    // These routines aren't awaited, so the pictures fade together. Only the splash gets a
    // successor; the others stay at alpha 0.
    FadeSpriteRenderer(picture, picture == splash ? background : nullptr);
  }
}

// With a next picture it comes back.
Routine SceneOpener::FadeSpriteRenderer(Ref<Image> picture, Ref<Picture> next) {
  // Evaluated anew at each use, because the frame time changes.
  const auto step = [this] { return App::Current().frameTime * m_backgroundfadeOutSpeed; };
  while (picture->color.a > 0) {
    picture->color.a = std::max(picture->color.a - step(), 0.0f);
    co_await NextFrame();
  }
  if (!next) co_return;
  picture->SetPicture(next);
  while (picture->color.a < 1) {
    picture->color.a = std::min(picture->color.a + step(), 1.0f);
    co_await NextFrame();
  }
}
