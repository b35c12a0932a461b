// Time to read and write the record of a full board (target: less than 10 µs), and to open a level (0.2 ms).
#include <benchmark/benchmark.h>

#include "levels/level_record.h"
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

// Finds and reads the last level of the pack, as the game does before playing it.
static void OpenALevel(benchmark::State& state) {
  const int last = game::CountLevels();
  for (auto _ : state) benchmark::DoNotOptimize(game::LoadLevelRecord(last));
}
BENCHMARK(OpenALevel)->Unit(benchmark::kMicrosecond);
