/*
 * Writes the smoothed frame time, player id and connection state into the Text beside it, and
 * empties that text outside developer mode or while time stands still.
 */
#include "developer/FPSDisplay.h"

#include <fmt/format.h>

#include "engine/App.h"
#include "engine/Text.h"
#include "framework/DeveloperModeBehaviour.h"
#include "framework/PlayerId.h"
#include "net/NetworkManager.h"

DESCRIBE(FPSDisplay)

void FPSDisplay::Update() {
  constexpr float smoothing = 0.1f;
  const App& app = App::Current();
  const float wholeFrame = app.frameTime * static_cast<float>(app.stepsOfFrame);
  Text& text = Get<Text>();
  const bool isDeveloper = DeveloperModeBehaviour::get()->isDeveloper;
  // A tenth of the difference is added each time: from 0, frames of 20 ms give 2, then 3.8.
  if (isDeveloper) deltaTime += (wholeFrame - deltaTime) * smoothing;
  if (!isDeveloper || app.timeScale <= 0) return text.SetText("");
  text.SetText(fmt::format("{:.1f} ms ({:.0f} fps)\nID: {}\nClinet State: {}", deltaTime * 1000,
      1 / deltaTime, PlayerId::GetId(), Manager::Get<NetworkManager>()->GetClientState()));
}
