// Runs the benchmarks. With --counts, only compares counts with their limits, and fails if one is exceeded.
#include <benchmark/benchmark.h>

#include <iostream>
#include <string_view>

namespace {

// Prints counts, but no times.
class CountReporter : public benchmark::BenchmarkReporter {
 public:
  bool IsLimitExceeded = false;

  bool ReportContext(const Context&) override { return true; }
  void ReportRuns(const std::vector<Run>& runs) override {
    for (const Run& run : runs)
      for (const auto& [name, count] : run.counters) {
        const auto limit = run.counters.find(name + "_limit");
        if (limit == run.counters.end()) continue;
        const bool isExceeded = count > limit->second;
        IsLimitExceeded |= isExceeded;
        std::cout << (isExceeded ? "LIMIT EXCEEDED: " : "") << run.benchmark_name() << ' ' << name << ": "
                  << count << " (limit " << limit->second << ") " << run.report_label << std::endl;
      }
  }
};

}  // namespace

int main(int count, char** arguments) {
  benchmark::Initialize(&count, arguments);
  if (count == 1) return benchmark::RunSpecifiedBenchmarks() == 0;
  if (arguments[1] != std::string_view("--counts"))
    return benchmark::ReportUnrecognizedArguments(count, arguments);
  CountReporter reporter;
  return benchmark::RunSpecifiedBenchmarks(&reporter, "Counts/") == 0 || reporter.IsLimitExceeded;
}
