// Somebody who taps and drags anywhere, goes back and puts the game away: whatever opens, nothing may fail
// and no screen may keep the player.
#include <gtest/gtest.h>

#include <cstdlib>
#include <random>
#include <set>
#include <string>

#include "app/game_run.h"
#include "data/inventory_item_type.h"
#include "engine/http.h"
#include "support/dialog_hand.h"

namespace game {
namespace {

class RandomPlayer {
 public:
  explicit RandomPlayer(unsigned seed) : _random(seed) {
    _http.Offline = seed % 2;
    _run.Data->Inventory.SetInitialValues();
    _run.Data->Inventory.SetItemAmount(InventoryItemType::Coins, 20000, false, false);
    for (int no = 1, won = Below(60); no <= won; ++no) _run.Data->Levels.SaveOrUpdateLevel(no, 1000, 3);
    _loop.LoadScene("InitialScene");
    _hand.Step(60);
  }

  void Act() {
    const engine::Vec2 place = Place();
    if (Below(12) == 0) return Drag(place);
    if (Below(60) == 0) return PutAway();
    if (Below(30) == 0 && !_hand.Front().empty()) return engine::Input::Instance().ReportBack();
    Touch(engine::TouchPhase::Began, place);
    Touch(engine::TouchPhase::Ended, place);
    _hand.Step(Below(40));
  }
  // Everything that was seen, so that the test can tell that the player comes around.
  std::set<std::string> Seen;

 private:
  int Below(int end) { return int(_random() % unsigned(end)); }
  engine::Vec2 Place() { return {float(Below(1080)), float(Below(1920))}; }
  void Touch(engine::TouchPhase phase, engine::Vec2 place) {
    engine::Input::Instance().Report(0, phase, place);
    _hand.Step();
    Seen.insert(_hand.Front());
  }
  void Drag(engine::Vec2 place) {
    Touch(engine::TouchPhase::Began, place);
    for (int i = 0; i < 5; ++i) Touch(engine::TouchPhase::Moved, Place());
    Touch(engine::TouchPhase::Ended, place);
  }
  void PutAway() {
    _loop.Pause(true);
    _loop.Pause(false);
  }

  std::mt19937 _random;
  engine::MemoryFiles _files;
  engine::HandHttp _http;
  engine::Loop _loop;
  GameRun _run;
  DialogHand _hand;
};

TEST(RandomPlayer, ComesAroundWithoutAFailure) {
  const int taps = std::getenv("BRISKLET_LONG") ? 200'000 : 3'000;
  std::set<std::string> seen;
  for (const unsigned seed : {1u, 2u}) {
    RandomPlayer player(seed);
    for (int i = 0; i < taps; ++i) player.Act();
    seen.merge(player.Seen);
  }
  for (const char* dialog : {"PrelevelDialog", "SettingsDialog", "GoalsBannerDialog"})
    EXPECT_TRUE(seen.contains(dialog)) << dialog;
}

}  // namespace
}  // namespace game
