#include "story/GardenManager.h"

#include <algorithm>

#include "engine/Animator.h"
#include "engine/App.h"
#include "engine/Canvas.h"
#include "engine/Content.h"
#include "engine/Random.h"
#include "engine/Tween.h"
#include "player/InitialData.h"
#include "protocol/Messages.h"
#include "screens/CanvasManager.h"

DESCRIBE(GardenManager, gardenTemplate, SetGarden, OnInit, HideGarden)

void GardenManager::SetGarden(InitialData& data) {
  currentGarden = data->currentgarden();
  currnetBackgroundIndex = data->currentgardenbgindex();
  gardens = data->gardensdata();
}

// ---- The garden as it is seen

void GardenManager::ShowGarden() {
  hiding.Cancel();
  if (garden && garden->IsActive()) return;
  if (!garden) {
    garden = gardenTemplate->Instantiate(&Get<CanvasManager>()->gardenCanvas().Owner());
    garden->SetSiblingIndex(0);
  }
  garden->SetActive(true);
  garden->Get<Animator>().Trigger("Arrive");
}

void GardenManager::LeaveGarden() {
  constexpr double secondsToLeave = 0.6;
  if (!garden || !garden->IsActive()) return;
  garden->Get<Animator>().Trigger("Leave");
  hiding = After(secondsToLeave, Do(&GardenManager::HideGarden));
}

void GardenManager::HideGarden() {
  hiding.Cancel();
  if (garden) garden->SetActive(false);
}

SceneObject& GardenManager::View() const { return *garden->At("View"); }

// ---- For dialogues

void GardenManager::FocusOnElement(
    const std::string& id, TweenEaseType type, float time, float amount, Callback<int> onFinish) {
  onFinish(0);
}
void GardenManager::Unfocus(TweenEaseType type, float time, Callback<int> onFinish) { onFinish(0); }

void GardenManager::Shake(float duration, float maxOffsetX, float maxOffsetY, float frequency,
    bool smoothing, bool fadeOut, TweenEaseType type, bool deviceVibrations,
    Callback<int> onFinish) {
  const float period = std::clamp(1 / frequency, 0.0f, 1.0f);
  shake = ShakeRoutine(
      {duration, {maxOffsetX, maxOffsetY}, period, smoothing, fadeOut, type}, std::move(onFinish))
              .Life();
}

Routine GardenManager::ShakeRoutine(Shaking shaking, Callback<int> onFinish) {
  constexpr float shortestGlide = 0.02f;  // seconds; faster ones jump
  Random& random = App::State<Random>();
  float elapsed = 0, inPeriod = shaking.period;
  Vec3 start{0}, goal{0};
  while (elapsed < shaking.duration) {
    if (inPeriod >= shaking.period) {
      const float done = elapsed / shaking.duration;
      const float fade = shaking.fadeOut ? 1 - Eased(shaking.ease, done) : 1;
      start = View().position;
      goal = Vec3(random.Between(-1, 1), random.Between(-1, 1), 0) * Vec3(shaking.reach, 0) * fade;
      inPeriod = 0;
    }
    const bool glides = shaking.smoothing && shaking.period > shortestGlide;
    const float way = glides ? std::min(inPeriod / shaking.period, 1.0f) : 1;
    View().position = glm::mix(start, goal, way);
    elapsed += App::Current().frameTime;
    inPeriod += App::Current().frameTime;
    co_await NextFrame();
  }
  View().position = Vec3(0);
  onFinish(0);
}

void GardenManager::OnDialogueEnd() {
  if (shake) shake->Stop();
  if (garden) View().position = Vec3(0);
}
