// A message in the player's inbox on the teams server.
#pragma once

#include <cstdint>
#include <string>

#include "engine/value.h"
#include "social/comic_json.h"

namespace game {

class SocialHelper;

struct InboxMessage {
  enum Kind { LifeFromTeamMate = 1, JoinRejected = 2, TeamReward = 3 };
  static constexpr int CoinCampaign = 1;

  InboxMessage() = default;
  explicit InboxMessage(const engine::Value& map)
      : Type(ComicJson::GetLong("mtype", map)),
        CampaignType(ComicJson::GetLong("ctype", map)),
        RejectedToTeam(ComicJson::GetLong("rejectedToTeam", map)),
        MessageId(ComicJson::GetString("id", map)),
        FromNick(ComicJson::GetString("from", map)),
        FromId(ComicJson::GetLong("fromId", map)) {}

  int64_t Type = 0;            // see Kind
  int64_t CampaignType = 0;    // type of reward, for TeamReward
  int64_t RejectedToTeam = 0;  // the team that turned the player down
  std::string MessageId, FromNick;
  int64_t FromId = 0;

  // Adds the life in the message to the lives inbox, or gives the player the coins. If the message says that
  // a team has rejected the player, stops showing the join request as pending.
  void PerformAction(SocialHelper& hub) const;

 private:
  void GrantReward() const;
  void HandleRejection(SocialHelper& hub) const;
};

}  // namespace game
