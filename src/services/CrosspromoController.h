#pragma once

#include <limits>
#include <memory>
#include <optional>
#include <string>

#include "engine/Hold.h"
#include "engine/Picture.h"
#include "engine/Routine.h"
#include "framework/ComponentSingleton.h"

class Canvas;
class Widget;

// What the studio's server wants to be shown: another of its programs.
struct CrosspromoDefinition {
  // Nothing when there is nothing to show, or, with a warning, when the answer can't be read.
  static std::optional<CrosspromoDefinition> TryParseFromJSON(const std::string& json);
  bool IsValid() const { return texture && !clickUrl.empty(); }

  std::shared_ptr<Picture> texture;  // fetched from textureUrl
  std::string textureUrl, clickUrl;
  float duration = std::numeric_limits<float>::max();  // seconds
  std::string campaignId, bannerId;
};

// Shows a small icon for another program of the studio, which the player can drag aside and tap:
//
//   CrosspromoController& promotion = *CrosspromoController::get();
//   promotion.gamename = "pond";
//   promotion.playerId = PlayerId::GetId();
//   promotion.TryToShowIcon(*moreGamesPlace, Translate("more.games"));
//
// The icon comes when the server has said what it shows, and goes when its time is over, when it is
// tapped, or when another one is asked for. The next one is fetched then.
class CrosspromoController : public ComponentSingleton<CrosspromoController> {
  COMPONENT(CrosspromoController, ComponentSingleton<CrosspromoController>)

 public:
  void Init() override;

  void TryToShowIcon(Ref<Widget> pivot, const std::string& headerText, const Action& onShow = {},
      const Action& onClick = {});
  void TryToShowIcon(Canvas& canvas, Vec2 percentPosOnScreen, const std::string& headerText,
      const Action& onShow = {}, const Action& onClick = {});
  void DisposeRunningInstance();
  void AskServerForDefinition();  // does nothing while an answer is on its way

  bool definitionDownloaded() const { return definition.has_value(); }
  bool instanceWaitingToBeStarted() const { return runningInstance && !runningInstance->started; }
  bool instanceWaitingToBeDisposed() const { return runningInstance && runningInstance->started; }
  std::string crosspromoUrl() const;  // debug builds ask the development server

  std::string gamename, playerId;
  std::string devCrosspromoURL, prodCrosspromoURL;

 private:
  struct RunningCrosspromoInstance {
    Ref<Canvas> canvas;
    Vec2 percentPosOnScreen{0};
    std::string headerText;
    Action showCallback, clickCallback;
    CrosspromoDefinition definition;  // what the icon shows
    Ref<SceneObject> icon;
    double disposeTime = 0;  // real time
    bool started = false;
  };

  void Update() override;
  Routine DownloadCO();
  Routine ClickCO();
  std::string RequestText(const std::string& method) const;
  void OnDefinitionDownloaded(const CrosspromoDefinition& downloaded);
  void StartWithDefinition();
  void OnCrosspromoClick();

  std::optional<CrosspromoDefinition> definition;  // for the next icon, or the one that is shown
  std::optional<RunningCrosspromoInstance> runningInstance;
  HoldCounter downloads, clicks;  // under way
};
