// The player's place in the league, beside the button of its stages.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "engine/routine.h"

namespace engine {
class Label;
}

namespace game {

class Countdown;

class CLRankDisplay : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows it, or not; with the time that the league still goes on, or as finished.
  void Activate(bool shouldShowRank, bool shouldShowTimer);
  void UpdateRank(int rank);
  void OnPause(bool paused) override { _isChecked = false; }
  // Shows the players of the league.
  void OnClick();

  engine::Link<engine::Label> Rank;
  engine::Link<game::Countdown> Countdown;

 private:
  // Asks how the league has ended, when the map has nothing more to show. Once, until the player comes back:
  // the answer may be that the prize still waits.
  engine::Routine CheckResult();

  bool _isChecked = false;
};

}  // namespace game
