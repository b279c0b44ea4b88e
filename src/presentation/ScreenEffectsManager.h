#pragma once

#include <string>

#include "engine/Ease.h"
#include "engine/Routine.h"
#include "framework/Manager.h"

class Camera;
class CustomTransiton;
class Image;
class Template;
class Widget;

// Effects that cover the whole screen: dark veils behind what matters, the cover of the start, the
// level's background that comes nearer.
class ScreenEffectsManager : public Manager {
  COMPONENT(ScreenEffectsManager, Manager)

 public:
  void Init() override;

  // Darkens the screen: above everything, or behind the cards of a level. The veil goes from one
  // alpha to the other. FadeIn brightens it again, and does nothing while it is bright.
  void FadeOut(bool overlay, float time, float target, float start);
  void FadeIn(bool overlay, float time, float target, float start);

  void FadeInScreen() { FadeInScreenCO(); }  // takes the cover of the start away
  bool IsScreenCovered() const;              // by what is left of it

  void ZoomInBackground();  // of the level, if one is there
  void ZoomOutBackground();

  // ---- Dialogues
  void RegisterDialgoueCamera(const Camera& camera);  // it draws the transitions
  // A colour spreads over the screen, or goes. None has a texture yet, so it does so evenly.
  void CustomTransitionEffect(float duration, const std::string& hexColor, float startCutoff,
      float endCutoff, float startAlpha, float endAlpha, bool distort, TweenEaseType tween,
      Callback<int> onFinish);
  void EndCustomTransition();  // at once, whatever it has covered
  void FadeInTVEffects(float time) {}  // nobody drives those
  void FadeOutTVEffects(float time) {}

  // ---- What a won level gives. It is made where the win screen shows it, and flies to its counter
  // when that screen has gone; the callback runs for each piece that arrives.
  void InstatniateKeyEffect(const SceneObject& anchor);
  void MoveWinWinEffects(Vec3 keyPanelPos, Vec3 leaguePanelPos, Action callback);
  void MoveKey(Vec3 keyPanelPos, Action callback);

  Ref<Camera> mainCamera;
  Ref<Camera> perspectiveCamera;  // effects fly in front of it; the main one if not given

 private:
  void Validate() const override;
  Widget* background();
  Image* minigameFadePanel();
  void Fade(bool overlay, float time, float target, float start);
  Routine FadeInScreenCO();

  Ref<SceneObject> fadeObj;  // holds the veil above everything
  Ref<Image> fadePanel;      // the cover of the start
  Ref<CustomTransiton> customTransition;
  Ref<Template> keyEffect;   // a level's star
  Ref<SceneObject> keyInstance;
  float fadeSpeed = 1.5f;  // alpha a second
  bool isFaded = false;
  Ref<Widget> _background;
  Ref<Image> _minigameFadePanel;
};
