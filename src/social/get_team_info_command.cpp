#include "social/get_team_info_command.h"

#include "data/tessary_date_time.h"

namespace game {

void GetTeamInfoCommand::PerformSuccessOperation(Reply& reply) {
  const int week = TessaryDateTime::GetServerWeek();
  for (wire::TeamMemberInfo& member : reply.teamMembers)
    if (member.helpWeek < week) member.helpCount = 0;
  _onComplete(std::move(reply));
}

}  // namespace game
