// Finds the record of a level, for the level builder.
#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/per_run.h"
#include "levels/level_meta_data.h"

namespace game {

// Where the level pack stands among the assets.
inline constexpr std::string_view LevelPackPath = "levels/data";
// Where the developer tools keep the test levels that they have downloaded, in the data folder.
inline constexpr std::string_view OnlineLevelsFolder = "onlinelevels";

// Where developers draw levels; set in a run in which they do. A drawing there takes the place of the level
// in the pack, so that they play and change the same one.
inline engine::PerRun<std::filesystem::path> DrawingsFolder;
// The drawing of a level there; empty when there is none.
std::filesystem::path FindDrawing(int levelNo);

// The record of a level from the pack, or of the test level in that file if one is named. None when there is
// no such level or it can't be used; the log then says why.
std::optional<LevelMetaData> LoadLevelRecord(int levelNo, std::string_view testFile = {});

// How many levels the pack holds; they are numbered from 1 on.
int CountLevels();

}  // namespace game
