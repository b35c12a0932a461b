// A coloured cube.
#pragma once

#include "items/item_abilities.h"
#include "items/sprite_based_item.h"
#include "play/move_to_special_item_animation.h"

namespace game {

// A cube, the only type of piece that forms groups by colour. Comes from a pool.
class SolidColorItem : public SpriteBasedItem, public ICanBePaint {
 public:
  void Describe(engine::Fields& fields) override;

  // Sets the colour that belongs to this type of cube. If `type` isn't a cube, logs an error and leaves the
  // cube without a colour.
  void SetupItem(ItemType type);
  void Paint(MatchType color) override;
  // Marks the cube with the rocket, bomb or disco ball that its group would create. For any other type, shows
  // the plain cube.
  void UpdateSprites(ItemType specialItemType);
  // Whether the cube shows the special item that its group would create.
  bool IsHinted() const { return _isHinted; }
  // Moves the cube into the cell in which its group creates a special item, then removes it from the board.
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

  // Glow around the cube while it flies into a special item.
  engine::Link<engine::Sprite> GlowSpriteRenderer;

 private:
  MatchType _currentMatchType = MatchType::None;
  bool _isHinted = false;
  bool _wasInBubbleWhenFireworksTargeted = false;
  MoveToSpecialItemAnimation _currentMoveToSpecialItemAnimation;
};

}  // namespace game
