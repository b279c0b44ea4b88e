#pragma once

#include <string>

class LevelSetup;

// The plan of a level as an SVG picture, for whoever draws it: the table with its coordinates, each
// card with the number of its layer, and in red what is misplaced.
std::string DrawPlan(const LevelSetup& level);
