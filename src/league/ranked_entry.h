// Rows in the rankings of the league and the star tournament.
#pragma once

#include "engine/component.h"
#include "engine/object.h"
#include "league/ranked_player.h"

namespace engine {
class Label;
}

namespace game {

class PlayerRow;
class RewardCell;
class TeamView;

// Row with the place, name, score and prize of a player.
class RankedEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  virtual void SetContent(const RankedPlayer& player);

  engine::Link<PlayerRow> Row;
  engine::Link<RewardCell> Prize;
  engine::Link<engine::Label> ScoreText;
};

// Row that also shows the name and badge of the player's team.
class StarTournamentEntry : public RankedEntry {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const RankedPlayer& player) override;

  engine::Link<TeamView> Team;
  engine::Link<engine::Label> TeamNameText;
};

}  // namespace game
