// What obstacles share that take two hits and change their nature with the first one.
#pragma once

#include <string_view>

#include "items/layered_item.h"

namespace engine {
class Animator;
}

namespace game {

// The change is a clip. While it runs the piece lies in front of its neighbours, wherever it moves.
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
  // The first hit has been.
  bool IsTransformed() const { return LayerCount == 1; }
  void PlayTransformation(std::string_view clip);
  // Where it lies meanwhile: in front of the next row, unless it takes more room.
  virtual Sorting GetFrontSorting() const { return GetSorting().Above(101); }
  // In front of all that stands around, but not out of a bubble.
  Sorting InFrontOfAll() const;

 private:
  bool _isInFront = false;
};

}  // namespace game
