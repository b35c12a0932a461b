// Dialog for claiming the prize when the league is over.
#pragma once

#include "engine/tween.h"
#include "events/event_rewards_dialog.h"

namespace game {

class PlayerRanking;
class RankResult;

// Shows the final ranking of the league. The button claims the player's prize, if they have won one, and
// takes them out of the league. If the server can't be reached, the player can try again.
class CLRewardsDialog : public EventRewardsDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void PlayDialogInAnimation() override { ShowImmediately(); }

  engine::Link<PlayerRanking> Ranking;
  engine::Link<RankResult> Result;
  engine::Link<engine::Node> CloseButton;  // visible only after a failure

 protected:
  bool ShouldClaim() const override;
  Rewards Prizes() const override { return {Prize()}; }
  void RequestPrize(std::function<void(bool success)> onResponse) override;
  void ContinueWithoutPrize() override {}
  void OnClaimFailed() override;
  void SetWaiting(bool wait) override;

 private:
  Reward Prize() const;
  void ShowRanking();

  engine::Tween _loadingIndicatorDelay;
};

}  // namespace game
