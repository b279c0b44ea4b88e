#pragma once

#include <string>

#include "engine/Action.h"

// What a player wants to tell the studio. Calls back when the server has answered, or can't be
// reached.
class Feedback {
 public:
  void SendFeedback(const std::string& feedback, const Action& then = {}) const;
  void SendFeedbackWithMail(
      const std::string& mail, const std::string& feedback, const Action& then = {}) const;

  std::string gamename;
  std::string homeURL;  // with a slash at its end
};
