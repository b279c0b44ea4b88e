#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Routine.h"

class Camera;
class CanvasGroup;
class Image;
class Picture;
class RawImage;
class Template;

// What lies behind the people of a dialogue. Without one, or while it isn't shown yet, that is the
// garden.
class DBackground : public Component {
  COMPONENT(DBackground, Component)

 public:
  struct BackgroundInit {
    Ref<Camera> camera;      // whose picture is blurred; the main one, if not given
    std::string spriteName;  // of a picture
  };

  virtual bool IsBackgroundReady() const { return true; }
  virtual void Init(const BackgroundInit& values) {}
  virtual void ApplyBackground() {}                       // shows what was prepared
  virtual void OnFinish(Action onFinish) { onFinish(); }  // goes, before another one comes
};

// A calm picture, drawn out of focus. It appears when a call has been answered.
class BlurUI : public DBackground {
  COMPONENT(BlurUI, DBackground)

 public:
  void ApplyBackground() override;
  void OnFinish(Action onFinish) override;

 private:
  void OnCreate() override;
  void Fade(float alpha, Action then);
};

// The same with what the player saw when the story began. Blurring it takes some seconds, which are
// over when somebody answers the phone.
class BlurBackground : public BlurUI {
  COMPONENT(BlurBackground, BlurUI)

 public:
  void Init(const BackgroundInit& values) override;
  bool IsBackgroundReady() const override;
  void ApplyBackground() override;

 private:
  Routine PrepareCO();

  Ref<RawImage> image;
};

class ImageBackground : public DBackground {
  COMPONENT(ImageBackground, DBackground)

 public:
  void Init(const BackgroundInit& values) override;
  void ApplyBackground() override;
  void OnFinish(Action onFinish) override;

 private:
  Ref<Image> image;
  Ref<Picture> sprite;
};

// Covers a scene while another one is set, and uncovers it.
class DTransition : public Component {
  COMPONENT(DTransition, Component)

 public:
  virtual void Show(Action onFinish, float duration) { onFinish(); }
  virtual void Hide(Action onFinish, float duration) { onFinish(); }
};

class ImageTransition : public DTransition {
  COMPONENT(ImageTransition, DTransition)

 public:
  void Show(Action onFinish, float duration) override;
  void Hide(Action onFinish, float duration) override;

 private:
  Ref<Image> image;
};

// All backgrounds and transitions, by the names of their templates.
class DialogueTransitions : public Component {
  COMPONENT(DialogueTransitions, Component)

 public:
  // A new one; null, and a line in the log, when there is none.
  DBackground* GetBackground(const std::string& objectName) const;
  DTransition* GetTransition(const std::string& objectName) const;

 private:
  std::vector<Ref<Template>> backgrounds, transitions;
};
