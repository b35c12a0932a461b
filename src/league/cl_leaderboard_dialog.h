// Dialog with the ranking of the league and the time until it ends.
#pragma once

#include <optional>

#include "ui/simple_dialog.h"
#include "wire/champions_league_messages.h"

namespace game {

class Countdown;
class PlayerRanking;

class CLLeaderboardDialog : public SimpleDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void PlayedIn() override;

  engine::Link<PlayerRanking> Ranking;
  engine::Link<game::Countdown> Countdown;
  engine::Link<engine::Node> LoadingIndicator;

 private:
  void OnCommandResponse(const wire::ClGetLeaderboardResponseMessage* response);
  void ShowRanking();

  // Whether the dialog has opened, and whether the request for the ranking has ended. The list appears after
  // both.
  bool _isPlayedIn = false, _hasResponse = false;
};

}  // namespace game
