// The player's place in the league, beside the button of its stages.
#pragma once

#include "engine/component.h"
#include "engine/object.h"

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
  // Shows the players of the league.
  void OnClick();

  engine::Link<engine::Label> Rank;
  engine::Link<game::Countdown> Countdown;
};

}  // namespace game
