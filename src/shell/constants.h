// Numbers and names that all parts of the game share.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

#include "engine/math.h"
#include "engine/per_run.h"

namespace game {

// What the configuration document sets, fetched once at the start.
struct BriskletConfig {
  int MaxLevel = 0;  // all levels that there are

  // Reads the document, a JSON object; what it doesn't name keeps its default. Throws engine::ValueError when
  // it is no such object or holds a value of another type.
  static BriskletConfig Parse(std::string_view document);
};

struct Constants {
  static constexpr std::string_view ClientVersion = "3257";
  // What players call it.
  static constexpr std::string_view ApplicationVersion = "1.0.0";

  static constexpr int ScoreRemainingMovesLeft = 2000;  // for each move left when a level is won
  static constexpr int ScoreBubbleCleared = 500;
  static constexpr int TavoChestInterval = 10;  // levels from one level chest to the next

  // Keys of the tags that push notifications are chosen by.
  static constexpr std::string_view PushFBTag = "FacebookId";
  static constexpr std::string_view PushLevelTag = "LevelTag";
  static constexpr std::string_view PushPayerTag = "PayerTag";
  static constexpr std::string_view PushUserIdTag = "UserIdTag";
  static constexpr std::string_view PushTeamIdTag = "TeamIdTag";
  static constexpr std::string_view PushTimezoneTag = "TimezoneTag";
  static constexpr std::string_view PushTcClaimedTag = "TcClaimedTag";
  static constexpr std::string_view PushVersionTag = "VersionTag";          // of older clients
  static constexpr std::string_view PushEnvironmentTag = "EnvironmentTag";  // of older clients

  // Stored in place of the player's country (KeyCountry) while it isn't known.
  static constexpr std::string_view Local = "Local";

  // What the names of level files are hashed with; the level pack is built with the same text.
  static constexpr std::string_view LevelSalt = "qTrBvoLsK";

  // Waits in seconds of game time.
  static constexpr float FiveSeconds = 5;
  static constexpr float OneSecond = 1;
  static constexpr float PointFiveSeconds = 0.5f;
  static constexpr float PointThreeSeconds = 0.33f;
  static constexpr float PointOneSecond = 0.1f;

  // From a cell's place to the middle of a cube that lies there: our cubes lie on the middle.
  static constexpr engine::Vec3 LocalCenterOfCube{0, 0, 0};

  // Where the count of game weeks begins, UTC.
  static constexpr std::chrono::sys_seconds WeekStartDate =
      std::chrono::sys_days(std::chrono::year(2016) / 1 / 4) + std::chrono::hours(8);

  // Which platform the game plays by; the rules are those of an Android phone everywhere.
  static constexpr bool IsAndroid = true;
  static constexpr bool IsIOS = false;
  static constexpr bool IsEditor = false;
  // Whether this build belongs to the makers' test environment.
  static constexpr bool IsLumoDev = false;

  // The configuration in force.
  static inline engine::PerRun<BriskletConfig> Config;
  // How many levels there are; 0 until somebody has asked for the highest one.
  static inline engine::PerRun<int> LevelsInPack{0};
  // The highest level that can be played: what the configuration allows, if it says so, never above the
  // levels that are there.
  static int HighestLevel();
};

}  // namespace game
