// The game's version, scores and other constants, and the configuration that the game downloads.
#pragma once

#include <chrono>
#include <string>
#include <string_view>

#include "engine/math.h"
#include "engine/per_run.h"

namespace game {

// Values from the configuration document, which is downloaded once at the start.
struct BriskletConfig {
  int MaxLevel = 0;  // highest playable level; 0: no limit

  // Reads the document, a JSON object. Missing values keep their defaults. Throws engine::ValueError if the
  // document isn't an object or if a value has the wrong type.
  static BriskletConfig Parse(std::string_view document);
};

struct Constants {
  static constexpr std::string_view ClientVersion = "3257";
  // The version that players see.
  static constexpr std::string_view ApplicationVersion = "1.0.0";

  static constexpr int ScoreRemainingMovesLeft = 2000;  // for each move left when a level is won
  static constexpr int ScoreBubbleCleared = 500;
  static constexpr int TavoChestInterval = 10;  // levels from one level chest to the next

  // Keys of the tags that determine which players get a push notification.
  static constexpr std::string_view PushFBTag = "FacebookId";
  static constexpr std::string_view PushLevelTag = "LevelTag";
  static constexpr std::string_view PushPayerTag = "PayerTag";
  static constexpr std::string_view PushUserIdTag = "UserIdTag";
  static constexpr std::string_view PushTeamIdTag = "TeamIdTag";
  static constexpr std::string_view PushTimezoneTag = "TimezoneTag";
  static constexpr std::string_view PushTcClaimedTag = "TcClaimedTag";
  static constexpr std::string_view PushVersionTag = "VersionTag";          // set by older clients
  static constexpr std::string_view PushEnvironmentTag = "EnvironmentTag";  // set by older clients

  // Value of KeyCountry if the server doesn't know the player's country.
  static constexpr std::string_view Local = "Local";

  // Salt for hashing the names of level files. The level pack is built with the same salt.
  static constexpr std::string_view LevelSalt = "qTrBvoLsK";

  // Delays in seconds of game time.
  static constexpr float FiveSeconds = 5;
  static constexpr float OneSecond = 1;
  static constexpr float PointFiveSeconds = 0.5f;
  static constexpr float PointThreeSeconds = 0.33f;
  static constexpr float PointOneSecond = 0.1f;

  // Offset from the position of a cell to the centre of its cube: zero, as cubes are centred on their cells.
  static constexpr engine::Vec3 LocalCenterOfCube{0, 0, 0};

  // Start of the first game week, in UTC.
  static constexpr std::chrono::sys_seconds WeekStartDate =
      std::chrono::sys_days(std::chrono::year(2016) / 1 / 4) + std::chrono::hours(8);

  // Always true: the game behaves as on Android, whatever the device.
  static constexpr bool IsAndroid = true;
  static constexpr bool IsIOS = false;
  static constexpr bool IsEditor = false;
  // Whether this build belongs to the developers' test environment.
  static constexpr bool IsLumoDev = false;

  // Configuration of the game. Contains default values until the configuration document has been downloaded.
  static inline engine::PerRun<BriskletConfig> Config;
};

}  // namespace game
