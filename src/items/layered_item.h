// Base class of obstacles with several layers.
#pragma once

#include "items/sprite_based_item.h"

namespace game {

// An obstacle that loses one layer each time it is hit. A hit on the last layer breaks it.
class LayeredItem : public SpriteBasedItem {
 public:
  // Number of hits left until the obstacle breaks.
  int LayerCount = 1;

  int GetLayerCount() const override { return LayerCount; }
  int GetScore() const override { return 500; }
  bool TryExplode(bool forceSameFrame) override;
  void RemoveAllLayers() override { LayerCount = 1; }
  void ExplodeByBlasterItem() override;

 protected:
  // Called when a layer has been removed; LayerCount is the number of layers left. Shows the change and plays
  // its sound.
  virtual void StartTranformationToNewLayer() = 0;
};

}  // namespace game
