#pragma once

#include <doctest/doctest.h>

#include <string>

#include "engine/Log.h"

// The log of a test that needs no App. An error that the test does not take fails it.
struct TestLog {
  TestLog() : before(Logger::MakeCurrent(&logger)) {}

  ~TestLog() {
    Logger::MakeCurrent(before);
    for (const std::string& error : logger.TakeErrors()) FAIL_CHECK("Unexpected error: ", error);
  }

  // The errors since the last call, each on a line of its own.
  std::string TakeErrors() {
    std::string lines;
    for (const std::string& error : logger.TakeErrors()) lines += error + "\n";
    return lines;
  }

  Logger logger;
  Logger* before;
};
