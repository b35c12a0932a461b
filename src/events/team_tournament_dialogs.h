// Dialogs of the team tournament: the announcement, the current rankings, and the results.
#pragma once

#include "engine/node.h"
#include "events/event_rewards_dialog.h"
#include "ui/on_close_callback_dialog.h"

namespace engine {
class Animator;
class Label;
}  // namespace engine

namespace game {

class Countdown;
class TeamTournamentLists;

// Tells players how to take part: join a team, or win levels. If their team is small, also tells them how
// many members it needs for the full prize.
class TeamTournamentAnnouncementDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnStart() override;
  // Called by the button: opens the page with the teams if the player has no team.
  void ShowSocialTabIfNeeded();

  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Label> InfoText, ButtonText;

 private:
  bool _shouldOpenSocialTab = false;
};

// Shows the rankings of teams and of team members. Available during the tournament, and for a day after the
// player has claimed their share of the prize.
class TeamTournamentInfoDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<TeamTournamentLists> Lists;
  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Node> LoadingIndicator;
  engine::Link<engine::Node> InfoPanel, ResultPanel;
  engine::Link<game::Countdown> Countdown;

 private:
  void OnCommandResponse();
};

// Final rankings, with a button that claims the player's share of the prize.
class TeamTournamentRewardsDialog : public EventRewardsDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<TeamTournamentLists> Lists;

 protected:
  bool ShouldClaim() const override;
  Rewards Prizes() const override;
  void RequestPrize(std::function<void(bool success)> onResponse) override;
  void ContinueWithoutPrize() override;

 private:
  void OnCommandResponse(bool success);
};

}  // namespace game
