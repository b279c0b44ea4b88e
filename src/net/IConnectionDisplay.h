#pragma once

// Shows the player how the line to the server is. There may be none: nobody sees it then.
class IConnectionDisplay {
 public:
  virtual ~IConnectionDisplay() = default;

  virtual void ShowIndicator() = 0;  // an answer is late
  virtual void HideIndicator() = 0;
  virtual void ShowThrobberWindow() = 0;  // he is back from another program: is the line still up?
  virtual void HideThrobberWindow() = 0;
  virtual void ShowReconnectionPopup() = 0;   // the line is lost, and the game must start anew
  virtual void ShowDoubleSessionPopup() = 0;  // he plays on another device now
};
