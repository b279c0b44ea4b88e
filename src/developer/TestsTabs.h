#pragma once

#include <string>
#include <vector>

#include "developer/TestsSuiteState.h"
#include "engine/Log.h"

// The latest lines of the log, the oldest first. A tap on one shows who wrote it.
class LogsTestsTab : public TestsSuiteState::TestsTab {
 public:
  static constexpr size_t LOGS_LIMIT = 250;

  static void KeepLines();  // from now on, also over restarts
  const char* name() const override { return "Logs"; }
  void OnContentGUI() override;
};

// All values of the model. "Forbidden" and "Allowed" hold words that a line must not or must
// contain, each followed by a semicolon.
class ShowModelTestsTab : public TestsSuiteState::TestsTab {
 public:
  const char* name() const override { return "Model"; }
  void OnContentGUI() override;

 private:
  std::string forbidden, allowed, prevForbidden, prevAllowed;
  std::string prevString;  // the model's text
  double prevTime = -1;    // real time at which it is read anew
  bool refresh = true;
};

// Takes back purchases that were never delivered.
class IapTestsTab : public TestsSuiteState::TestsTab {
 public:
  const char* name() const override { return "IAP"; }
  void OnContentGUI() override;
};

// "coins; level;" are two words. Behind a last semicolon stands a word that nothing contains.
std::vector<std::string> SplitFilter(std::string text);
