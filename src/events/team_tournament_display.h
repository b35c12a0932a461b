// Map icon of the team tournament.
#pragma once

#include "events/event_display.h"

namespace engine {
class Animator;
}

namespace game {

class MovesInBeat;

// Icon with a cup. Stars hop into the cup now and then, and after each win. A tap opens the dialog for the
// current state of the tournament.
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
