// Base class of the rows on the rankings page.
#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"
#include "engine/object.h"

namespace engine {
class Label;
class Node;
}  // namespace engine

namespace game {

class PlayerRow;
class TeamView;

// Data of a row: the player or team, and their rank, counted from 0.
template <class E>
struct LeaderboardScrollItemData {
  E Entity;
  int OrderNo = 0;
};

class LeaderboardEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  engine::Link<PlayerRow> Row;
  engine::Link<TeamView> Team;
  engine::Link<engine::Label> Caption, Value;
  // TeamNameTextField: name of the player's team. CLScore: the player's stage in the league. Both are null in
  // rows of teams.
  engine::Link<engine::Label> TeamNameTextField, CLScore;
  engine::Link<engine::Node> CLContainer;

 protected:
  void ShowRow(int orderNo, const std::string& name, bool isOwn, int value);
  // Shows the badge of the team. Rows of players also show the team's name below the player's name.
  void ShowTeam(int64_t teamId, const std::string& teamName, const std::string& badge);
  void ShowLeagueStage(int clScore);
};

}  // namespace game
