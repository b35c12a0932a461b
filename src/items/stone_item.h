// One cell of a stone.
#pragma once

#include "engine/routine.h"
#include "items/quartered_item.h"

namespace engine {
class Animator;
class Effect;
}  // namespace engine

namespace game {

// Takes five hits. As soon as one cell has lost all its layers, the whole stone crumbles in rings around it.
class StoneItem : public QuarteredItem {
 public:
  void Describe(engine::Fields& fields) override;
  ItemType GetItemType() const override { return ItemType::Stone; }
  int GetLayerCount() const override { return _layer; }
  // Answers false in any case: it leaves the board by itself.
  bool TryExplode(bool forceSameFrame) override;
  void StartExplode() override;
  // Some time later, when the crumbs have spread.
  void RemoveSelf() override;
  void PlayExplodeAudio() override {}
  void PlayOnExplodeStartedAnimation() override;
  void ChangeSorting(Sorting sorting) override;

  // What grows on it.
  engine::Link<engine::Node> EffectsContainer;
  std::vector<engine::Link<engine::Sprite>> Effects;
  // Fall off with the last but one layer.
  engine::Link<engine::Effect> AnimationParticle;
  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  QuarterLook LookOf(Edge edge, bool right, bool down) const override;
  void OnLinked() override;

 private:
  // When a cell goes off, and the rings of the stone around it.
  struct StoneItemOder {
    engine::Ref<StoneItem> Item;
    int Order;
  };

  bool TransformToNextLayer();
  static void PrepareExplosionOrder(Cell* cell, int order);
  void NotifyItemCollected();
  static engine::Routine StartExplosionChain(std::vector<StoneItemOder> stones);
  static engine::Routine Remove(engine::Ref<StoneItem> stone);

  int ExplosionOrder = 1000;  // the ring that it belongs to
  int _layer = 5;
  bool _isExploded = false;
};

}  // namespace game
