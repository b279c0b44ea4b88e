/*
 * Creates backgrounds and transitions from named templates and fades them in and out. A background
 * is set up by Init, may be shown by ApplyBackground once IsBackgroundReady agrees, and leaves
 * through OnFinish; a picture needs no wait and applies itself within Init. A transition covers
 * with Show and uncovers with Hide, and each reports its end through onFinish.
 */
#include "story/dialogue/DialogueTransitions.h"

#include "engine/App.h"
#include "engine/BlurredView.h"
#include "engine/CanvasGroup.h"
#include "engine/Content.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Picture.h"
#include "engine/RawImage.h"
#include "engine/Screen.h"
#include "engine/Texture.h"
#include "engine/Tween.h"
#include "presentation/TextureBlur.h"
#include "story/StoryManager.h"
#include "story/dialogue/CopyByName.h"
#include "story/dialogue/PropsRepository.h"

DESCRIBE(DBackground)
DESCRIBE(BlurUI)
DESCRIBE(BlurBackground, image)
DESCRIBE(ImageBackground, image)
DESCRIBE(DTransition)
DESCRIBE(ImageTransition, image)
DESCRIBE(DialogueTransitions, backgrounds, transitions)

// ---- Backgrounds

void BlurUI::OnCreate() { Get<CanvasGroup>().alpha = 0; }

void BlurUI::ApplyBackground() { Fade(1, {}); }

void BlurUI::OnFinish(Action onFinish) {
  // OnCreate sets exactly 0, so a blur that was never applied is recognised here and the caller
  // needn't wait half a second for an invisible fade.
  if (Get<CanvasGroup>().alpha == 0) return onFinish();
  Fade(0, std::move(onFinish));
}

// Starts from the present alpha: a blur that has reached 0.4 goes down from 0.4 without a jump,
// still over the full half second.
void BlurUI::Fade(float alpha, Action then) {
  CanvasGroup& group = Get<CanvasGroup>();
  ChangeValue(*this, group.alpha, alpha, Do([&group](float now) { group.alpha = now; }),
      {.seconds = 0.5f, .ease = TweenEaseType::easeInOutQuad}, std::move(then));
}

void BlurBackground::Init(const BackgroundInit&) { PrepareCO(); }

Routine BlurBackground::PrepareCO() {
  constexpr double secondsToLeave = 0.6;  // for the garden's controls
  constexpr int height = 60;  // each column takes a frame, and as long the phone rings
  constexpr int radius = 2, iterations = 1;
  // The photograph has to come after this wait, or the controls would be in the picture.
  co_await Seconds(secondsToLeave);
  if (!App::State<Screen>().renderer) co_return;  // nobody sees it
  Get<TextureBlur>().FastBlur(BlurredView::PhotographBehind(Owner(), height), radius, iterations);
}

// Without a renderer PrepareCO ends before it blurs, so the second condition keeps a caller from
// waiting for a picture that won't come.
bool BlurBackground::IsBackgroundReady() const {
  return Get<TextureBlur>().isBackgroundReady || !App::State<Screen>().renderer;
}

void BlurBackground::ApplyBackground() {
  // The texture goes in before the fade starts, so it must be ready when this is called.
  image->SetTexture(Get<TextureBlur>().GetBluredTexture());
  BlurUI::ApplyBackground();
}

void ImageBackground::Init(const BackgroundInit& values) {
  sprite = Manager::Get<StoryManager>()->probsRepo->GetSprite(values.spriteName);
  if (!sprite) LogError("Couldn't get " + values.spriteName + " background, returned null");
  // Runs for a missing sprite too, since this is what switches the image off and lets the garden
  // show.
  ApplyBackground();
}

void ImageBackground::ApplyBackground() {
  image->Owner().SetActive(bool(sprite));  // the garden is better than a plain colour
  image->SetPicture(sprite);
}

void ImageBackground::OnFinish(Action onFinish) {
  // onFinish is a parameter and not a member, so it can still be called after Destroy.
  Owner().Destroy();
  onFinish();
}

// ---- Transitions

void ImageTransition::Show(Action onFinish, float duration) {
  // With duration 0 the cover is complete at once and onFinish runs before Show returns; otherwise
  // alpha climbs from 0.
  image->color.a = duration == 0 ? 1 : 0;
  if (duration == 0) return onFinish();
  TintTo(Ref<Graphic>(image), {1, 1, 1, 1}, ColorPart::Alpha,
      {.seconds = duration, .ease = TweenEaseType::easeInOutQuad}, std::move(onFinish));
}

void ImageTransition::Hide(Action onFinish, float duration) {
  // Begins fully covered even if Show was still underway: an alpha of 0.3 jumps to 1 and then
  // falls to 0.
  image->color.a = 1;
  TintTo(Ref<Graphic>(image), {1, 1, 1, 0}, ColorPart::Alpha,
      {.seconds = duration, .ease = TweenEaseType::easeInOutQuad}, Do([this, onFinish] {
        Owner().Destroy();
        onFinish();
      }));
}

// ---- By name

template <class T>
static T* CopyOf(const std::vector<Ref<Template>>& templates, const std::string& name) {
  // T is the base class, so one lookup serves each kind of background or transition, and callers
  // use its virtual methods.
  if (SceneObject* copy = CopyByName(templates, name)) return &copy->Get<T>();
  LogError("There is nothing called " + name + " among what covers a scene or lies behind it");
  return nullptr;
}

DBackground* DialogueTransitions::GetBackground(const std::string& objectName) const {
  return CopyOf<DBackground>(backgrounds, objectName);
}
DTransition* DialogueTransitions::GetTransition(const std::string& objectName) const {
  return CopyOf<DTransition>(transitions, objectName);
}
