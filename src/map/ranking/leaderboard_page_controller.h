// The page of the rankings: players, teams and friends, the first two of the world or of the player's
// country.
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

// Asks the game server when the page is opened first, and again after the player was away or there was no
// answer. In between it shows what is stored. Whoever leaves the page finds it at its beginning again.
class LeaderboardPageController : public TabContainer,
                                  public engine::SingleInstance<LeaderboardPageController> {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void OnPause(bool paused) override;

  // Shows the world's lists, or those of the country.
  void SelectLeaderboardTab(LeaderboardType type, bool animated);
  // Something that the lists show was changed: the one in sight is read anew, the others when they are
  // opened.
  void UpdateLeaderboardScrolls();
  // What a team's score is now, as was just heard. The list of teams keeps the team where the player saw it.
  static void UpdateTeamScore(int64_t teamId, int score);
  // The name of the player's country, or other words for it.
  static std::string GetLocalizedCountry();

  engine::Link<PlayersLeaderboardTabPage> CurrentPlayersLeaderboardTabPage;
  engine::Link<TeamLeaderboardTabPage> CurrentTeamLeaderboardTabPage;
  engine::Link<FacebookLeaderboardTabPage> CurrentFacebookLeaderboardTabPage;
  engine::Link<engine::Node> LeaderboardButtons;
  // The world's and the country's, and the words on the latter in its two looks.
  std::vector<engine::Link<TabButton>> RegionButtons;
  std::vector<engine::Link<engine::Label>> CountryTexts;

 private:
  void TabChanged() override;
  void OnPageWillBeActive(MapPage page);
  void OnPageOpened(MapPage page);
  std::vector<LeaderboardTabPage*> Boards() const;
  std::optional<int> PlaceOfTeam(int64_t teamId) const;
  void Fetch();
  void Ask();
  void OnLeaderboardResponse(bool success);
  engine::Routine AskAgain();
  void SetLoading(bool loading);

  bool _firstTime = true;  // the next time, the server is asked
  bool _isOpen = false;
  int _checkServerCount = 0;
};

}  // namespace game
