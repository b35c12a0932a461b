// What work costs on every machine alike.
#pragma once

#include <cstdint>

// Grow while the program runs; compare them before and after.
struct Counts {
  static inline int64_t Allocations = 0;  // by all threads, counted without a lock
  static inline int64_t DiskWaits = 0;    // for what was written to be safe
};
