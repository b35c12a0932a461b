// A coloured vase with a pouch inside.
#pragma once

#include "items/transforming_item.h"

namespace game {

// A vase with a pouch inside. A group of cubes next to the vase opens it only if the colours match. After
// that, any group breaks the pouch.
class VaseItem : public TransformingItem {
 public:
  void Describe(engine::Fields& fields) override;
  // Sets the colour. If the variant is unknown, logs an error and leaves the vase blue.
  void Configure(const ItemDescription& description) override;
  ItemType GetItemType() const override { return ItemType::Vase; }
  bool CanExplodeDueToExplodeInNeigbour(MatchType sourceType) const override {
    return IsTransformed() || sourceType == _currentMatchType;
  }
  bool CanBeTapped() const override { return false; }
  bool CanBeEffectedByDiscoBall() const override { return false; }
  bool CanCastShadow() const override { return true; }

  // Picture of the vase itself, without the pouch inside.
  engine::Link<engine::Sprite> VaseReference;

 protected:
  void StartTranformationToNewLayer() override;
  Sorting GetFrontSorting() const override { return GetSorting().Above(249); }

 private:
  MatchType _currentMatchType = MatchType::Blue;
};

}  // namespace game
