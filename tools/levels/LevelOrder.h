#pragma once

#include <string>

class Folder;

// content/levels/order.txt names all levels in their order. Those whose pieces the game can play
// are the ones that players get: this is the text of content/model/levelsInfo.json with them.
// Throws a sentence when a level of the order is missing.
std::string MakeLevelsInfo(const Folder& content);
