#pragma once

#include <string>

// Something that nobody can guess, as lower-case hexadecimal digits.
std::string RandomKey(int bits);

// 32 bytes that stand for any text: equal for equal ones, and nobody can tell the text from them.
std::string Digest(const std::string& text);
