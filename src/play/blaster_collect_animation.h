// A cube that flies into a blaster or a wall.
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

// Flies a cube from the board to its collector, which counts the cube on arrival. Instances are pooled.
class BlasterCollectAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;
  void OnDisabled() override { _sequence.Kill(); }

  // Flies a cube to the collector. The flight starts at the end of the frame. `start`: world position of the
  // cube. `referenceCell`: the cell that the cube comes from. `isSpecialItem`: whether the cube's group has
  // just created a special item; such cubes take off one by one.
  void StartAnimation(ItemType itemType, engine::Vec3 start, CollectorItem& collector, Cell* referenceCell,
                      bool isSpecialItem, Sorting oldSorting);

  // Determines the order in which cubes fly if several are sent to the same collector in the same frame.
  // `XDelay`: distance, in columns, from the cubes that take off first. `YDelay`: height, in rows, above the
  // lowest cube. `OrderNo`: index among the `TotalCount` cubes.
  struct QueuePosition {
    int XDelay = 0, YDelay = 0;
    int OrderNo = 0, TotalCount = 1;
  };
  void PlayAnimation(QueuePosition queuePosition);

  engine::Ref<Cell> ReferencedCell;
  engine::Vec3 TargetPosition{0, 0, 0};

  engine::Link<engine::Sprite> CurrentSpriteRenderer, ShadowSpriteRenderer;
  engine::Link<engine::Node> Container;  // moves and shrinks

 private:
  engine::Sequence DropAndFly(QueuePosition queuePosition);
  engine::Sequence FlyOneByOne(QueuePosition queuePosition);
  void BringToFront(int row);
  void AppendCurve(engine::Sequence& flight, float start, engine::Vec3 from, float dip, float speed);
  void ShowShadow(engine::Sequence& flight, float start);
  void Arrive();

  engine::Sequence _sequence;
  engine::Ref<CollectorItem> _collector;
  bool _takesOffOneByOne = false;
};

}  // namespace game
