// What the rows of all rankings have in common.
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

// One row of data: who it is, and the place, counted from 0.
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
  // Below the name; and how far a player has come in the league. Teams have neither.
  engine::Link<engine::Label> TeamNameTextField, CLScore;
  engine::Link<engine::Node> CLContainer;

 protected:
  void ShowRow(int orderNo, const std::string& name, bool own, int value);
  // Who is in no team has no second line.
  void ShowTeam(int64_t teamId, const std::string& teamName, const std::string& badge);
  void ShowLeague(int clScore);
};

}  // namespace game
