// A cube on its way into a blaster or a wall.
#pragma once

#include "board/sorting.h"
#include "engine/component.h"
#include "engine/math.h"
#include "engine/tween.h"

namespace engine {
class Sprite;
}

namespace game {

enum class ItemType;
class Cell;
class CollectorItem;

// Drops out of the board and swings up into its collector, which counts it then. Comes from a pool.
class BlasterCollectAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDisabled() override { _sequence.Kill(); }

  // Takes a place in the collector, and sets off from a place of the world at the end of this frame.
  // `referenceCell` is the cell that the cube comes from; `isSpecialItem` tells that it was on its way into a
  // special item: such cubes leave one by one.
  void StartAnimation(ItemType itemType, engine::Vec3 start, CollectorItem& master, Cell* referenceCell,
                      bool isSpecialItem, Sorting oldSorting);

  // Its place among the cubes that set off together for the same collector: columns from the side that leaves
  // first, rows from below, and a number out of so many.
  struct Place {
    int XDelay = 0, YDelay = 0;
    int OrderNo = 0, TotalCount = 1;
  };
  void PlayAnimation(Place place);

  engine::Ref<Cell> ReferencedCell;
  engine::Vec3 TargetPosition{0, 0, 0};

  engine::Link<engine::Sprite> CurrentSpriteRenderer, ShadowSpriteRenderer;
  engine::Link<engine::Node> Container;  // moves and shrinks

 private:
  engine::Sequence DropAndFly(Place place);
  engine::Sequence FlyOneByOne(Place place);
  void AppendCurve(engine::Sequence& flight, float start, engine::Vec3 from, float swing, float speed);
  void ShowShadow(engine::Sequence& flight, float start);
  void Arrive();

  engine::Sequence _sequence;
  engine::Ref<CollectorItem> _master;
  bool _isSpecialItem = false;
};

}  // namespace game
