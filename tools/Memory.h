/*
 * Reads the resident memory of the running process, and its peak, from Linux's /proc/self/status.
 */
#pragma once

#include <fstream>
#include <sstream>
#include <string>

// What this program has in the machine's memory, in MB.
struct Memory {
  int now = 0, highest = 0;
};

inline Memory MeasureMemory() {
  Memory memory;
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);) {
    std::istringstream words(line);
    std::string name;
    int kilobytes = 0;
    words >> name >> kilobytes;
    // The kernel counts in kB; the division rounds down, so 2999 becomes 2.
    if (name == "VmRSS:") memory.now = kilobytes / 1000;
    if (name == "VmHWM:") memory.highest = kilobytes / 1000;
  }
  return memory;
}
