// Asks for confirmation before the player leaves their team for another one.
#pragma once

#include <cstdint>
#include <optional>

#include "engine/node.h"
#include "social/join_reason.h"
#include "social/social_error.h"
#include "social/suggested_team.h"
#include "ui/simple_dialog.h"
#include "wire/team_messages.h"

namespace engine {
class Label;
class Sprite;
}  // namespace engine

namespace game {

// Shows the current team and the new one. If the player confirms the change, they leave the current team and
// join the new one. If the new team rejects them, they rejoin the old one.
class ChangeTeamDialog : public SimpleDialog {
 public:
  // Opens the dialog. `referral` and `suggestedTeam`: see TeamInfoJoinDialog.
  static void Show(const wire::TeamInfo& newTeam, JoinReason::JoinReferral referral,
                   const std::optional<SuggestedTeam>& suggestedTeam);

  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  // The dialog can't be closed while the change is in progress.
  bool CanHandleBackButton() const override { return !_actionInProgress; }
  bool CanCloseOnBlackPanelTouch() const override { return !_actionInProgress; }
  bool CanBlockFocusAnimations() const override { return _actionInProgress; }

  void OnYesClick();

  engine::Link<engine::Node> LeaveText, WarningContainer;  // one of them is shown
  engine::Link<engine::Node> LoadingIcon;
  engine::Link<engine::Label> CurrentTeamName, NewTeamName;
  engine::Link<engine::Sprite> OldBadgeSprite, NewBadgeSprite;
  engine::Link<engine::Node> Buttons, ButtonsOff;  // one of them is shown

 private:
  void OnLeaveEnd(bool success);
  void OnJoinEnd(bool success, const SocialError& error);
  bool UseRetry();
  void JoinTeam();

  bool _actionInProgress = false;
  int _retriesLeft = 2;
  JoinReason::JoinReferral _referral{};
  int64_t _userId = 0, _oldTeamId = 0;
  int64_t _teamId = 0;  // the team to join: the new one or, after a rejection, the old one
  std::optional<SuggestedTeam> _teamEntry;
};

}  // namespace game
