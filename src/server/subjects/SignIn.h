#pragma once

#include <string>

#include "server/Turn.h"

// An identity from elsewhere, with which players find their account on other devices. No such
// service exists here, so developers make them up. Returns the code that proves who one is.
std::string MakeIdentity(Turn& turn, const std::string& id);
