// Finds and checks the record of a level before the level builder makes a board from it.
#pragma once

#include <optional>
#include <string_view>

#include "board/level_meta_data.h"

namespace game {

// Where the level pack stands among the assets.
inline constexpr std::string_view LevelPackPath = "levels/data";
// Where the developer tools keep the test levels that they have downloaded, in the data folder.
inline constexpr std::string_view OnlineLevelsFolder = "onlinelevels";

// The record of a level from the pack, or of the test level in that file if one is named. None when there is
// no such level or it can't be used; the log then says why.
std::optional<LevelMetaData> LoadLevelRecord(int levelNo, std::string_view testFile = {});

// Throws wire::Error that names what is wrong when no board can be made from a record of these sizes.
void CheckSizes(const LevelMetaData& level);

// The rows of the board: those below the separator, or all when there is none.
int BoardHeight(const LevelMetaData& level);

}  // namespace game
