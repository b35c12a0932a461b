// A little elephant that throws balloons onto the board.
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
  // Makes the elephant face right or left.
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

  bool _facesLeft = false;
  bool _isSleeping = false;
  bool _isPlayingThrowAnimation = false;
};

// A balloon in flight from the elephant to its cell. Comes from a pool.
class BalloonGeneratorThrowAnimation : public engine::Component {
 public:
  void Describe(engine::Fields& fields) override;

  // Called when the balloon arrives. Returns the next cell to fly to, or null.
  using ArrivedCallback = std::function<Cell*(Cell& target)>;
  // Starts the flight. The balloon rises beside the elephant, on its left if `toLeft` is true, then flies to
  // `target` in a curve.
  void Prepare(engine::Vec3 from, Cell& target, bool toLeft, ArrivedCallback onArrived);

  engine::Link<engine::Node> Container, BalloonParentTransform, BalloonTransform;
  engine::Link<engine::Sprite> CurrentSpriteRenderer, TailSpriteRenderer, ShadowSprite;
  engine::Link<engine::Effect> TrailParticle;

 private:
  void Reset();
  void Rise(engine::Vec3 top);
  engine::Tween MoveAlongCurve(engine::Vec3 from, engine::Vec3 to);
  void StartFlight(engine::Sequence flight, Cell& target);
  void UpdateTilt();
  void Arrive(Cell* target);
  engine::Routine KillMe();
  ArrivedCallback _onArrived;
  engine::Vec3 _lastPosition{0, 0, 0};
};

}  // namespace game
