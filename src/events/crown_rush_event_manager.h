// Crowns for levels that are won in a row.
#pragma once

#include <string>
#include <vector>

#include "events/abstract_event_manager.h"

namespace game {

enum class ItemType;

// Each win brings a crown, up to three, and each crown a rocket and a bomb for the next level. A lost level
// takes them all. While a level is played they are at stake: a game that is ended by force has lost them, one
// that crashed gets them back.
class CrownRushEventManager : public AbstractEventManager {
 public:
  static constexpr int MaxRushLevel = 3;
  // On so many occasions the dialog tells by itself of a new crown.
  static constexpr int MaxRushLevelInfoPopup = 10;

  void ProcessData(const EventEntity& event) override;
  void Reset() override;

  // How many crowns the player has now, and had before the last level.
  int CrownStage() const { return _crownStage; }
  int PreviousCrownStage() const { return _previousCrownStage; }
  // What the crowns bring into a level.
  std::vector<ItemType> SpecialItems() const;

  void LevelStarted();
  // However often the same win is told, it counts once.
  void LevelWin();
  void LevelLost();
  // Gives back the crowns that the last level put at stake, if there are any.
  static void RestoreCrownStage();

 private:
  void PersistCrownStage(int previous, int current);
  void SaveCrownStage(int stage, const std::string& key) const;

  std::string _userKeyCrownRush;
  int _crownStage = 0, _previousCrownStage = 0;
  int _atStake = 0;
};

}  // namespace game
