#include "items/ivy_item.h"

#include <array>
#include <numeric>

#include "board/cell.h"
#include "board/level.h"
#include "board/per_level.h"
#include "board/tessary_grid.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/random.h"
#include "play/score_manager.h"

namespace game {
namespace {

const engine::Register<IvyItem> registered{"IvyItem"};

// Lowest drawing order of ivy, in front of most pieces but behind the bubbles.
constexpr int LowestOrder = 1350;
// Delay between the shaking of one row and the next, in seconds.
constexpr float DelayFactor = 0.05f;

// Gives each ivy on a board a drawing order of its own, because the leaves of neighbours overlap. The orders
// are shuffled, so that no pattern is visible.
class IvyOrders : public PerLevel<IvyOrders> {
 public:
  IvyOrders() {
    std::iota(_drawingOrders.begin(), _drawingOrders.end(), LowestOrder);
    engine::Random::Visuals().Shuffle(_drawingOrders);
  }
  int Next() { return _drawingOrders[_next++ % _drawingOrders.size()]; }

 private:
  std::array<int, MaxBoardSize * MaxBoardSize> _drawingOrders;
  size_t _next = 0;
};

}  // namespace

void IvyItem::Describe(engine::Fields& fields) {
  CoveringItem::Describe(fields);
  fields("CurrentAnimator", CurrentAnimator);
  fields("Looks", Looks);
  fields("TopSprites", TopSprites);
}

Item* IvyItem::GetSubItem() const {
  return _masterCell && _masterCell->HasItem() ? _masterCell->CurrentItem() : nullptr;
}

bool IvyItem::TryExplode(bool forceSameFrame) {
  if (std::exchange(_isExploded, true)) return false;
  PlayParticle(0);
  PlayAudio(0);
  CurrentLevel->DecreaseItemCountOnGrid(ItemType::Ivy);
  CurrentLevel->DecreaseGoal(ItemType::Ivy);
  if (CanRaiseScore()) ScoreManager::RaiseScore(GetScore());
  RemoveSelf();
  return true;
}

// --- Appearance ---

void IvyItem::OnCellGridChange(TessaryGrid& grid) {
  const Cell& cell = *_masterCell;
  _visualIndex = (cell.X + cell.Y) % 2;  // as on a chessboard, so that neighbours look different
  for (int look = 0; look < 2; ++look) Looks[size_t(look)]->SetActive(look == _visualIndex);
  if (engine::Random::Visuals().Value() > 0.5f) Looks[size_t(_visualIndex)]->SetScale({-1, 1, 1});
  CurrentAnimator->Play(engine::Format("IvyItemIdleAnimation{0}", _visualIndex + 1));

  const Cell* above = grid.At(cell.X, cell.Y + 1);
  TopSprites[size_t(_visualIndex)]->SetActive(!above || !above->Exists);
  ChangeSorting(game::GetSorting(DefinedSorting::Items).Above(IvyOrders::Instance()->Next()));
}

void IvyItem::UpdateOnFallBehind() {
  _shake.Kill();
  const int rowsAbove = _masterCell->CurrentGrid->Height - 1 - _masterCell->Y;
  _shake = engine::CallLater(*this, DelayFactor * float(rowsAbove), [this] { PlayWrongMove(); });
}

void IvyItem::PlayWrongMove() {
  const int shake = engine::Random::Visuals().Range(1, 3);
  CurrentAnimator->Play(engine::Format("IvyItemShakeAnimation{0}-{1}", _visualIndex + 1, shake));
}

}  // namespace game
