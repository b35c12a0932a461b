// Dialogs of the team chest: its progress, its contents, and an invitation for players without a team.
#pragma once

#include <memory>
#include <string>

#include "dialogs/tavo_chest_dialog.h"
#include "engine/node.h"
#include "ui/on_close_callback_dialog.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace engine {
class Label;
class Sprite;
class Template;
}  // namespace engine

namespace game {

class Countdown;
class PlayerRow;
class TeamChestEventManager;
struct TeamChestEntity;

struct TeamChestEntryData {
  int Rank = 0;  // from 1
  std::string NickName;
  int StarCount = 0;
  bool IsLeader = false, IsCurrentUser = false;
};

// Row for a team member, with the stars that they have contributed.
class TeamChestEntry : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void SetContent(const TeamChestEntryData& data);

  engine::Link<PlayerRow> Row;
  engine::Link<engine::Label> StarCountText;
};

// Shows the chest with its stars, and the team members. A full chest can be opened from here.
class TeamChestInfoDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;
  void OnStart() override;
  void PlayedIn() override;
  void OnDialogClosed() override;

  // `shouldBlockTaps`: whether taps are blocked until the coins from the chest have landed.
  void Prepare(bool shouldBlockTaps) { _shouldBlockTaps = shouldBlockTaps; }

  engine::Link<VerticalScrollController> ScrollController;
  const engine::Template* EntryTemplate = nullptr;
  engine::Link<engine::Node> LoadingIndicator;
  engine::Link<engine::Sprite> TeamBadge, StarBar;
  engine::Link<engine::Label> TeamName, StateText, StarCount;
  engine::Link<engine::Node> TeamInfoContainer, UnlockedContainer;  // only one is visible
  // Parts that are grey if the player has already opened another team's chest and this one is still being
  // filled.
  std::vector<engine::Link<engine::Sprite>> GreyParts;
  engine::Link<game::Countdown> Countdown;

 private:
  struct State;
  State FindState(const TeamChestEventManager& event) const;
  void ShowState(const State& state, int target);
  void ShowMembers(const std::vector<TeamChestEntity>& members, int64_t leaderId);
  void ShowStars(float count);
  void OnTeamChestProgress() const;
  void ClaimTeamChest();

  int64_t _eventId = 0;
  int _userStatus = 0, _target = 0, _shownStars = 0, _stars = 0;
  const char* _tapText = nullptr;
  bool _shouldOpenChest = false, _shouldBlockTaps = false;
  std::unique_ptr<PooledVerticalScrollController<TeamChestEntryData, TeamChestEntry>> _members;
};

// The opened chest. Its cards come out one by one and count up to their amounts.
class TeamChestDialog : public TavoChestDialog {
 public:
  void OnDialogClosed() override;
  // `eventId`: the event whose chest is opened. `onComplete` is called when the dialog has closed and the
  // coins have landed. `shouldBlockTaps`: whether taps are blocked until then.
  void PrepareDialog(int64_t eventId, std::function<void()> onComplete, bool shouldBlockTaps);

 protected:
  Rewards PrepareRewards() const override;
  void ExecuteOpenChest(const Rewards& rewards) override;
  TavoChestItem* ShowNextReward(int index) override;

 private:
  void ShowAndCount(int index);

  int64_t _eventId = 0;
  bool _shouldBlockTaps = false;
};

// Invites the player to join a team, and opens the page with the teams.
class TeamChestJoinTeamDialog : public OnCloseCallbackDialog {
 public:
  void Describe(engine::Fields& fields) override;

 private:
  void JoinClicked();
};

}  // namespace game
