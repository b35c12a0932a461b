// The displays at the edges of the map: columns of icons, counters and badges.
#include <gtest/gtest.h>

#include "data/fast_properties_helper.h"
#include "data/inventory_item_type.h"
#include "engine/clock.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "engine/template.h"
#include "map/ask_life_notification_icon.h"
#include "map/map_coins_display.h"
#include "map/map_display.h"
#include "map/map_display_controller.h"
#include "support/map_fixture.h"

namespace game {
namespace {

class Icon : public MapDisplay {
 public:
  void Describe(engine::Fields& fields) override {
    MapDisplay::Describe(fields);
    fields("Swaps", Swaps);
  }
  bool CanBeSwapped() const override { return Swaps; }
  bool Swaps = false;
};
const engine::Register<Icon> registered{"DisplaysTestIcon"};

constexpr const char* columns = R"({ "name": "Columns",
  "components": { "MapDisplayController": {} },
  "children": [
    { "name": "A", "at": [0, 1], "components": { "DisplaysTestIcon": {} } },
    { "name": "D", "at": [0, 1], "components": { "DisplaysTestIcon": { "MapSide": "Right", "Swaps": true } } },
    { "name": "B", "at": [0, 1], "components": { "DisplaysTestIcon": { "HeightOffset": 0.5 } } },
    { "name": "C", "at": [0, 1], "components": { "DisplaysTestIcon": { "Swaps": true } } }
] })";

TEST(MapDisplays, CloseGapsAndMoveTheThirdIconToTheOtherColumn) {
  engine::Loop loop;
  engine::Node& root = engine::Template::FromText("columns", columns)->Instantiate();
  // Returns the visible icons on the left and on the right of the screen in alphabetical order, each with its
  // distance from the top. The icons are 2.45 apart, and B needs 0.5 more space above it.
  const auto layout = [&] {
    std::string text;
    for (const bool isRight : {false, true}) {
      for (const char* name : {"A", "B", "C", "D"}) {
        const engine::Node& icon = *root.Find(name);
        if (!icon.Active() || (icon.Position().x > 0) != isRight) continue;
        char entry[16];
        std::snprintf(entry, sizeof entry, "%s %.2f ", name, 1 - icon.Position().y);
        text += entry;
      }
      text += "| ";
    }
    return text;
  };
  EXPECT_EQ(layout(), "A 0.00 B 2.95 | C 2.45 D 0.00 | ")
      << "an icon that belongs on the right must stay there";
  root.Find("B")->SetActive(false);
  EXPECT_EQ(layout(), "A 0.00 C 2.45 | D 0.00 | ") << "the left column has space again";
  root.Find("D")->SetActive(false);
  root.Find("B")->SetActive(true);
  EXPECT_EQ(layout(), "A 0.00 B 2.95 | C 0.00 | ");
}

TEST(MapDisplays, CountCoinsWhenTheyHaveLanded) {
  MapFixture map({});
  InventoryHelper& inventory = map.Run.Data->Inventory;
  const std::string text = "TopPanel/Coins/Text";
  inventory.SetItemAmount(InventoryItemType::Coins, 1250, false, false);
  HeldCoins flying(50);
  map.Step(2);
  EXPECT_EQ(map.TextAt(text), "1,200");
  auto& coins = *map.At("TopPanel/Coins").Get<MapCoinsDisplay>();
  coins.PlayHitAnimation();
  flying.Release(50);
  map.Step(2);
  EXPECT_EQ(map.TextAt(text), "1,250");
  map.Step(90);
  EXPECT_FLOAT_EQ(coins.CoinTransform->Scale().x, 1) << "the icon must stop bouncing";

  HeldCoins spent(100);
  EXPECT_TRUE(inventory.SpendItemIfPossible(InventoryItemType::Coins, 1200, false));  // 50 are left
  map.Step(2);
  EXPECT_EQ(map.TextAt(text), "0") << "more coins are in flight than the player has left";
  spent.Release(100);
  map.Step(2);
  EXPECT_EQ(map.TextAt(text), "50");
}

TEST(MapDisplays, UpdateLivesAtOnceAndTheirTimeOnceASecond) {
  engine::FakeClock clock;
  MapFixture map({});
  constexpr int oneSecond = 61;  // frames until the time has certainly been updated
  EXPECT_EQ(map.TextAt("TopPanel/Lives/Text"), "Full");
  map.Run.Data->Lives.UseLife();
  map.Step();
  EXPECT_EQ(map.TextAt("TopPanel/Lives/Icon/Count"), "4");
  EXPECT_EQ(map.TextAt("TopPanel/Lives/Text"), "30:00");
  clock.Advance(1);
  map.Step(oneSecond);
  EXPECT_EQ(map.TextAt("TopPanel/Lives/Text"), "29:59");
  map.Run.Data->Lives.Refill();  // unlimited lives must appear even if the number of lives stays the same
  map.Step();
  constexpr int hours = 1;
  map.Run.Data->Lives.AddUnlimitedLife(hours);
  map.Step();
  EXPECT_EQ(map.TextAt("TopPanel/Lives/Icon/Count"), "");
  EXPECT_EQ(map.TextAt("TopPanel/Lives/Text"), "01:00:00");
}

TEST(MapDisplays, RemindOnlyPlayersInATeamToAskForLives) {
  engine::Loop loop;
  const PlayerData data;
  auto& badge = *engine::Template::Find("Team/ask_life_badge")->Instantiate().Get<AskLifeNotificationIcon>();
  for (const bool inTeam : {false, true}) {
    FastPropertiesHelper::Instance()->SetIsInSocialTeam(inTeam);
    badge.UpdateCount(3);
    EXPECT_EQ(badge.CountText->Host().Active(), inTeam);
    EXPECT_EQ(badge.CountBackground->Enabled(), inTeam);
  }
}

}  // namespace
}  // namespace game
