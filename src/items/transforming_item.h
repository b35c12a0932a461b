// Base class of obstacles that take two hits and are transformed by the first one.
#pragma once

#include <string_view>

#include "items/layered_item.h"

namespace engine {
class Animator;
}

namespace game {

// An obstacle that is transformed by the first hit and broken by the second. While the transformation
// animation plays, the piece is drawn in front of its neighbours, even if it moves.
class TransformingItem : public LayeredItem {
 public:
  TransformingItem() { LayerCount = 2; }
  void Describe(engine::Fields& fields) override;
  void OnCreated() override;
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override { return true; }
  void ChangeSorting(Sorting sorting) override;
  void BringToFront() override;
  void SendToBack() override;
  void PlayExplodeAudio() override { PlayAudio(1); }
  void PlayOnExplodeStartedAnimation() override { PlayParticle(1); }

  engine::Link<engine::Animator> CurrentAnimator;

 protected:
  // Whether the piece has taken the first hit.
  bool IsTransformed() const { return LayerCount == 1; }
  void PlayTransformation(std::string_view clip);
  // Drawing order during the transformation. By default, the piece is drawn in front of the row above.
  // Subclasses with larger animations override this.
  virtual Sorting GetFrontSorting() const { return GetSorting().Above(101); }
  // Returns a drawing order in front of most other pieces, but behind the bubbles.
  Sorting GetTopmostSorting() const;

 private:
  bool _isInFront = false;
};

}  // namespace game
