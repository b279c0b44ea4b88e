#pragma once

#include <memory>
#include <string>

#include "engine/Content.h"
#include "engine/Routine.h"
#include "screens/IEventSplash.h"

class Animator;
class Image;
class SceneLoad;
class Slider;
class Text;

// The loading screen at the start. It reads the garden's scene and shows how far that and the first
// downloads have come. When the player's data are there as well, it fades out and leaves, with the
// scene "Initial" in which it lies.
class SceneOpener : public Component, public IEventSplash {
  COMPONENT(SceneOpener, Component)

 public:
  void OpenScene() { LoadLevelAsyncCO(sceneName); }

  // A special day has another picture. It is there from the beginning, or, when the server has just
  // named it, once the bar has come far enough. Nobody waits for it.
  void TryToEnableEventBackground(Picture& background) override;

  void DisableLoading();  // at once, for a message that leads nowhere else

 private:
  void OnCreate() override;
  void OnStart() override { OpenScene(); }

  Routine LoadLevelAsyncCO(std::string sceneToOpen);
  Routine FadeScreenAndLoadCO(std::shared_ptr<SceneLoad> load);
  void StopAnimators();
  Routine ShowEventBackgroundCO(Ref<Picture> background);
  Routine FadeSpriteRenderer(Ref<Image> picture, Ref<Picture> next);

  float CalculateProgress(const SceneLoad& load) const;
  float UpdateUI(float sliderValue, float progress);
  void SetFade(float alpha);

  Ref<Slider> m_loadingSlider;
  Ref<Text> m_loadingText;  // in percent
  Ref<Image> m_fadePanel;   // over the whole screen
  Ref<SceneObject> initialCanavas;
  Ref<SceneObject> loadingBG;  // its own picture is the splash
  Ref<Animator> dogAnimator, logoAnimator;
  std::string sceneName;

  // Each a second: of the bar, or of a picture's alpha.
  float m_progressBarSpeed = 1;
  float m_fadeOutSpeed = 1, m_fadeInSpeed = 1;  // of the panel: out shows the screen, in covers it
  float m_backgroundfadeOutSpeed = 1;
  Color m_fadeColor;  // its alpha is what the panel begins with

  float progressToChangeBackground = 0;
  float progressBarSpeedMultiplier = 1;
};
