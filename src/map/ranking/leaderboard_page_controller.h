// The rankings page: players, teams and friends. Players and teams each have a worldwide list and one for the
// player's country.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/node.h"
#include "engine/object.h"
#include "engine/per_run.h"
#include "map/map_page.h"
#include "map/ranking/leaderboard_tab_page.h"
#include "map/tab_page.h"

namespace engine {
class Label;
}

namespace game {

class FacebookLeaderboardTabPage;

// Controls the rankings page. Requests the rankings from the game server when the page is first opened, after
// the game has been in the background, and after a failed request. Otherwise shows the stored rankings. When
// the player leaves the page, it goes back to its first tab.
class LeaderboardPageController : public TabContainer,
                                  public engine::SingleInstance<LeaderboardPageController> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnPause(bool paused) override;

  // Shows the worldwide lists, or those of the player's country.
  void SelectLeaderboardTab(LeaderboardType type, bool animated);
  // Called when something in the lists has changed: updates the visible list now, and the other lists when
  // they are opened.
  void UpdateLeaderboardScrolls();
  // Updates a team's score after the server has sent it. If the team's rank changes, the list scrolls along,
  // so that the team stays where the player saw it.
  static void UpdateTeamScore(int64_t teamId, int score);
  // Returns the name of the player's country, or a general term if it isn't known.
  static std::string GetLocalizedCountry();

  engine::Link<PlayersLeaderboardTabPage> CurrentPlayersLeaderboardTabPage;
  engine::Link<TeamLeaderboardTabPage> CurrentTeamLeaderboardTabPage;
  engine::Link<FacebookLeaderboardTabPage> CurrentFacebookLeaderboardTabPage;
  engine::Link<engine::Node> LeaderboardButtons;
  // RegionButtons: the buttons for the worldwide lists and for the lists of the player's country.
  // CountryTexts: the labels of the country button, one for each of its two states.
  std::vector<engine::Link<TabButton>> RegionButtons;
  std::vector<engine::Link<engine::Label>> CountryTexts;

 private:
  void OnTabChanged() override;
  void OnPageWillBeActive(MapPage page);
  void OnPageOpened(MapPage page);
  std::vector<LeaderboardTabPage*> PlayerAndTeamPages() const;
  std::optional<int> FindTeamIndex(int64_t teamId) const;
  void Fetch();
  void RequestLeaderboards();
  void OnLeaderboardResponse(bool success);
  engine::Routine RetryLater();
  void SetLoading(bool loading);

  bool _shouldFetch = true;  // the rankings have to be requested when the page opens
  bool _isOpen = false;
  int _retryCount = 0;
};

}  // namespace game
