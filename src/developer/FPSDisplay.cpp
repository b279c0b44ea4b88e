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
  Text& text = Get<Text>();
  const bool isDeveloper = DeveloperModeBehaviour::get()->isDeveloper;
  if (isDeveloper) deltaTime += (App::Current().frameTime - deltaTime) * smoothing;
  if (!isDeveloper || App::Current().timeScale <= 0) return text.SetText("");
  text.SetText(fmt::format("{:.1f} ms ({:.0f} fps)\nID: {}\nClinet State: {}", deltaTime * 1000,
      1 / deltaTime, PlayerId::GetId(), Manager::Get<NetworkManager>()->GetClientState()));
}
