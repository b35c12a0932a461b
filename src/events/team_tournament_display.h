// The tournament of teams beside the map.
#pragma once

#include "events/event_display.h"

namespace engine {
class Animator;
}

namespace game {

class MovesInBeat;

// Stars hop into its cup, now and then and after each won level. It leads to the dialog that fits how things
// stand.
class TeamTournamentDisplay : public EventDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;
  void OnClick() override;
  bool CanBeSwapped() const override;
  void PlayStarCollectAnimation(int starCount) override;

  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<MovesInBeat> Hops;

 protected:
  void OnFinished() override;
};

}  // namespace game
