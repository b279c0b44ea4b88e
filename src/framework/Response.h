#pragma once

#include <string>

#include "engine/Describe.h"

// The answer of a web service, as it stands in its JSON.
struct Response {
  RECORD(Response)

  std::string error_msg;
  bool success = false;
  std::string currency;
};
