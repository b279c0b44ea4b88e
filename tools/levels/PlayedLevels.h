#pragma once

#include <functional>
#include <string>
#include <vector>

class App;

// The levels that players get, in their order.
std::vector<std::string> OrderOfLevels();

// Calls `play` once for each level, by its number from 0 and its name, several at a time: each in a
// game whose player has just won the levels before it.
void PlayLevels(const std::vector<std::string>& order,
    const std::function<void(App& app, size_t number, const std::string& level)>& play);
