// What the team tournament shows: that it can be joined, how it stands, and how it ended.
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

// What the player needs to take part: a team, more members, or only to win levels.
class TeamTournamentAnnouncementDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void DialogCreated() override;
  void OnStart() override;
  // Without a team, the button leads to the teams.
  void ShowSocialTabIfNeeded();

  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Label> InfoText, ButtonText;

 private:
  bool _shouldOpenSocialTab = false;
};

// Both lists while it runs, and for a day after the player has taken the share.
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

// The final lists, and the player's share.
class TeamTournamentRewardsDialog : public EventRewardsDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<TeamTournamentLists> Lists;

 protected:
  bool ShouldClaim() const override;
  Rewards Prizes() const override;
  void AskForPrize(std::function<void(bool success)> onAnswer) override;
  void Continue() override;

 private:
  void OnCommandResponse(bool success);
};

}  // namespace game
