// The coloured cube.
#pragma once

#include "items/item_abilities.h"
#include "items/sprite_based_item.h"
#include "play/move_to_special_item_animation.h"

namespace game {

// The only piece that forms groups. Comes from a pool.
class SolidColorItem : public SpriteBasedItem, public ICanBePaint {
 public:
  void Describe(engine::Fields& fields) override;

  // Gives it the colour of that kind of cube. Any other kind is logged and leaves it without a colour.
  void SetupItem(ItemType type);
  void Paint(MatchType color) override;
  // Shows the mark of the special item that its group would make; the plain cube for any other kind.
  void UpdateSprites(ItemType specialItemType);
  // Whether it shows such a mark.
  bool IsHinted() const { return _isHinted; }
  // Flies into the cell where its group makes a special item, and leaves the board there.
  engine::Tween MoveToSpecialItem(Cell& target);

  void Configure(const ItemDescription& description) override;
  ItemType GetItemType() const override { return AsCube(_currentMatchType); }
  MatchType GetMatchType() const override { return _currentMatchType; }
  bool CanBeMatchable() const override { return true; }
  bool CanShuffle() const override { return true; }
  bool CanBePaint() const override { return true; }
  bool CanShadowDrop() const override { return true; }
  bool CanBeCapturedByJelly() const override { return true; }
  bool CanBeReplacedByPreLevelBooster() const override { return true; }
  bool CanBeCollectedWithAnimation() const override { return true; }
  void OnBeforeRemove() override;
  void SetCurrentCell(Cell* cell) override;
  void PlayOnExplodeStartedAnimation() override;
  FireworksPriority GetFireworksPriority() override;
  Item* GetFireworksTarget() override;

  // Shines around the cube while it flies into a special item.
  engine::Link<engine::Sprite> GlowSpriteRenderer;

 private:
  MatchType _currentMatchType = MatchType::None;
  bool _isHinted = false;
  bool _wasInBubbleWhenFireworksTargeted = false;
  MoveToSpecialItemAnimation _currentMoveToSpecialItemAnimation;
};

}  // namespace game
