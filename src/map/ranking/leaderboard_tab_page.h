// The lists of the best players and teams, on the page of the rankings.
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

// Shows what is stored; where that is nothing, why.
class LeaderboardTabPage : public TabPage {
 public:
  void Describe(engine::Fields& fields) override;
  void Prepare() override;
  void Activate() override;

  // The world's list, or the country's.
  LeaderboardType Type = LeaderboardType::Global;
  // The game server was asked and hasn't answered yet.
  bool IsLoadingData = false;

  // Reads the list anew and shows it from its beginning; or from where it stands, moved by so many rows.
  void UpdateLeaderboardScroll();
  void UpdateLeaderboardScrollWithOrder(int orderChange);

  const engine::Template* RowReference = nullptr;
  engine::Link<VerticalScrollController> CurrentVerticalScrollController;
  // One of them takes the place of an empty list.
  engine::Link<engine::Node> LoadingIcon, NoInternetContainer, EmptyContainer;

 protected:
  static constexpr float RowHeight = 2, FirstRow = 1.62f, AfterRows = 0.75f, ScrollOffset = 3;
  static constexpr int RowsInPool = 12, VisibleRows = 10;

 private:
  virtual void InitScroller() = 0;
  // Tells whether there are any.
  virtual bool ShowRows() = 0;
  float ContentY() const { return CurrentVerticalScrollController->Content->Position().y; }
};

// Rows R that show what the table D holds of kind T.
template <class D, class T, class R>
class LeaderboardTabPageOf : public LeaderboardTabPage {
  using Data = LeaderboardScrollItemData<T>;

  void InitScroller() override {
    _rows = std::make_unique<PooledVerticalScrollController<Data, R>>(*CurrentVerticalScrollController,
                                                                      *RowReference, RowsInPool, 1.0f);
    _rows->SetScrollParameters(VisibleRows, RowHeight, FirstRow, ScrollOffset);
  }
  bool ShowRows() override {
    if (!_rows) return true;
    std::vector<Data> data;
    for (T& entity : D::Instance()->GetLeaderBoardEntries(Type))
      data.push_back({std::move(entity), int(data.size())});
    const bool any = !data.empty();
    CurrentVerticalScrollController->SetContentSize(RowHeight * float(data.size()) + AfterRows, true);
    _rows->UpdateDataProvider(std::move(data));
    return any;
  }

  std::unique_ptr<PooledVerticalScrollController<Data, R>> _rows;
};

using TeamLeaderboardTabPage =
    LeaderboardTabPageOf<TeamLeaderboardDAO, TeamLeaderboardItemEntity, TeamLeaderboardEntry>;
using PlayersLeaderboardTabPage =
    LeaderboardTabPageOf<PlayersLeaderboardDAO, PlayersLeaderboardEntity, PlayersLeaderboardEntry>;

}  // namespace game
