#pragma once

#include <string>
#include <string_view>

// Opens a page, or a letter to an address (mailto:), in the player's own programs. What comes from
// a server may be anything: all else is logged, and not opened. Of an address that tells who the
// player is, the log has nothing behind the question mark.
void OpenWebPage(const std::string& address, bool tellsWhoPlays = false);

// A text as a part of an address: "one & two" is "one%20%26%20two". Beside letters and digits,
// these signs stay as they are.
std::string EscapedForAddress(std::string_view text, std::string_view allowed = "-._~");
