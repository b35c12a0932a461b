#include "board/shuffle_manager.h"

#include <algorithm>
#include <map>
#include <vector>

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "engine/random.h"
#include "items/item.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const engine::Register<ShuffleManager> registered{"ShuffleManager"};

// A cube to be shuffled, and its cell before the shuffle.
struct ShuffleItem {
  Item* CurrentItem;
  Cell* OldReference;
};

bool CanShuffle(const Cell& cell) {
  return !cell.HasCellItem() && cell.HasItem() && cell.CurrentItem()->CanShuffle();
}

// Returns a random colour that at least two cubes have, or None.
MatchType ChooseColor(const std::vector<ShuffleItem>& items) {
  std::vector<std::pair<MatchType, int>> counts;  // in the order in which they were found
  for (const ShuffleItem& item : items) {
    const MatchType color = item.CurrentItem->GetMatchType();
    if (color == MatchType::None) continue;
    auto known =
        std::find_if(counts.begin(), counts.end(), [&](auto& count) { return count.first == color; });
    if (known == counts.end())
      counts.emplace_back(color, 1);
    else
      ++known->second;
  }
  std::erase_if(counts, [](auto& count) { return count.second < 2; });
  return counts.empty() ? MatchType::None
                        : counts[size_t(engine::Random::Gameplay().Range(0, int(counts.size())))].first;
}

// Returns two adjacent cells whose cubes can be shuffled; empty if there are none.
std::vector<Cell*> FindTouchingCells(const std::vector<Cell*>& cells) {
  for (Cell* cell : cells)
    for (Cell* neighbour : cell->GetCachedNeigbours())
      if (CanShuffle(*neighbour)) return {cell, neighbour};
  return {};
}

void Move(const ShuffleItem& item, Cell& target) {
  item.CurrentItem->DoShuffleAnimation(target, item.OldReference);
}

// Moves a cube of this colour into the cell, and removes both from the lists, which must contain such a cube.
void PlaceColor(MatchType color, Cell* target, std::vector<ShuffleItem>& items, std::vector<Cell*>& cells) {
  const auto item = std::find_if(items.rbegin(), items.rend(), [&](const ShuffleItem& candidate) {
    return candidate.CurrentItem->GetMatchType() == color;
  });
  Move(*item, *target);
  items.erase(std::next(item).base());
  std::erase(cells, target);
}

// Moves the remaining cubes to random cells. If possible, a cube that would stay in its own cell swaps places
// with another one.
void PlaceAtRandom(std::vector<ShuffleItem>& items, std::vector<Cell*>& cells) {
  engine::Random::Gameplay().Shuffle(items);
  for (size_t i = 0; i < cells.size() && cells.size() > 1; ++i)
    if (items[i].OldReference == cells[i]) std::swap(cells[i], cells[i == 0 ? 1 : i - 1]);
  for (size_t i = 0; i < cells.size(); ++i) Move(items[i], *cells[i]);
}

}  // namespace

bool ShuffleManager::TryShuffle(TessaryGrid& grid) { return Instance() && Instance()->Shuffle(grid); }

bool ShuffleManager::Shuffle(TessaryGrid& grid) {
  std::vector<Cell*> cells;
  std::vector<ShuffleItem> items;
  for (Cell* cell : grid.WalkOnExistings()) {
    if (!CanShuffle(*cell)) continue;
    cells.push_back(cell);
    items.push_back({cell->CurrentItem(), cell});
  }
  const MatchType color = ChooseColor(items);
  if (color == MatchType::None) return false;
  engine::Random::Gameplay().Shuffle(cells);
  const std::vector<Cell*> pair = FindTouchingCells(cells);
  if (pair.empty()) return false;
  // The touching cells get cubes of the same colour, so that the player can make a move.
  for (Cell* target : pair) PlaceColor(color, target, items, cells);
  PlaceAtRandom(items, cells);
  LogManager::Debug(LogTags::ShuffleManager, "Shuffle completed.");
  return true;
}

}  // namespace game
