// Joins a team and shows it on the team page.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "data/keys.h"
#include "social/join_data.h"
#include "social/join_reason.h"
#include "social/one_action.h"
#include "social/social_error.h"
#include "social/suggested_team.h"

namespace game {

class JoinTeamAction : public OneAction {
 public:
  explicit JoinTeamAction(SocialSession& session) : OneAction(session, "JoinTeamAction", true) {}

  // Joins the team. `suggestedTeam`: see SocialHelper::JoinToTeam.
  void Begin(int64_t teamId, JoinReason reason, std::optional<SuggestedTeam> suggestedTeam);
  void HandleResponse(const std::optional<JoinData>& joinData, const SocialError& error);

  // Key in OnceDataHelper that is set while the player waits for a closed team to accept them.
  static std::string GenerateIsPendingKey(int64_t teamId) {
    return std::string(SocialTeamPendinKey) + std::to_string(teamId);
  }

 private:
  void Perform();
  void PerformCancel() override;
  bool ChangesTeam() const override { return _reason.JoinType; }
  void ShowFailure(std::string_view toast) const override;
  void OnJoined(const JoinData& joinData);
  void StoreTeam(Team team);
  void ShowTeamPage();
  void UpdateAskLifeButton(int64_t serverTime);
  void HandleError(const SocialError& error);
  void HandleUnexpectedError(const SocialError& error);
  void HandleJoinPending(const SocialError& error);
  void ReportFailure(const SocialError& error, std::string_view toast = {});

  int64_t _lastTeamId = 0;
  JoinReason _reason;
  std::optional<SuggestedTeam> _lastTeamEntry;  // the team as shown in the list
  int _timePassed = 0;                          // seconds from the suggestion to the join
};

}  // namespace game
