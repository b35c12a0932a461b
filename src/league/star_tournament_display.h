// The tournament of players beside the map.
#pragma once

#include "events/event_display.h"

namespace engine {
class Animator;
class Label;
}  // namespace engine

namespace game {

class StarTournamentEventManager;

// Bears the player's place, over which a shine runs now and then. After a won level a star flies into it.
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
