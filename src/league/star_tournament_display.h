// Map icon of the star tournament.
#pragma once

#include "events/event_display.h"

namespace engine {
class Animator;
class Label;
}  // namespace engine

namespace game {

class StarTournamentEventManager;

// Shows the player's place, with a shine that passes over it now and then. After a win, a star flies into the
// icon.
class StarTournamentDisplay : public EventDisplay {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;
  void OnClick() override;
  void PlayStarCollectAnimation(int starCount) override;

  engine::Link<engine::Label> RankText;
  engine::Link<engine::Animator> CurrentAnimator;

 private:
  void OpenResult(const StarTournamentEventManager& event);
};

}  // namespace game
