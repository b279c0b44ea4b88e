#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Ease.h"
#include "engine/Routine.h"
#include "framework/Manager.h"

class Camera;
class CustomTransiton;
class Image;
class ImageEffect;
class Picture;
class Template;
class Texture;
class Vector3ArrayVariable;
class Vector3Variable;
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

  // ---- The sun shines over a watered garden and goes again. If the player leaves the garden
  // before that, it is told at once: what the watering brings must not wait for the light.
  void ShowSplendor(Action leftEarly);

  // ---- Dialogues
  void RegisterDialgoueCamera(const Camera& camera);  // it draws the transitions
  // A colour spreads over the screen, or goes, in the shape of a texture; without one, evenly.
  void CustomTransitionEffect(float duration, const std::string& textureName,
      const std::string& hexColor, float startCutoff, float endCutoff, float startAlpha,
      float endAlpha, bool distort, TweenEaseType tween, Callback<int> onFinish);
  std::shared_ptr<Texture> GetTexture(const std::string& name) const;  // "iris"; null if unknown
  void EndCustomTransition();          // at once, whatever it has covered
  void FadeInTVEffects(float time) {}  // nobody drives those
  void FadeOutTVEffects(float time) {}

  // ---- What a won level gives. It is made where the win screen shows it, and flies to its counter
  // when that screen has gone; the callback runs for each piece that arrives.
  void InstatniateKeyEffect(const SceneObject& anchor);
  void InstatniateThrophyEffect(const SceneObject& anchor);
  void InstatniateStarEffect(const SceneObject& anchor);
  void InstatniateSpecialItemEffect(const SceneObject& anchor, Ref<Picture> sprite);
  void MoveWinWinEffects(Vec3 keyPanelPos, Vec3 leaguePanelPos, Action callback);
  void MoveStars(Vec3 leaguePanelPos, Action callback);
  void MoveKey(Vec3 keyPanelPos, Action callback);
  void HandOverKey(Vec3 keyPanelPos, Action callback);  // calls back also when there is none
  void MoveThrophy(Vec3 leaguePanelPos, Action callback);
  void MoveSpecialItems(Vec3 leaguePanelPos, Action callback);

  // ---- The level's new stars on the map: they fly to their places in the level's icon, behind
  // those that were there already. `shine` gets the place of each that arrives, from 0. Faded ones
  // fly unseen.
  void InstatniateSagaStarEffect(const SceneObject& anchor);
  void MoveSagaStars(bool shouldStarsFade, int previouslyCollectedStars, Callback<int> shine);
  void FadeSagaStars();

  Ref<Camera> mainCamera;
  Ref<Camera> perspectiveCamera;  // effects fly in front of it

 private:
  void Validate() const override;
  Widget* background();
  Image* minigameFadePanel();
  void Fade(bool overlay, float time, float target, float start);
  Routine FadeInScreenCO();
  void Update() override;
  void ControlSplendor(float value);
  void OnSplendorFinish();
  void SetSplendorOn(bool on);
  Vec3 PlaceOfSagaStar(int star, const SceneObject& flying) const;

  Ref<SceneObject> fadeObj;  // holds the veil above everything
  Ref<Image> fadePanel;      // the cover of the start
  Ref<CustomTransiton> customTransition;
  std::vector<Ref<Picture>> textureList;  // shapes of transitions

  Ref<ImageEffect> splendorEffect;
  float splendorTime = 1.4f;  // seconds until it is brightest, and as long until it has gone
  float splendorValue = 1;
  bool isSplendorInMotion = false;
  Action leftSplendorEarly;

  Ref<Template> keyEffect;           // a level's star
  Ref<Vector3Variable> keyPosition;  // told where it hangs
  Ref<Template> starEffect, winLeagueEffect, specialItemEffect;
  Ref<SceneObject> keyInstance, throphyInstance;
  Ref<SceneObject> starPanel;  // holds the won stars, and goes with the last one
  std::vector<Ref<SceneObject>> starInstances, specialItemsInstances, sagaStarInstances;
  Ref<Vector3ArrayVariable> sagaStarsPositions;  // the icon writes them
  bool areSagaStarsFading = false;
  float fadeSpeed = 1.5f;  // alpha a second
  bool isFaded = false;
  Ref<Widget> _background;
  Ref<Image> _minigameFadePanel;
};
