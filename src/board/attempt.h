// What is played.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace game {

enum class ItemType;

// One attempt at a level. Whoever opens the level says what it is; the Level keeps it, and everybody reads it
// there: what the league, the developer tools or the account say meanwhile doesn't change it.
struct Attempt {
  // How it was entered.
  static constexpr const char* FromMap = "Map";
  static constexpr const char* Again = "TryAgain";
  static constexpr const char* Automatic = "Automatic";  // a new player's first levels

  // --- What is opened ---

  int LevelNo = 1;
  std::string StartType = FromMap;
  // Special items that the player takes along.
  std::vector<ItemType> SpecialItems;

  // The stage of the champions league that it is, or 0; and the moves that it has more than the level.
  int Stage = 0;
  int ExtraMoves = 0;
  bool IsLeague() const { return Stage > 0; }

  // Of the developers: nothing of it is recorded.
  bool IsTest = false;
  // The downloaded level; empty: it comes from the pack.
  std::string File;
  bool IsDownloadedTest() const { return IsTest && !File.empty(); }
  // The picture for the marketing stands behind it.
  bool IsForMarketing = false;
  // The number that dialogs show in place of the real one; -1: the real one.
  int FakeLevelNo = -1;

  // --- Known when it begins ---

  std::string Name;  // of the stored level
  int64_t UserId = 0;
  // It has taken a life, which comes back unless the level is lost.
  bool StakesLife = false;
  // When the board could be played for the first time, in local seconds.
  int64_t ReadyTime = 0;
};

}  // namespace game
