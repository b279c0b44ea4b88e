/*
 * Finds the game's canvases by name, fits some of them to the screen's shape, and sets level
 * backgrounds, event splashes and the overlay that darkens the screen. Each canvas is reached
 * through its accessor, which fills a cache on first use. For splashes, OnLogin copies the model's
 * days into the preferences, and FindEventSplash asks the model first and the preferences second.
 */
#include "screens/CanvasManager.h"

#include <ctime>

#include "engine/App.h"
#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/Preferences.h"
#include "engine/Screen.h"
#include "engine/Tween.h"
#include "model/ModelManager.h"
#include "model/SplashScreenModule.h"
#include "screens/IEventSplash.h"

DESCRIBE(CanvasManager, overlayBlend, fullScreenImage, OnLogin)

namespace {

// Wider screens scale with their height. Above 16:9, popups would be cut off on those in between.
constexpr float widestByWidth = 1.75f;
constexpr const char* defaultBgName = "bed";
const std::string eventSplashesPath = "splashes/";

// As the model writes dates, in every language: 12/24/2026.
std::string LocalDate() {
  const std::time_t now = std::time(nullptr);
  std::tm date{};
  localtime_r(&now, &date);
  // The date's ten characters and the closing zero fit in here.
  char text[16];
  std::strftime(text, sizeof text, "%m/%d/%Y", &date);
  return text;
}

}  // namespace

Canvas& CanvasManager::Find(Ref<Canvas>& cache, const char* name) {
  // The lookup runs only while the cache is empty. A canvas with this name must exist by then,
  // since a reference is returned.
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
  // At 16:9 the aspect is about 1.78, so the match is 1; at 4:3 it is about 1.33 and the match is
  // 0.
  const float match = App::State<Screen>().Aspect() > widestByWidth ? 1 : 0;
  // The canvases are touched only when the match differs from the one stored last time.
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
  const Ref object = backgroundCanvas().Owner().At("Minigame Background/Background");
  if (!object) return;
  Image& background = object->Get<Image>();
  // The first picture is kept before anything replaces it, so that an empty name or "bed" can
  // bring it back.
  if (!builtInBg) builtInBg = background.picture;

  if (name.empty() || name == defaultBgName) return background.SetPicture(builtInBg);
  // If neither folder has the picture, the present background stays.
  for (const std::string folder : {"backgrounds/", "scenes/"}) {  // the first one is a bundle
    if (Picture::Exists(folder + name)) return background.SetPicture(folder + name);
  }
}

// The loading screen is there before the model, so the device remembers the days of the last one.
Ref<Picture> CanvasManager::FindEventSplash() {
  const std::string today = LocalDate();
  std::string name = ModelManager::GetModule<SplashScreenModule>()->GetEventBackgroundName(today);
  if (name.empty()) name = App::Current().preferences().GetString("event.background." + today);
  if (name.empty()) return nullptr;

  // Logged before the check, so a name without a picture leaves a trace, too.
  Log("splash: " + name);
  if (!Picture::Exists(eventSplashesPath + name)) return nullptr;
  auto& background = App::State<Content>().Get<Picture>(eventSplashesPath + name);
  Log("splash: " + background.name);
  return background;
}

void CanvasManager::OnLogin() {
  Preferences& remembered = App::Current().preferences();
  // Old days go first, or dates that the model has dropped would stay on the device.
  remembered.DeleteAll("event.background.");
  const auto* splashes = ModelManager::GetModule<SplashScreenModule>();
  // The day is the whole key here, so it must already begin with "event.background." for
  // FindEventSplash to find it.
  for (const auto& [day, name] : splashes->GetEventBackgrounds()) remembered.SetString(day, name);

  const Ref loadingScreen = FindInWorld<IEventSplash>();
  const Ref<Picture> background = loadingScreen ? FindEventSplash() : nullptr;
  if (background) loadingScreen->TryToEnableEventBackground(*background);
}

void CanvasManager::FadeInOverlayBlend(float alpha, float time) {
  // A fade-out still running would go on changing the alpha and switch the overlay off at its end.
  DropTweens(overlayBlend->Owner());
  overlayBlend->Owner().SetActive(true);
  overlayBlend->color.a = 0;
  TintTo(overlayBlend->Owner(), {0, 0, 0, alpha}, ColorPart::Alpha, {.seconds = time});
}

void CanvasManager::FadeOutOverlayBlend(float alpha, float time) {
  DropTweens(overlayBlend->Owner());
  // The fade starts from the present alpha. At its end the object is switched off, whatever alpha
  // was asked for, and FadeInOverlayBlend switches it on again.
  TintTo(overlayBlend->Owner(), {0, 0, 0, alpha}, ColorPart::Alpha, {.seconds = time},
      Do([this] { overlayBlend->Owner().SetActive(false); }));
}
