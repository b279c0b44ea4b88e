#pragma once

#include "engine/Routine.h"
#include "player/CurrencyDisplayerUIConnector.h"

class AnimatorVariable;
class Button;
class NewTaskPanel;
class QuestPanel;
class StarsPanel;
class Text;
class TransformVariable;
class Vector3Variable;

// What the garden's screen shows besides the garden: counters, buttons, and the places that others
// aim at. Its layout's clips move all of it in and out.
class MainHubStateConnector : public CurrencyDisplayerUIConnector {
  COMPONENT(MainHubStateConnector, CurrencyDisplayerUIConnector)

 public:
  void Init();
  void SetLevelProgressText();  // on the play button; leagues with levels of their own have another
  void SetCoinsPositions();     // called by the layout when its panels are in place
  void ShowNewTasks();          // that the last dialogue has brought, one after the other

  Ref<Button> playButton;  // the one that is shown
  Ref<StarsPanel> starsPanel;

 private:
  Routine ShowNewTasksCO();

  Ref<QuestPanel> questPanel;
  Ref<NewTaskPanel> newTaskPanel;
  float newTaskWaitTime = 2.6f;  // seconds, until its drawing has landed in the notebook
  std::shared_ptr<RoutineLife> news;
  Ref<Button> usualPlayButton, leaguePlayButton;
  Ref<Text> levelNumText, levelLeagueNumText;
  Ref<Text> buildName;  // for developers, whose builds may have one

  // Published for who doesn't know the garden.
  Ref<AnimatorVariable> animatorVariable;  // to send its controls away and call them back
  Ref<TransformVariable> playButtonTranformVariable;  // popups point at it
  Ref<Vector3Variable> playButtonPosition, waterinCoinsTargetPosition;
};
