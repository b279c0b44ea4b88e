#pragma once

// Developers build without NDEBUG; what players get is built with it.
#ifdef NDEBUG
constexpr bool isDebugBuild = false;
#else
constexpr bool isDebugBuild = true;
#endif
