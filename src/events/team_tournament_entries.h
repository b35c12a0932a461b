// Rows in the two rankings of the team tournament.
#pragma once

#include <cstdint>
#include <string>

#include "engine/component.h"
#include "engine/object.h"
#include "ui/multiple_height_pooled_vsc.h"

namespace engine {
class BoxCollider;
class Label;
}  // namespace engine

namespace game {

class PlayerRow;
class RewardCell;
class TeamView;

struct TeamTournamentTeamEntryData {
  std::string TeamName, TeamBadge;
  int64_t TeamId = 0;
  bool IsCurrentTeam = false;
  int Rank = 0;  // from 1
  int StarScore = 0;
  int RewardAmount = 0;  // coins for the whole team
};

class TeamTournamentTeamEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const TeamTournamentTeamEntryData& data);

  engine::Link<PlayerRow> Row;
  engine::Link<TeamView> Team;
  engine::Link<engine::Label> StarScoreText;
  engine::Link<RewardCell> Prize;
};

struct TeamTournamentPlayerEntryData : VariableHeightEntry {
  enum { Separator, Member };
  std::string Nickname;
  bool IsCurrentUser = false, IsTeamLeader = false;
  int Rank = 0;  // from 1
  int StarScore = 0;
  int64_t UserId = 0;
};

// Row for a team member, or the separator above the first member who gets no share of the prize. In the
// separator, `Row` and `StarScoreText` are null.
class TeamTournamentPlayerEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const TeamTournamentPlayerEntryData& data);

  engine::Link<PlayerRow> Row;
  engine::Link<engine::Label> StarScoreText;
};

}  // namespace game
