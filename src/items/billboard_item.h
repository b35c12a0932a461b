// One cell of a billboard with lights.
#pragma once

#include "items/autotile_item.h"

namespace game {

// One cell of a billboard. The first hit switches off the light in this cell. When all lights of the
// billboard are off, the whole billboard disappears.
class BillboardItem : public AutotileItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnItemCreated(Level& level) override;
  ItemType GetItemType() const override { return ItemType::Billboard; }
  int GetLayerCount() const override { return _isCollected ? 0 : 1; }
  bool CanGenerateScoreOnEachTryExplode() const override { return _hitCount <= 1; }
  bool BoosterHammerCanBeUsed() const override { return !_isCollected; }
  // Switches off the light of this cell. Always returns false, so that the caller doesn't remove the piece:
  // the billboard removes itself when its last light goes off.
  bool TryExplode(bool forceSameFrame) override;
  void PlayExplodeAudio() override { PlayAudio(2); }
  void PlayOnExplodeStartedAnimation() override;
  void ChangeSorting(Sorting sorting) override;

  engine::Link<engine::Sprite> PlugSpriteRenderer, GlowSpriteRenderer;

 protected:
  QuarterStyle StyleOf(Edge edge, bool right, bool down) const override;
  void MakeRoomForInnerCorner(bool down) override;

 private:
  void NotifyItemCollected();

  int _hitCount = 0;      // only the first hit earns points
  int _collectCount = 0;  // lights that are off; used only in the master
  bool _isCollected = false;
};

}  // namespace game
