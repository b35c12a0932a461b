// The little elephant that blows balloons.
#pragma once

#include "engine/routine.h"
#include "items/generator_based_item.h"

namespace engine {
class Animator;
class Effect;
class Sprite;
}  // namespace engine

namespace game {

class BalloonGeneratorItem : public GeneratorBasedItem {
 public:
  void Describe(engine::Fields& fields) override;
  // To the right, or mirrored.
  void Configure(const ItemDescription& description) override;
  ItemType GetItemType() const override { return ItemType::BalloonGenerator; }
  void ChangeSorting(Sorting sorting) override;
  Sorting GetSorting() const override { return Sorting::Of(*Container); }
  void UpdateView() override;
  void Sleep() override;

  engine::Link<engine::Animator> CurrentAnimator;
  engine::Link<engine::Node> Container;

 protected:
  ItemType GenerateItemType() const override { return ItemType::Balloon; }
  void PlayThrowAnimation(Cell& target) override;

 private:
  engine::Routine FallAsleep();

  int _direction = 0;
  bool _isSleeping = false;
  bool _isPlayingThrowAnimation = false;
};

// A balloon on its way. Comes from a pool.
class BalloonGeneratorThrowAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Rises beside the elephant, then flies in a bow to the cell. Whoever is told that it has arrived answers
  // the cell that it goes on to, or none.
  using Arrived = std::function<Cell*(Cell& target)>;
  void Prepare(engine::Vec3 from, Cell& target, int direction, Arrived arrived);

  engine::Link<engine::Node> Container, BalloonParentTransform, BalloonTransform;
  engine::Link<engine::Sprite> CurrentSpriteRenderer, TailSpriteRenderer, ShadowSprite;
  engine::Link<engine::Effect> TrailParticle;

 private:
  void Reset();
  void Rise(engine::Vec3 top);
  engine::Tween Bow(engine::Vec3 from, engine::Vec3 to);
  void Fly(engine::Sequence flight, Cell& target);
  void Turn();
  void Arrive(Cell* target);
  engine::Routine KillMe();
  Arrived _arrived;
  engine::Vec3 _last{0, 0, 0};
};

}  // namespace game
