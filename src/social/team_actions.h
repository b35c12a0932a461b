// Requests to list, search, create and edit teams, and to remove a member. Joining and leaving a team have
// their own files.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/value.h"
#include "social/one_action.h"
#include "social/social_error.h"
#include "social/suggested_team.h"

namespace game {

// In the classes below, `HandleResponse` receives the requested data, or an empty value if the request has
// failed.

class FetchTeamAction : public OneAction {
 public:
  explicit FetchTeamAction(SocialSession& session) : OneAction(session, "FetchTeamAction", false) {}
  void Begin();
  void HandleResponse(std::optional<std::vector<SuggestedTeam>> teams);

 private:
  // Tells only players who are looking at the list. The game requests suggestions by itself, even while the
  // player is on another page or is creating a team.
  void ShowFailure(std::string_view toast) const override;
};

class SearchTeamAction : public OneAction {
 public:
  explicit SearchTeamAction(SocialSession& session) : OneAction(session, "SearchTeamAction", false) {}
  void Begin(const std::string& text);
  void HandleResponse(std::optional<std::vector<SuggestedTeam>> teams, const SocialError& error);

 private:
  void PerformCancel() override;
};

// Creates a team, which the player then joins.
class CreateTeamAction : public OneAction {
 public:
  explicit CreateTeamAction(SocialSession& session) : OneAction(session, "CreateTeamAction", true) {}
  // `request` is sent to the server unchanged. `price`: number of coins that the player has agreed to pay.
  void Begin(engine::Value request, int price);
  void HandleResponse(std::optional<int64_t> teamId, const SocialError& error);

 private:
  void PerformCancel() override;

  engine::Value _createTeamRequest;
};

class EditTeamAction : public OneAction {
 public:
  explicit EditTeamAction(SocialSession& session) : OneAction(session, "EditTeamAction", false) {}
  void Begin(const std::string& description, int level, bool closed);
  void HandleResponse(std::optional<int64_t> teamId, const SocialError& error);

 private:
  void PerformCancel() override;
  void UpdateTeam();

  // The new settings, as sent to the server.
  std::string _description;
  int _level = 0;
  bool _isClosed = false;
};

class KickMemberAction : public OneAction {
 public:
  explicit KickMemberAction(SocialSession& session) : OneAction(session, "KickMemberAction", false) {}
  void Begin(int64_t userId);
  void HandleResponse(bool success);

 private:
  void PerformCancel() override;
};

}  // namespace game
