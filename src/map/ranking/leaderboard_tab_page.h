// The lists of the best players and teams, on the rankings page.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "engine/node.h"
#include "engine/object.h"
#include "map/ranking/leaderboard_entries.h"
#include "map/tab_page.h"
#include "ui/pooled_vertical_scroll_controller.h"

namespace game {

// Shows a stored ranking of players or teams. If the list is empty, shows the reason.
class LeaderboardTabPage : public TabPage {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override { InitScroller(); }
  void Activate() override;

  // Which list to show: worldwide, or for the player's country.
  LeaderboardType Type = LeaderboardType::Global;
  // Whether a request to the game server is pending.
  bool IsLoadingData = false;

  // Reload the rows from the database. UpdateLeaderboardScroll jumps to the start of the list.
  // UpdateLeaderboardScrollWithOrder scrolls down by `orderChange` rows from the current position.
  void UpdateLeaderboardScroll();
  void UpdateLeaderboardScrollWithOrder(int orderChange);

  const engine::Template* RowReference = nullptr;
  engine::Link<VerticalScrollController> CurrentVerticalScrollController;
  // One of these is shown instead of an empty list.
  engine::Link<engine::Node> LoadingIcon, NoInternetContainer, EmptyContainer;

 protected:
  static constexpr float RowHeight = 2, FirstRowOffset = 1.62f, BottomPadding = 0.75f, ScrollOffset = 3;
  static constexpr int RowsInPool = 12, VisibleRows = 14;

 private:
  virtual void InitScroller() = 0;
  // Shows the stored entries, and returns whether there are any.
  virtual bool ShowRows() = 0;
  float ContentY() const { return CurrentVerticalScrollController->Content->Position().y; }
};

// Shows the entries of type T from the table D in rows of class R.
template <class D, class T, class R>
class LeaderboardTabPageOf : public LeaderboardTabPage {
  using Data = LeaderboardScrollItemData<T>;

  void InitScroller() override {
    _rows = std::make_unique<PooledVerticalScrollController<Data, R>>(*CurrentVerticalScrollController,
                                                                      *RowReference, RowsInPool, 1.0f);
    _rows->SetScrollParameters(VisibleRows, RowHeight, FirstRowOffset, ScrollOffset);
  }
  bool ShowRows() override {
    if (!_rows) return true;  // the scene is only starting; it isn't known yet whether there are entries
    std::vector<Data> data;
    for (T& entity : D::Instance()->GetLeaderBoardEntries(Type))
      data.push_back({std::move(entity), int(data.size())});
    const bool hasEntries = !data.empty();
    CurrentVerticalScrollController->SetContentSize(RowHeight * float(data.size()) + BottomPadding, true);
    _rows->UpdateDataProvider(std::move(data));
    return hasEntries;
  }

  std::unique_ptr<PooledVerticalScrollController<Data, R>> _rows;
};

using TeamLeaderboardTabPage =
    LeaderboardTabPageOf<TeamLeaderboardDAO, TeamLeaderboardItemEntity, TeamLeaderboardEntry>;
using PlayersLeaderboardTabPage =
    LeaderboardTabPageOf<PlayersLeaderboardDAO, PlayersLeaderboardEntity, PlayersLeaderboardEntry>;

}  // namespace game
