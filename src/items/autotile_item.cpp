#include "items/autotile_item.h"

#include "engine/fields.h"
#include "engine/sprite.h"
#include "items/can_cast_shadow_component.h"
#include "items/connected_pieces.h"
#include "items/item_resources.h"

namespace game {
namespace {

// For each quarter of a cell, in the order of Tiles: the neighbours that determine its edge, and its position
// in the cell.
constexpr struct {
  Direction SideNeighbour, VerticalNeighbour, CornerNeighbour;
  bool Right, Down;
} quarters[] = {{Direction::Left, Direction::Up, Direction::LeftUp, false, false},
                {Direction::Right, Direction::Up, Direction::RightUp, true, false},
                {Direction::Right, Direction::Down, Direction::RightDown, true, true},
                {Direction::Left, Direction::Down, Direction::LeftDown, false, true}};

// The picture of an inner corner also covers one quarter of a neighbouring piece. That quarter has to be
// hidden. For each quarter of a cell, in the order of Tiles: the side on which the neighbouring piece lies,
// and the index of its covered quarter.
constexpr struct {
  Direction Neighbour;
  size_t Quarter;
} coveredQuarters[] = {{Direction::Up, 3}, {Direction::Up, 2}, {Direction::Right, 3}, {Direction::Left, 2}};
// Added to the drawing order of inner corners. A lower corner is drawn behind its own row, but in front of
// the row below. An upper corner is drawn in front of its own row.
constexpr int LowerCornerOrder = -80, UpperCornerOrder = 1;

}  // namespace

void AutotileItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("Tiles", Tiles);
}

// --- Linking ---

void AutotileItem::OnBoardBuilt() {
  if (CurrentCell()) LinkNeighbours(*CurrentCell());
}

void AutotileItem::LinkNeighbours(Cell& cell) {
  const auto isFree = [&](const AutotileItem& piece) {
    return piece.GetItemType() == GetItemType() && !piece._master;
  };
  std::vector<PlacedPiece<AutotileItem>> pieces;
  FindConnectedPieces(&cell, isFree, pieces);
  for (const auto& [piece, pieceCell] : pieces) {
    piece->_master = *this;
    _children.push_back(*piece);
  }
  for (const auto& [piece, pieceCell] : pieces) {
    piece->UpdateSprites(*pieceCell);
    piece->OnLinked();
  }
}

void AutotileItem::OnBeforeRemove() {
  if (const Cell* cell = CurrentCell()) CanCastShadowComponent::HideShadowIfPossible(*cell);
  SpriteBasedItem::OnBeforeRemove();
}

// --- Appearance ---

bool AutotileItem::IsConnectedTo(const Cell* cell) const {
  const auto* piece = PieceOn<AutotileItem>(cell);
  return piece && piece->_master == _master;
}

AutotileItem::Edge AutotileItem::FindEdge(bool hasSideNeighbour, bool hasVerticalNeighbour,
                                          bool hasCornerNeighbour) {
  if (hasSideNeighbour && hasVerticalNeighbour) return hasCornerNeighbour ? Edge::Inside : Edge::InnerCorner;
  if (hasSideNeighbour) return Edge::Horizontal;
  return hasVerticalNeighbour ? Edge::Vertical : Edge::OuterCorner;
}

void AutotileItem::UpdateSprites(const Cell& cell) {
  const auto isConnected = [&](Direction side) {
    return IsConnectedTo(cell.CurrentGrid->GetCellWithDirection(&cell, side));
  };
  for (size_t i = 0; i < Tiles.size(); ++i) {
    const auto& quarter = quarters[i];
    const Edge edge = FindEdge(isConnected(quarter.SideNeighbour), isConnected(quarter.VerticalNeighbour),
                               isConnected(quarter.CornerNeighbour));
    const QuarterStyle style = StyleOf(edge, quarter.Right, quarter.Down);
    if (Resources && style.Sprite < Resources->Sprites.size())
      Tiles[i]->Picture = Resources->Sprites[style.Sprite];
    Tiles[i]->FlipX = style.FlipX;
    if (edge == Edge::InnerCorner) ShowInnerCorner(cell, i);
  }
  ChangeSorting(_sorting);
}

// Shows the picture of an inner corner. It extends into a neighbouring piece and replaces the picture of one
// of that piece's quarters.
void AutotileItem::ShowInnerCorner(const Cell& cell, size_t quarter) {
  const bool right = quarters[quarter].Right, down = quarters[quarter].Down;
  Tiles[quarter]->Host().SetPosition(engine::Vec2(right ? 0.5f : -0.5f, down ? -0.6f : 0.4f));
  _cornerSortingOffsets[quarter] = down ? LowerCornerOrder : UpperCornerOrder;
  MakeRoomForInnerCorner(down);
  const auto& covered = coveredQuarters[quarter];
  // This neighbour exists: an inner corner lies between two connected pieces, one beside it and one above or
  // below it.
  const Cell* neighbour = cell.CurrentGrid->GetCellWithDirection(&cell, covered.Neighbour);
  PieceOn<AutotileItem>(neighbour)->Tiles[covered.Quarter]->SetEnabled(false);
}

void AutotileItem::ChangeSorting(Sorting sorting) {
  _sorting = sorting;
  for (size_t i = 0; i < Tiles.size(); ++i) sorting.Above(_cornerSortingOffsets[i]).ApplyTo(Tiles[i]->Host());
}

}  // namespace game
