#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace rules {

// The stars of all levels (0 to 3 each) travel packed: level n, counted from 1, has two bits of
// word n / 16. The first two bits of all belong to no level.
int GetLevelStars(std::span<const int32_t> grading, int level);  // 0 beyond the end
void SetLevelStars(std::vector<int32_t>& grading, int level, int stars);

}  // namespace rules
