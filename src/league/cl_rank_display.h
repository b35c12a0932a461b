// The player's place in the league, beside the button for the next stage.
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

  // Shows or hides the player's place. `shouldShowTimer`: whether to show the time until the league ends,
  // instead of "finished".
  void Activate(bool shouldShowRank, bool shouldShowTimer);
  void UpdateRank(int rank);
  // Opens the ranking of the league.
  void OnClick();

  engine::Link<engine::Label> Rank;
  engine::Link<game::Countdown> Countdown;

 private:
  // Requests the result of the league until the server has sent it.
  engine::Routine PollResult();

  engine::RoutineHandle _polling;
};

}  // namespace game
