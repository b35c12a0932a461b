// Costs that are the same on every machine, and their limits.
#pragma once

#include <benchmark/benchmark.h>

#include <atomic>
#include <cstdint>
#include <string>

// Counters that only grow. Compare their values before and after the measured code.
struct Counts {
  static inline thread_local int64_t Allocations = 0;  // by the current thread
  static inline std::atomic<int64_t> DiskWaits = 0;    // times that any thread has waited for the disk
};

constexpr int MaxDrawCalls = 15;  // per frame, in any scene

// Reports a count and its limit as columns of the benchmark.
inline void ReportCount(benchmark::State& state, const std::string& name, double count, double limit) {
  state.counters[name] = count;
  state.counters[name + "_limit"] = limit;
}

// Registers a benchmark that calls ReportCount. `brisklet_benchmarks --counts` runs only these.
#define BENCHMARK_COUNTS(function) BENCHMARK(function)->Name("Counts/" #function)
