#pragma once

#include <stdexcept>
#include <string>

#include "engine/Animator.h"
#include "engine/Content.h"
#include "engine/Routine.h"
#include "screens/State.h"
#include "screens/UIConnector.h"

// What all screens with a layout share: it is made when the screen opens, hidden while it is frozen
// and destroyed when it closes, and both ends are reported to the server.
class UILayoutState : public State {
  COMPONENT(UILayoutState, State)

 public:
  void StartState(StartParameterPtr startParameter) override;
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override;

  virtual bool hideUiOnPause() const { return true; }       // hide the layout while frozen
  virtual bool unloadUnusedAssets() const { return true; }  // soon after closing
  virtual bool setTemplateToNull() const { return false; }  // forget the template after closing
  virtual bool isClosingAutomatically() const { return false; }

  void ChangeTemplateResourceName(const std::string& templateName) {
    uiTemplateResource = templateName;
  }

  Ref<SceneObject> instantiatedTemplate;  // the layout, while the screen is open

 protected:
  virtual SceneObject& CreateConnector();  // makes the layout, on its canvas
  virtual UIConnector& FindConnector() const = 0;
  virtual void InitConnector();  // puts the layout in its place, and plays its opening

  // Where the template comes from when none is set. A layout that is not there leaves it empty.
  virtual void LoadStateFromResources();
  // To be called before the layout is made. The names may come from the server.
  virtual void LoadStateFromAssetBundles(
      const std::string& bundleName, const std::string& templateName);

  Ref<Template> uiTemplate;
  std::string uiTemplateResource;  // the template's name, read when uiTemplate is empty
  UIStateCanvas uiStateCanvas = UIStateCanvas::OverlayCanvas;
  Ref<UIConnector> instantiatedConnector;  // the layout's root script, while the screen is open
  double startTimeStamp = 0;               // seconds since 1970, at the last start

 private:
  void RemoveLayout();
  void Report(bool opened, bool automatic) const;
  bool isReported = false;  // its opening, so that its closing is, too
};

// A screen whose layout has a connector of type T.
template <class T>
class UIConnectedState : public UILayoutState {
 public:
  Ref<T> connector() const {  // null while it is closed
    return static_cast<T*>(instantiatedConnector.Get());
  }

 protected:
  UIConnector& FindConnector() const override {
    if (T* found = instantiatedTemplate->FindBelow<T>()) return *found;
    throw std::runtime_error(
        "No " + TypeName<T>() + " connector found in " + std::string(GetType().name) + " UIState!");
  }
};

// The base of the game's own screens: they lie above everything on their canvas, and can hide.
template <class T>
class SolitaireState : public UIConnectedState<T> {
 public:
  void PrepareState() override {  // reads the layout ahead of time
    if (!this->uiTemplate) this->LoadStateFromResources();
  }

  virtual std::string GetPathToTemplate() const { return this->uiTemplateResource; }
  virtual std::string GetName() const { return std::string(this->GetType().name); }

  // Plays the layout's "Hide", waits for its length in real time, and calls back. Does nothing
  // while the screen is closed.
  virtual void Hide(Action callback = {}, int layer = 0) {
    if (!this->connector()) return;
    this->connector()->template Get<Animator>().Trigger("Hide");
    WaitUntilHidden(layer, std::move(callback));
  }

 protected:
  void InitConnector() override {
    UIConnectedState<T>::InitConnector();
    this->instantiatedTemplate->SetAsLastSibling();
  }

  virtual Routine WaitUntilHidden(int layer, Action callback) {
    co_await EndOfFrame();
    const Ref<T> hiding = this->connector();
    if (!hiding) co_return;
    co_await RealSeconds(hiding->template Get<Animator>().State(layer).seconds);
    if (!hiding || this->connector() != hiding) co_return;  // it has been closed meanwhile
    callback();
  }
};
