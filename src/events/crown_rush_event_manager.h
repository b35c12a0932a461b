// The crown rush, in which players get crowns for winning levels in a row.
#pragma once

#include <string>
#include <vector>

#include "events/abstract_event_manager.h"

namespace game {

enum class ItemType;

// Manages the player's crowns. Each win earns a crown, up to a total of three. Each crown adds a rocket and a
// bomb to the next level. A lost level costs all crowns. The crowns are at stake while a level is being
// played: if the player closes the game, they are lost; if the game crashes, they are returned.
class CrownRushEventManager : public AbstractEventManager {
 public:
  static constexpr int MaxRushLevel = 3;
  // Maximum number of times that the crown rush dialog opens by itself after a win.
  static constexpr int MaxRushLevelInfoPopup = 10;

  void ProcessData(const EventEntity& event) override;
  void Reset() override;

  // Number of crowns that the player has now, and had before the last level.
  int CrownStage() const { return _crownStage; }
  int PreviousCrownStage() const { return _previousCrownStage; }
  // Returns the pieces that the crowns add to a level.
  std::vector<ItemType> SpecialItems() const;

  void LevelStarted();
  // Adds a crown. Further calls for the same win don't add another one.
  void LevelWin();
  void LevelLost();
  // Gives back the crowns that were at stake in the last level, if there were any.
  static void RestoreCrownStage();

 private:
  void PersistCrownStage(int previous, int current);
  void SaveCrownStage(int stage, const std::string& key) const;

  std::string _userKeyCrownRush;
  int _crownStage = 0, _previousCrownStage = 0;
  int _crownsAtStake = 0;
};

}  // namespace game
