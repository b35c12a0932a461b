// A stone, which can cover several cells. Each of these cells contains one StoneItem.
#pragma once

#include "engine/routine.h"
#include "items/autotile_item.h"

namespace engine {
class Animator;
class Effect;
}  // namespace engine

namespace game {

// One cell of a stone. A cell breaks at the fifth hit. As soon as any cell breaks, the whole stone crumbles
// in rings around that cell.
class StoneItem : public AutotileItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::Stone; }
  int GetLayerCount() const override { return _layer; }
  // Removes a layer. Always returns false, so that the caller doesn't remove the piece: the stone removes
  // itself when it crumbles.
  bool TryExplode(bool forceSameFrame) override;
  void StartExplode() override;
  // Removes the piece after a short delay, when the debris has spread.
  void RemoveSelf() override;
  void PlayExplodeAudio() override {}
  void PlayOnExplodeStartedAnimation() override;
  void ChangeSorting(Sorting sorting) override;

  // Plants on the stone.
  engine::Link<engine::Node> EffectsContainer;
  std::vector<engine::Link<engine::Sprite>> Effects;
  // Debris that falls off when only one layer is left.
  engine::Link<engine::Effect> AnimationParticle;
  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  QuarterStyle StyleOf(Edge edge, bool right, bool down) const override;
  void OnLinked() override;

 private:
  // A piece of the stone, and its distance from the broken cell. Nearer pieces explode first.
  struct StoneItemOder {
    engine::Ref<StoneItem> Item;
    int Order;
  };

  bool TransformToNextLayer();
  static void PrepareExplosionOrder(Cell* cell, int order);
  void NotifyItemCollected();
  static engine::Routine StartExplosionChain(std::vector<StoneItemOder> stones);
  static engine::Routine RemoveLater(engine::Ref<StoneItem> stone);

  int ExplosionOrder = 1000;  // distance from the broken cell
  static constexpr int InitialLayers = 5;
  int _layer = InitialLayers;  // layers that are left
  bool _isExploded = false;
};

}  // namespace game
