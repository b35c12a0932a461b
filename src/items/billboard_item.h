// One cell of a light board.
#pragma once

#include "items/quartered_item.h"

namespace game {

// The first hit switches its light off. When all lights of the board are off, it leaves as a whole.
class BillboardItem : public QuarteredItem {
 public:
  void Describe(engine::Fields& fields) override;
  void OnItemCreated(Level& level) override;
  ItemType GetItemType() const override { return ItemType::Billboard; }
  int GetLayerCount() const override { return _isCollected ? 0 : 1; }
  bool CanGenerateScoreOnEachTryExplode() const override { return _canGenerateScore; }
  // Answers false in any case: it leaves the board by itself.
  bool TryExplode(bool forceSameFrame) override;
  void PlayExplodeAudio() override { PlayAudio(2); }
  void PlayOnExplodeStartedAnimation() override;
  void ChangeSorting(Sorting sorting) override;

  engine::Link<engine::Sprite> PlugSpriteRenderer, GlowSpriteRenderer;

 protected:
  QuarterLook LookOf(Edge edge, bool right, bool down) const override;
  void MakeRoomForInnerCorner(bool down) override;

 private:
  void NotifyItemCollected();

  int _scoreCount = 0;
  int _collectCount = 0;  // of the master: lights that are off
  bool _isCollected = false;
  bool _canGenerateScore = true;
};

}  // namespace game
