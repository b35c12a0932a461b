// What obstacles of several layers share.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

// Each hit takes one layer; the hit on the last one breaks it.
class LayeredItem : public SpriteBasedItem {
 public:
  // The hits that it still takes.
  int LayerCount = 1;

  int GetLayerCount() const override { return LayerCount; }
  int GetScore() const override { return 500; }
  bool TryExplode(bool forceSameFrame) override;
  void RemoveAllLayers() override { LayerCount = 1; }
  void ExplodeByBlasterItem() override;

 protected:
  // A layer has gone, and LayerCount are left: how it shows and sounds.
  virtual void StartTranformationToNewLayer() = 0;
};

}  // namespace game
