#pragma once

#include <string>

// Something that nobody can guess, as lower-case hexadecimal digits.
std::string RandomKey(int bits);
