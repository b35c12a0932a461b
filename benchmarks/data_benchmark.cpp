// Time that it takes to open, read and change the player's data.
#include <benchmark/benchmark.h>

#include "data/event_dao.h"
#include "data/inventory_item_type.h"
#include "data/player_data.h"
#include "support/temporary_folder.h"
#include "wire/leaderboard_messages.h"

namespace {
using namespace game;

// The data of a player after a year: 2,000 levels, full leaderboards, hundreds of small values.
class YearOfData {
 public:
  YearOfData() {
    PlayerData data(File());
    Transaction changes(data.Database);
    EventDAO events;
    data.Inventory.SetInitialValues();
    for (int level = 1; level <= 2000; ++level) data.Levels.SaveOrUpdateLevel(level, 40000 + level, 3);
    for (int i = 0; i < 500; ++i) {
      data.SimpleProperties.UpdateOrCreateValueByKey("key" + std::to_string(i), std::string(60, 'x'));
      data.Once.CompleteKey("once" + std::to_string(i));
    }
    for (auto type : {LeaderboardType::Global, LeaderboardType::Local}) {
      data.Players.UpdateFromBackend({.leaderboard = std::vector<wire::PlayersLeaderboardEntry>(100)}, type);
      data.Teams.UpdateFromBackend({.teamList = std::vector<wire::TeamLeaderboardEntryData>(100)}, type);
    }
    changes.Commit();
  }
  std::filesystem::path File() const { return _folder.Path() / "game.db"; }

 private:
  support::TemporaryFolder _folder;
};

void OpenAYearOfData(benchmark::State& state) {
  const YearOfData year;
  for (auto _ : state) {
    PlayerData data(year.File());
    EventDAO events;
    benchmark::DoNotOptimize(data.Levels.GetHighestLevelUserWon());
    state.PauseTiming();  // closing is not part of the start
    data.Database.Close();
    state.ResumeTiming();
  }
}
BENCHMARK(OpenAYearOfData)->Unit(benchmark::kMillisecond);

void StoreALevelResult(benchmark::State& state) {
  const YearOfData year;
  PlayerData data(year.File());
  int score = 100000;
  for (auto _ : state) data.Levels.SaveOrUpdateLevel(2000, ++score, 3);
}
BENCHMARK(StoreALevelResult)->Unit(benchmark::kMillisecond);

template <class Read>
void ReadOften(benchmark::State& state, Read read) {
  const YearOfData year;
  PlayerData data(year.File());
  data.Lives.UseLife();
  for (auto _ : state) benchmark::DoNotOptimize(read(data));
}
BENCHMARK_CAPTURE(ReadOften, Balance,
                  [](PlayerData& data) { return data.Inventory.GetItemAmount(InventoryItemType::Life); });
BENCHMARK_CAPTURE(ReadOften, Lives, [](PlayerData& data) { return data.Lives.CurrentLifeData(); });
BENCHMARK_CAPTURE(ReadOften, HighestLevel,
                  [](PlayerData& data) { return data.Levels.GetHighestLevelUserWon(); });
BENCHMARK_CAPTURE(ReadOften, StoredText,
                  [](PlayerData& data) { return data.SimpleProperties.FindValueByKey("key250"); });

}  // namespace
