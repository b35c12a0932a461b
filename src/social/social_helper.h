// Controls the map's team page, and passes the player's requests to the teams server.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "engine/routine.h"
#include "engine/signal.h"
#include "social/chat_reports.h"
#include "social/join_data.h"
#include "social/join_reason.h"
#include "social/social_error.h"
#include "social/social_state.h"
#include "social/suggested_team.h"

namespace engine {
class Label;
}

namespace game {

class Badges;
class JoinedContainer;
class NotJoinedContainer;
class SocialLoading;
class SocialSession;

// Controls the team page of the map, owns the connection to the teams server, and accepts the player's
// requests. A request waits for the connection, and its result is reported by a signal or shown on the page.
//   SocialHelper::Instance()->JoinToTeam(teamId, {JoinReason::JOIN});
// The instance exists only while the map is open. Without a connection, requests fail after a while.
class SocialHelper : public engine::Component, public engine::SingleInstance<SocialHelper> {
 public:
  // Level that unlocks teams when it is won.
  static constexpr int UnlockLevel = 20;

  SocialHelper();
  ~SocialHelper() override;
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnPause(bool paused) override;
  void OnDestroyed() override;

  // Starts connecting to the teams server. Called when the map's opening sequence has ended, or earlier if
  // the player needs the connection. Does nothing if this was called before, or while teams are locked.
  void StartSocialHelper();
  // Called when the player's name or account has changed. Reconnects.
  static void RefreshUser();

  // --- Requests by the player ---

  void FetchSuggestedTeams();
  void RequestSearchTeams(const std::string& text);
  // Joins a team. `suggestedTeam`: the team as shown in the list in which the player chose it, or none.
  void JoinToTeam(int64_t teamId, JoinReason reason, std::optional<SuggestedTeam> suggestedTeam = {});
  void RequestLeaveTeam();
  // Creates a team, which the player then joins. The price is charged once the server has created the team.
  void RequestCreateTeam(const std::string& name, const std::string& description,
                         const std::string& badgeName, int levelNo, bool isClosedTeam);
  void EditTeamRequest(const std::string& description, int level, bool closed);
  // Removes a member, if the player is the team's leader. The member disappears when the server has confirmed
  // it.
  void KickMember(int64_t userId);
  // Removes all markup from a message and sends it to the team. Does nothing if no text is left.
  void SendChatMessage(const std::string& message);
  void RequestInbox();

  // Raised when a request has ended. LeaveEnded is also raised when the player is kicked out. JoinEnded
  // reports whether the player is in the team, and the error if not. The error's ErrorNo is None if the
  // reason is unknown or the request was cancelled.
  engine::Signal<bool, const SocialError&> JoinEnded;
  engine::Signal<bool> LeaveEnded;
  // Reports whether the team was changed.
  engine::Signal<bool> TeamEdited;

  // --- Called by the modules of CurrentSession ---

  // Rejoins the player's team, unless the game has already done so since the last login. Until rejoining, the
  // player appears offline to teammates and receives nothing from the team. Called repeatedly, because an
  // attempt can fail. Does nothing while the player is joining or leaving a team.
  void JoinOwnTeam();
  // Handle responses from the server.
  void SuggestedTeamsFetched(std::optional<std::vector<SuggestedTeam>> teams);
  void SearchTeamEnded(std::optional<std::vector<SuggestedTeam>> teams, const SocialError& error);
  void JoinToTeamEnded(const std::optional<JoinData>& joinData, const SocialError& error);
  void LeaveTeamEnded(const std::optional<SocialUser>& user, const SocialError& error);
  void CreateTeamEnded(std::optional<int64_t> teamId, const SocialError& error);
  void EditTeamResponse(std::optional<int64_t> teamId, const SocialError& error);
  void KickEnded(bool success);
  // Adds a life from a teammate to the inbox.
  void RequestInboxEnded(const std::string& fromUser, const std::string& messageId, int64_t fromId);
  // Cancels all requests in progress. Called when the connection is lost, or when the player's name or
  // account has changed.
  void Disconnectted();

  // --- State of the team page ---

  void SwitchState(SocialState state);
  SocialState State() const { return _state; }

  // Null until teams are unlocked, the phone is online and the player has an account on the game server.
  std::unique_ptr<SocialSession> CurrentSession;
  ChatReports Reports;
  engine::Link<Badges> BadgesDictionary;
  engine::Link<JoinedContainer> CurrentJoinedContainer;
  engine::Link<NotJoinedContainer> CurrentNotJoinedContainer;
  engine::Link<engine::Node> subTabNotJoinedToTeam, subTabJoinedToTeam, subTabNotAvilableYet;
  engine::Link<engine::Node> subTabNoInternet, NoInternetIcon, MaintenanceIcon;
  engine::Link<engine::Label> NoInternetTitleText, NoInternetInfoText;
  engine::Link<SocialLoading> LoadingIcon;

 private:
  struct Actions;

  engine::Routine KeepConnected();
  void Connect();
  void ReportInboxError(const std::string& fromUser) const;
  engine::Routine ShowNoConnectionLater();
  void ShowLoading(bool show);
  void ShowState();
  void ShowOfflineReason();

  bool _started = false;
  std::unique_ptr<Actions> _actions;
  SocialState _state = SocialState::Loading;
  bool _loading = false;  // whether the page itself is loading, not just a request by the player
  engine::RoutineHandle _noConnectionTask;
};

}  // namespace game
