// Names of the events exchanged with the teams server. The response to "request-…" is named "response-…". It
// contains an error or null, then the requested content. Events that start with "do-" arrive without a
// request.
#pragma once

namespace game {

struct SocialCommands {
  using Event = const char*;

  static constexpr Event Connect = "connect", Disconnect = "disconnect";
  static constexpr Event DoAuthenticate = "do-Authenticate", ReplyAuthenticate = "reply-Authenticate",
                         DoAuthenticateResult = "do-Authenticate-Result";
  static constexpr Event Throttled = "throttled";

  // --- The player ---
  static constexpr Event RequestCreateUser = "request-create-user",
                         ResponseCreateUser = "response-create-user";
  static constexpr Event RequestUpdateMaxLevel = "request-update-user-level",
                         ResponseUpdateMaxLevel = "response-update-user-level";

  // --- Teams ---
  static constexpr Event RequestSuggestTeam = "request-suggest-team",
                         ResponseSuggestTeam = "response-suggest-team";
  static constexpr Event RequestSearchTeam = "request-search-team",
                         ResponseSearchTeam = "response-search-team";
  static constexpr Event RequestJoinTeam = "request-join-team", ResponseJoinTeam = "response-join-team";
  static constexpr Event RequestLeaveTeam = "request-leave-team", ResponseLeaveTeam = "response-leave-team";
  static constexpr Event RequestCreateTeam = "request-create-team",
                         ResponseCreateTeam = "response-create-team";
  static constexpr Event RequestTeamEdit = "request-edit-team-info",
                         ResponseTeamEdit = "response-edit-team-info";

  // --- Members ---
  static constexpr Event RequestOnlineUsers = "request-list-online",
                         ResponseOnlineUsers = "response-list-online";
  static constexpr Event RequestTeamMember = "request-team-members",
                         ResponseTeamMember = "response-team-members";
  static constexpr Event RequestAcceptJoin = "request-accept-req", ResponseAcceptJoin = "response-accept-req";
  static constexpr Event RequestDenyJoin = "request-deny-req", ResponseDenyJoin = "response-deny-req";
  static constexpr Event RequestKickUser = "request-kick-user", ResponseKickUser = "response-kick-user";
  static constexpr Event DoInformCanJoin = "do-inform-can-join", DoListRequests = "do-list-requests",
                         DoInformNewRequest = "do-inform-new-request", DoBeKicked = "do-be-kicked";

  // --- Lives ---
  static constexpr Event RequestAskHelp = "request-ask-help", ResponseAskHelp = "response-ask-help";
  static constexpr Event RequestHelpUser = "request-help-user", ResponseHelpUser = "response-help-user";
  static constexpr Event RequestShowMyHelp = "request-show-my-help",
                         ResponseShowMyHelp = "response-show-my-help";
  static constexpr Event RequestReadInbox = "request-read-inbox", ResponseReadInbox = "response-read-inbox";
  static constexpr Event RequestConsumeInbox = "request-inbox-consumed";

  // --- Chat ---
  static constexpr Event RequestMsg = "request-msg", DoShowMessage = "do-show-message";
};

}  // namespace game
