#pragma once

#include <string>

// Whether others may see this as a player's name: it is neither empty nor endless, has no at sign,
// and none of the words in content/profanity.txt.
bool CheckIfNameIsValid(const std::string& name);
