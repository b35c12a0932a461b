// The list of the players who compete with each other.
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

// Sits on a Kit/list. With an edge and a mask, the player's own row is pinned to the lower end as long as it
// lies further down.
class PlayerRanking : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Shows them from the beginning, the best one first.
  void Show(std::vector<RankedPlayer> players);
  // The player's own row; none when the player isn't among them, or nothing is shown yet.
  const RankedPlayer* Own() const;
  void ScrollToOwn();

  engine::Link<VerticalScrollController> ScrollController;
  const engine::Template* EntryTemplate = nullptr;
  float RowHeight = 1.4f;
  engine::Link<engine::Node> BottomScrollMask, MyEntryMask;

 private:
  void PinOwn();

  std::unique_ptr<PooledVerticalScrollController<RankedPlayer, RankedEntry>> _rows;
  std::optional<VerticalScrollMyEntryHelper<RankedPlayer, RankedEntry>> _myEntry;
  std::optional<int> _own;  // its place in the data
};

}  // namespace game
