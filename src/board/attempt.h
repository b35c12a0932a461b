// Level number, chosen special items and other data of an attempt at a level.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace game {

enum class ItemType;

// Describes one attempt at a level. Created by the code that opens the level. During the level, use the copy
// in Level::Attempt, which stays the same even if the league, the account or the developer tools change.
struct Attempt {
  // Values of StartType.
  static constexpr const char* FromMap = "Map";
  static constexpr const char* Retry = "TryAgain";
  static constexpr const char* Automatic = "Automatic";  // for a new player's first levels

  // --- Set by the code that opens the level ---

  int LevelNo = 1;
  std::string StartType = FromMap;
  // Special items that the player chose before the level.
  std::vector<ItemType> SpecialItems;

  // Stage of the champions league; 0 outside the league.
  int LeagueStage = 0;
  // Number of moves that the league adds to those of the level. Can be negative.
  int ExtraMoves = 0;
  bool IsLeague() const { return LeagueStage > 0; }

  // Whether a developer is testing the level. If so, a win isn't stored.
  bool IsTest = false;
  // File name of a downloaded level; empty for a level from the pack.
  std::string DownloadedFile;
  bool IsDownloadedTest() const { return IsTest && !DownloadedFile.empty(); }
  // Whether to show the marketing picture as the background.
  bool IsForMarketing = false;
  // Level number that dialogs show instead of the real one; -1 to show the real one.
  int FakeLevelNo = -1;

  // --- Set when the attempt starts ---

  std::string Name;  // of the stored level
  int64_t UserId = 0;
  // Whether the attempt has cost a life. The player gets the life back unless the level is lost.
  bool HasTakenLife = false;
  // Local time in seconds at which the board became playable. Retries keep the time of the first attempt.
  int64_t ReadyTime = 0;
};

}  // namespace game
