#pragma once

#include <string>
#include <string_view>

// Opens a page, or a letter to an address (mailto:), in the player's own programs. What comes from
// a server may be anything: all else is logged, and not opened.
void OpenWebPage(const std::string& address);

// A text as a part of an address: "one & two" is "one%20%26%20two".
std::string EscapedForAddress(std::string_view text);
