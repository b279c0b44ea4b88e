#include "screens/CanvasManager.h"

#include <ctime>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Screen.h"
#include "engine/Tween.h"
#include "model/ModelManager.h"
#include "model/SplashScreenModule.h"
#include "screens/IEventSplash.h"

DESCRIBE(CanvasManager, overlayBlend, fullScreenImage, OnLogin)

namespace {

constexpr float widestByWidth = 1.75f;  // wider screens scale with their height
constexpr const char* defaultBgName = "bed";
const std::string eventSplashesPath = "splashes/";

// As the model writes dates, in every language: 12/24/2026.
std::string LocalDate() {
  const std::time_t now = std::time(nullptr);
  std::tm date{};
  localtime_r(&now, &date);
  char text[16];
  std::strftime(text, sizeof text, "%m/%d/%Y", &date);
  return text;
}

}  // namespace

Canvas& CanvasManager::Find(Ref<Canvas>& cache, const char* name) {
  if (!cache) cache = Canvas::Named(name);
  return *cache;
}

Canvas& CanvasManager::canvas() { return Find(_canvas, "Canvas"); }
Canvas& CanvasManager::backgroundCanvas() { return Find(_backgroundCanvas, "Background Canvas"); }
Canvas& CanvasManager::gardenCanvas() { return Find(_gardenCanvas, "Garden Canvas"); }
Canvas& CanvasManager::splendorCanvas() { return Find(_splendorCanvas, "Splendor Canvas"); }
Canvas& CanvasManager::overlayCanvas() { return Find(_minigamePopupCanvas, "Overlay Canvas"); }
Canvas& CanvasManager::dialogueCanvas() { return Find(_dialogueCanvas, "DialogueCanvas"); }

SceneObject& CanvasManager::GetCanvasTransform(UIStateCanvas canvasType) {
  switch (canvasType) {
    case UIStateCanvas::OverlayCanvas: return overlayCanvas().Owner();
    case UIStateCanvas::GardenCanvas: return gardenCanvas().Owner();
    case UIStateCanvas::DialogueCanvas: return dialogueCanvas().Owner();
    case UIStateCanvas::Canvas: break;
  }
  return canvas().Owner();
}

void CanvasManager::Init() {
  FitToScreen();
  FadeOutOverlayBlend(0, 0.5f);
}

void CanvasManager::FitToScreen() {
  const float match = App::State<Screen>().Aspect() > widestByWidth ? 1 : 0;
  if (std::exchange(canvasHeightMatch, match) == match) return;
  for (Canvas* scaled : {&canvas(), &gardenCanvas(), &overlayCanvas(), &splendorCanvas()}) {
    scaled->SetMatch(match);
  }
}

Vec2 CanvasManager::GetRefResolution() { return canvas().ReferenceSize(); }
void CanvasManager::ChangeReferenceRes(Vec2 res) { canvas().SetReferenceSize(res); }

void CanvasManager::InitBackgroundCanavas() { backgroundCanvas().SetCamera(Camera::Main()); }

void CanvasManager::SetBgCanvasToCameraSpace() {
  backgroundCanvas().SetMode(Canvas::Mode::Camera);
  InitBackgroundCanavas();
}

void CanvasManager::SetLevelBg(const std::string& name) {
  SceneObject* object = backgroundCanvas().Owner().At("Minigame Background/Background");
  if (!object) return;
  Image& background = object->Get<Image>();
  if (!builtInBg) builtInBg = background.picture;

  if (name.empty() || name == defaultBgName) return background.SetPicture(builtInBg);
  for (const std::string folder : {"backgrounds/", "scenes/"}) {  // the first one is a bundle
    if (Picture::Exists(folder + name)) return background.SetPicture(folder + name);
  }
}

void CanvasManager::OnLogin() {
  auto* loadingScreen = FindInWorld<IEventSplash>();
  if (!loadingScreen) return;
  const auto* splashes = ModelManager::GetModule<SplashScreenModule>();
  const std::string name = splashes->GetEventBackgroundName(LocalDate());
  if (name.empty()) return;

  Log("splash: " + name);
  if (!Picture::Exists(eventSplashesPath + name)) return;
  auto& background = App::State<Content>().Get<Picture>(eventSplashesPath + name);
  Log("splash: " + background.name);
  loadingScreen->TryToEnableEventBackground(background);
}

void CanvasManager::FadeInOverlayBlend(float alpha, float time) {
  DropTweens(overlayBlend->Owner());
  overlayBlend->Owner().SetActive(true);
  overlayBlend->color.a = 0;
  TintTo(overlayBlend->Owner(), {0, 0, 0, alpha}, ColorPart::Alpha, {.seconds = time});
}

void CanvasManager::FadeOutOverlayBlend(float alpha, float time) {
  DropTweens(overlayBlend->Owner());
  TintTo(overlayBlend->Owner(), {0, 0, 0, alpha}, ColorPart::Alpha, {.seconds = time},
      Do([this] { overlayBlend->Owner().SetActive(false); }));
}
