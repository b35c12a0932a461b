// Dialogs of the star tournament: the announcement, the current ranking, and the results.
#pragma once

#include "events/event_rewards_dialog.h"
#include "ui/on_close_callback_dialog.h"

namespace engine {
class Label;
}

namespace game {

class Countdown;
class PlayerRanking;
class RankResult;

class StarTournamentAnnouncementDialog : public OnCloseCallbackDialog {};

// Ranking during the tournament. When a player without a nickname closes the dialog, they are asked for one.
class StarTournamentInfoDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnDialogClosed() override;

  engine::Link<PlayerRanking> Ranking;
  engine::Link<game::Countdown> Countdown;
  engine::Link<engine::Node> LoadingIndicator;
  engine::Link<engine::Label> RankText;

 private:
  void OnCommandResponse(bool success);

  bool _isDialogReady = false;
};

// Final ranking, after the prize has been claimed.
class StarTournamentResultDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<PlayerRanking> Ranking;
  engine::Link<RankResult> Result;
};

// Final ranking, with a button that claims the prize.
class StarTournamentRewardsDialog : public EventRewardsDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // Whether the dialog also requests the list of current events when it opens. Set if the player has tapped
  // the icon of a tournament that has ended.
  bool ShouldCallGetEventsCommand = false;
  engine::Link<PlayerRanking> Ranking;
  engine::Link<RankResult> Result;

 protected:
  bool ShouldClaim() const override;
  Rewards Prizes() const override { return {Prize()}; }
  void RequestPrize(std::function<void(bool success)> onResponse) override;
  void ContinueWithoutPrize() override;

 private:
  Reward Prize() const;
  void OnCommandResponse(bool success);
};

}  // namespace game
