#pragma once

// What happened between Begin and End goes into the log. Pairs may lie in one another.

class TimeSpanLogger {
 public:
  static void Begin();
  static void End(const char* whatWasMeasured);
};

// The same with the memory that has been taken meanwhile, or given back.
class GCChangesLogger {
 public:
  static void Begin();
  static void End(const char* whatWasMeasured);
};
