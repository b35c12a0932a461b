// What the star tournament shows: that it can be joined, how it stands, and how it ended.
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

// The players of the group while it runs. Whoever is among them without a name is asked for one afterwards.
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

// Looks back at it, when the prize is taken.
class StarTournamentResultDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  engine::Link<PlayerRanking> Ranking;
  engine::Link<RankResult> Result;
};

// The final list, and the player's prize.
class StarTournamentRewardsDialog : public EventRewardsDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;

  // The tournament has ended before the player's eyes: also asks which events run now.
  bool ShouldCallGetEventsCommand = false;
  engine::Link<PlayerRanking> Ranking;
  engine::Link<RankResult> Result;

 protected:
  bool ShouldClaim() const override;
  Rewards Prizes() const override { return {Prize()}; }
  void AskForPrize(std::function<void(bool success)> onAnswer) override;
  void Continue() override;

 private:
  Reward Prize() const;
  void OnCommandResponse(bool success);
};

}  // namespace game
