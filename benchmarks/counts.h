// Counters of costs that are the same on every machine.
#pragma once

#include <cstdint>

// Counters that only grow. Compare their values before and after the measured code.
struct Counts {
  static inline int64_t Allocations = 0;  // by all threads, counted without a lock
  static inline int64_t DiskWaits = 0;    // times that a thread has waited for the disk
};
