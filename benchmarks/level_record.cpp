// The record of a full board should be read, and written, in less than 10 µs, and a level opened in 0.2 ms.
#include <benchmark/benchmark.h>

#include "board/level_record.h"
#include "support/full_level.h"
#include "wire/codec.h"

static void ReadLevelRecord(benchmark::State& state) {
  const std::string bytes = wire::Write(support::FullLevel());
  for (auto _ : state) benchmark::DoNotOptimize(wire::Read<game::LevelMetaData>(bytes));
  state.SetBytesProcessed(int64_t(state.iterations() * bytes.size()));
}
BENCHMARK(ReadLevelRecord);

static void WriteLevelRecord(benchmark::State& state) {
  const game::LevelMetaData level = support::FullLevel();
  for (auto _ : state) benchmark::DoNotOptimize(wire::Write(level));
}
BENCHMARK(WriteLevelRecord);

// The last level of the pack, found and read as when it is played.
static void OpenALevel(benchmark::State& state) {
  const int last = game::CountLevels();
  for (auto _ : state) benchmark::DoNotOptimize(game::LoadLevelRecord(last));
}
BENCHMARK(OpenALevel)->Unit(benchmark::kMicrosecond);
