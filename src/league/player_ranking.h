// List of players who compete with each other.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/component.h"
#include "engine/node.h"
#include "engine/object.h"
#include "league/ranked_entry.h"
#include "ui/vertical_scroll_my_entry_helper.h"

namespace game {

// Scrolling list of players. Must be on a node made from the template Kit/list. If BottomScrollMask and
// MyEntryMask are set, the player's own row is pinned to the lower edge while its place in the list is
// further down.
class PlayerRanking : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows the players and scrolls to the top. The players must be sorted, best first.
  void Show(std::vector<RankedPlayer> players);
  // Returns the player's own row, or null if they aren't in the list or nothing is shown yet.
  const RankedPlayer* OwnRow() const;
  void ScrollToOwnRow();

  engine::Link<VerticalScrollController> ScrollController;
  const engine::Template* EntryTemplate = nullptr;
  float RowHeight = 1.4f;
  engine::Link<engine::Node> BottomScrollMask, MyEntryMask;

 private:
  void CreateRows();
  void PinOwnRow();

  std::unique_ptr<PooledVerticalScrollController<RankedPlayer, RankedEntry>> _rows;
  std::optional<VerticalScrollMyEntryHelper<RankedPlayer, RankedEntry>> _myEntry;
  std::optional<int> _ownIndex;  // index of the player's own row
};

}  // namespace game
