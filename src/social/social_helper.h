// Teams and their chat, on the map.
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
class TeamEntry;

// The hub of everything about teams, on their page of the map: decides what the page shows, keeps the
// connection, and takes the player's wishes. A wish waits for the connection, and its end is told by a signal
// or on the page.
//   SocialHelper::Instance()->JoinToTeam(teamId);
// There is one while the map is open, and none elsewhere. Without a connection a wish ends by itself.
class SocialHelper : public engine::Component, public engine::SingleInstance<SocialHelper> {
 public:
  // The level that opens teams once it is won.
  static constexpr int FirstLevel = 20;

  SocialHelper();
  ~SocialHelper() override;
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnPause(bool paused) override;
  void OnDestroyed() override;

  // Connects to the player's team, once; not before the first level of teams.
  void StartSocialHelper();
  // The player has another name or account: connects anew.
  static void RefreshUser();

  // --- What the player wants ---

  void FetchSuggestedTeams();
  void RequestSearchTeams(const std::string& text);
  // `entry` is the row that the team was chosen from, or none.
  void JoinToTeam(int64_t teamId, JoinReason reason, TeamEntry* entry = nullptr);
  // The player is online, and hears the team, only after joining it anew with each connection. That is tried
  // until it succeeds, but not while the player joins or leaves a team by choice.
  void JoinOwnTeam();
  void RequestLeaveTeam();
  // Costs coins, which are taken once the team is there; then the player joins it.
  void RequestCreateTeam(const std::string& name, const std::string& description,
                         const std::string& badgeName, int levelNo, bool isClosedTeam);
  void EditTeamRequest(const std::string& description, int level, bool closed);
  // The leader removes a member, who goes when the server has agreed.
  void KickMember(int64_t userId);
  // Sends a line to the team, without markup; nothing when nothing is left of it.
  void SendChatMessage(const std::string& message);
  void RequestInbox();

  // How these have ended; each is told once. Dialogs that wait subscribe with themselves as owner.
  // The player is in the team, or not and why; without a number when nobody knows, or he gave up.
  engine::Signal<bool, const SocialError&> JoinEnded;
  engine::Signal<bool> LeaveEnded;
  // With the team, when it was changed.
  engine::Signal<bool, int64_t> TeamEdited;

  // --- What the server answers; called by the modules ---

  void SuggestedTeamsFetched(std::optional<std::vector<SuggestedTeam>> teams);
  void SearchTeamEnded(std::optional<std::vector<SuggestedTeam>> teams, const SocialError& error);
  void JoinToTeamEnded(const std::optional<JoinData>& joinData, const SocialError& error);
  void LeaveTeamEnded(const std::optional<SocialUser>& user, const SocialError& error);
  void CreateTeamEnded(std::optional<int64_t> teamId, const SocialError& error);
  void EditTeamResponse(std::optional<int64_t> teamId, const SocialError& error);
  void KickEnded(bool success);
  // A team mate has sent a life: it goes to the lives inbox.
  void RequestInboxEnded(const std::string& fromUser, const std::string& messageId, int64_t fromId);
  // The connection is gone, and with it all that waits.
  void Disconnectted();

  // --- The page ---

  void SwitchState(SocialState state);
  SocialState State() const { return _state; }

  // None until the player is known to the game server.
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

  engine::Routine CheckInternet();
  void Connect();
  void TellInboxError(const std::string& fromUser) const;
  engine::Routine ShowNoConnectionLater();
  void ShowLoading(bool show);
  void ShowState();
  void ShowReason();

  bool _started = false;
  std::unique_ptr<Actions> _actions;
  SocialState _state = SocialState::Loading;
  bool _loading = false;  // the wheel turns for the page itself
  engine::RoutineHandle _noConnectionTask;
};

}  // namespace game
