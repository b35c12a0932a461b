// The map tells that the player can enter the league, or has a prize to take.
#pragma once

#include "map/map_animation.h"

namespace game {

class ChampionsLeagueAnimation : public MapAnimation {
 public:
  // Waits behind a dialog that is open already, or comes in front of it.
  explicit ChampionsLeagueAnimation(bool showAfterActiveDialogIsClosed)
      : _showAfterActiveDialogIsClosed(showAfterActiveDialogIsClosed) {}
  void Process(bool status, bool shouldWaitForNextProcess, Completion onComplete) override;
  bool WillProcess() const override;

 private:
  bool _showAfterActiveDialogIsClosed;
};

}  // namespace game
