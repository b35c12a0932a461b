// What analytics is told of a level that has ended. The members go by the names that they are sent under.
#pragma once

#include <string>

namespace game {

// What the player owns.
struct JsonInventory {
  int HC = 0;  // coins
  int number_of_lives = 0, unlimited_lives_min = 0;
  int rocket = 0, bomb = 0, discoball = 0, hammer = 0, boxingglove = 0, anvil = 0, dice = 0;

  void FillInventoryData();
};

struct JsonLevelEndInventory {
  JsonInventory inventory;
  int crown = 0;  // the crowns before the level
};

struct JsonLevelEndData {
  std::string user_id;
  int level = 0;  // below 0 in the champions league
  int level_max = 0;
  std::string level_name;
  int number_of_ego_shown = 0;
  int result = 0;  // the stars, 0 when it was lost, -1 when the player gave up
  int user_score = 0;
  int moves_given = 0, moves_made = 0;
  int duration = 0;  // seconds
  int cl_stage = 0;
  JsonLevelEndInventory data;
};

}  // namespace game
