#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeinfo>

#include "engine/Content.h"
#include "engine/Routine.h"
#include "screens/State.h"
#include "screens/UIConnector.h"

class LayoutSounds;

// What all screens with a layout share: it is made when the screen opens, hidden while it is frozen
// and gone when it has closed, and both ends are reported to the server. Its buttons call the
// screen's operations that its connector names, as long as the screen is on top.
class UILayoutState : public State {
  COMPONENT(UILayoutState, State)

 public:
  void StartState(StartParameterPtr startParameter) override;
  void UpdateState() override;
  void FreezeState() override;
  void UnfreezeState() override;
  void FinishState() override {}
  void RemoveLayout() final;

  virtual bool hideUiOnPause() const { return true; }       // hide the layout while frozen
  virtual bool unloadUnusedAssets() const { return true; }  // soon after closing
  virtual bool setTemplateToNull() const { return false; }  // forget the template after closing
  virtual bool isClosingAutomatically() const { return false; }

  // Plays the layout's "Hide", waits for its length in real time, and calls back. Does nothing
  // while the screen is closed. When it is on top again afterwards, it shows itself anew.
  virtual void Hide(Action callback = {}, int layer = 0);

  // The same for a button that leads away: once, however many fingers press however often.
  void Leave(Action then);
  bool IsLeaving() const { return isLeaving; }
  void Close();                             // hides and closes this screen
  void OpenLink(std::string_view textKey);  // the page that the texts of the language name
  void LeaveFor(const StateType& next, StartParameterPtr parameter = nullptr);  // opens it instead

  // Calls one of the screen's operations, for who knows no more of it than its name.
  void Perform(std::string_view operation);

  void PrepareState() override;  // reads the layout ahead of time
  virtual void FetchPictures();  // and what it shows: soon it opens, and nobody shall wait for it
  virtual std::string GetPathToTemplate() const { return uiTemplateResource; }
  virtual std::string GetName() const { return std::string(GetType().name); }
  void ChangeTemplateResourceName(const std::string& templateName) {
    uiTemplateResource = templateName;
  }

  // Throws when the layout isn't there, or names an operation that this screen lacks.
  void CheckLayout() const;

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
  void WireButtons();
  void Click(const std::string& operation);
  void PlayLayoutSound(std::string LayoutSounds::*sound) const;
  Routine WaitUntilHidden(int layer, Action callback);
  void Report(bool opened, bool automatic) const;

  bool isReported = false;  // its opening, so that its closing is, too
  bool isLeaving = false;
  bool hasHidden = false;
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
    if (const Ref found = instantiatedTemplate->FindBelow<T>()) return *found;
    throw std::runtime_error(
        "No " + TypeName<T>() + " connector found in " + std::string(GetType().name) + " UIState!");
  }
};

// The base of the game's own screens: they lie above everything on their canvas. One that is opened
// without its parameter finds a new one with its defaults.
template <class T = UIConnector, class Parameter = StartParameter>
class SolitaireState : public UIConnectedState<T> {
 public:
  void StartState(StartParameterPtr parameter) override {
    startParam = ParameterFrom(parameter);
    constexpr bool hasOwnDefaults = !std::is_same_v<Parameter, StartParameter>;
    if (!parameter && hasOwnDefaults) parameter = startParam;
    UIConnectedState<T>::StartState(std::move(parameter));
    Fill(*this->connector());
  }

 protected:
  virtual void Fill(T& ui) {}  // writes what this opening shows

  void InitConnector() override {
    UIConnectedState<T>::InitConnector();
    this->instantiatedTemplate->SetAsLastSibling();
  }

  std::shared_ptr<Parameter> startParam;  // what it was opened with

 private:
  std::shared_ptr<Parameter> ParameterFrom(const StartParameterPtr& parameter) const {
    if (auto own = std::dynamic_pointer_cast<Parameter>(parameter)) return own;
    const StartParameter* given = parameter.get();
    if (!given || typeid(*given) == typeid(StartParameter)) return std::make_shared<Parameter>();
    throw std::logic_error(this->GetName() + " was opened with another screen's parameter");
  }
};
