// Sample level with most fields filled in.
#pragma once

#include <string>

#include "levels/level_meta_data.h"

namespace support {

// Returns a board of 9 × 9 cells. Each cell has an object, and every third cell also has a bubble and a
// property.
inline game::LevelMetaData FullLevel() {
  game::LevelMetaData level{.Name = "Full", .Width = 9, .Height = 9, .MoveCount = 25};
  for (int i = 0; i < 81; ++i) {
    game::TiledObjectMetaData object{.Id = 21 + i % 11};
    if (i % 3 == 0) object.Properties = {{.key = "direction", .value = "up"}};
    level.CellList.push_back({.TiledObject = object, .BubbleCount = i % 3 == 0, .CellItemId = i % 9 * 20});
  }
  for (int i = 1; i <= 6; ++i) {
    level.GoalList.push_back({.Name = "goal" + std::to_string(i), .Count = 20 * i});
    level.GroupList.push_back({.Name = "group" + std::to_string(i),
                               .Ratio = 100,
                               .Items = {{.Id = i, .Ratio = 50}, {.Id = i + 1, .Ratio = 50}},
                               .Conditions = {{.key = "countofcube", .value = "<5"}},
                               .DropPosList = {0, 1, 2, 3, 4, 5, 6, 7, 8},
                               .UseForDrop = 1,
                               .BarrelWeights = "b:0.5,d:0.5"});
  }
  level.Stars = {20000, 40000, 60000};
  level.Tutorial = {.Level = 1, .Highlights = {4, 5}, .Text = "Tap here"};
  level.PotionColorData = {0, 3, -1};
  return level;
}

}  // namespace support
