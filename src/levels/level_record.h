// Loads stored levels for the level builder.
#pragma once

#include <filesystem>
#include <optional>
#include <string_view>

#include "engine/per_run.h"
#include "levels/level_meta_data.h"

namespace game {

// Path of the level pack in the assets.
inline constexpr std::string_view LevelPackPath = "levels/data";
// Folder for downloaded test levels of the developer tools, inside the data folder.
inline constexpr std::string_view OnlineLevelsFolder = "onlinelevels";
// Downloaded background for levels with Attempt::IsForMarketing, inside the data folder.
inline constexpr std::string_view MarketingPictureFile = "marketingBackgroundImage.png";

// Folder with level drawings: text files in which developers edit the levels (levels/level_drawing.h). Empty
// when the game is played normally. If a level has a drawing, the game loads the drawing instead of the level
// in the pack.
inline engine::PerRun<std::filesystem::path> DrawingsFolder;
// Returns the path of the level's text file in DrawingsFolder; empty if there is none.
std::filesystem::path FindDrawing(int levelNo);

// Loads a level from the pack or, if `testFile` is given, a downloaded test level. If the level doesn't exist
// or is invalid, the result is empty, and the reason is logged.
std::optional<LevelMetaData> LoadLevelRecord(int levelNo, std::string_view testFile = {});

// Returns the number of levels in the pack. Levels are numbered from 1.
int CountLevels();

// Returns the highest playable level. This is the last level of the level pack, unless the configuration
// sets a lower limit.
int HighestPlayableLevel();

}  // namespace game
