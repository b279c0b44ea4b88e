#pragma once

// Developers' programs show more than players shall see, and no statistics count them: the tests,
// the tools and build/bin/game-debug. build/bin/game, which players get, says no before all else.
inline bool isDebugBuild = true;
