#pragma once

#include "player/CurrencyDisplayerUIConnector.h"

class AnimatorVariable;
class Button;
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

  Ref<Button> playButton;  // the one that is shown
  Ref<StarsPanel> starsPanel;

 private:
  Ref<Button> usualPlayButton, leaguePlayButton;
  Ref<Text> levelNumText, levelLeagueNumText;

  // Published for who doesn't know the garden.
  Ref<AnimatorVariable> animatorVariable;  // to send its controls away and call them back
  Ref<TransformVariable> playButtonTranformVariable;  // popups point at it
  Ref<Vector3Variable> playButtonPosition, waterinCoinsTargetPosition;
};
