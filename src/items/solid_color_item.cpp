#include "items/solid_color_item.h"

#include <string>

#include "board/cell.h"
#include "board/item_description.h"
#include "board/level.h"
#include "engine/fields.h"
#include "engine/node.h"
#include "engine/sprite.h"
#include "items/fireworks_controller.h"
#include "play/particle_player.h"
#include "play/particle_pool.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const engine::Register<SolidColorItem> registered{"SolidColorItem"};

// Added to the drawing order while a cube flies into a special item.
constexpr int FlightOrder = 1600;

// Returns the picture of a cube: "items/cube_red", or "items/cube_red_rocket" if it is marked with a special
// item.
engine::Picture PictureOf(MatchType color, ItemType specialItemType) {
  struct Pictures {
    std::array<std::array<engine::Picture, 4>, MatchTypeCount> All;
    Pictures() {
      constexpr std::string_view marks[] = {"", "_rocket", "_bomb", "_disco"};
      for (size_t color = 0; color < All.size(); ++color)
        for (size_t mark = 0; mark < std::size(marks); ++mark)
          All[color][mark] = engine::Picture("items/cube_" + std::string(PictureColor(MatchType(color))) +
                                             std::string(marks[mark]));
    }
  };
  static engine::PerRun<std::optional<Pictures>> pictures;
  if (!*pictures) (*pictures).emplace();
  const size_t mark = specialItemType == ItemType::Rocket      ? 1
                      : specialItemType == ItemType::Bomb      ? 2
                      : specialItemType == ItemType::DiscoBall ? 3
                                                               : 0;
  return (*pictures)->All[size_t(Index(color))][mark];
}

}  // namespace

void SolidColorItem::Describe(engine::Fields& fields) {
  SpriteBasedItem::Describe(fields);
  fields("GlowSpriteRenderer", GlowSpriteRenderer);
}

void SolidColorItem::Configure(const ItemDescription& description) { SetupItem(description.ItemType); }

void SolidColorItem::SetupItem(ItemType type) {
  StopOtherAnimations();
  GlowSpriteRenderer->SetEnabled(false);
  _currentMatchType = MatchType::None;
  if (!IsCube(type))
    return LogManager::Error(LogTags::SolidColorItem, "Cannot Initialize normal item with type: {0}",
                             Name(type));
  Paint(AsMatchType(type));
}

void SolidColorItem::Paint(MatchType color) {
  _currentMatchType = color;
  UpdateSprites(ItemType::None);
}

void SolidColorItem::UpdateSprites(ItemType specialItemType) {
  if (!IsColor(_currentMatchType)) return;
  _isHinted = specialItemType == ItemType::Rocket || specialItemType == ItemType::Bomb ||
              specialItemType == ItemType::DiscoBall;
  CurrentSpriteRenderer->Picture = PictureOf(_currentMatchType, specialItemType);
}

engine::Tween SolidColorItem::MoveToSpecialItem(Cell& target) {
  StopOtherAnimations();
  ChangeSorting(GetSorting().Above(FlightOrder));
  GlowSpriteRenderer->SetEnabled(true);
  GetSorting().Above(1).ApplyTo(GlowSpriteRenderer->Host());
  return _currentMoveToSpecialItemAnimation.MoveTo(*this, target);
}

void SolidColorItem::OnBeforeRemove() {
  SpriteBasedItem::OnBeforeRemove();
  _currentMoveToSpecialItemAnimation.ResetMe();
}

void SolidColorItem::PlayOnExplodeStartedAnimation() {
  ParticlePlayer* burst =
      ParticlePool::PlayParticle(&ParticlePool::SolidColorExplosion, Host().WorldPosition(), false);
  if (!burst) return;
  burst->SetColor(_currentMatchType);
  if (ToBeExplodedBy == ExplodeReason::Anvil) {
    burst->SetParticleCount(2);
    burst->HidePart("Smoke");
  }
  burst->Play();
}

// Returns null if the cube is in a bubble. The rocket then flies to the cell instead of following the cube.
Item* SolidColorItem::GetFireworksTarget() {
  const Cell* cell = CurrentCell();
  _wasInBubbleWhenFireworksTargeted = cell && cell->HasBubble;
  return _wasInBubbleWhenFireworksTargeted ? nullptr : this;
}

// If the cube was in a bubble when a fireworks rocket was sent to it, the rocket flies to that cell instead
// of following the cube. When the cube moves to another cell, the rocket will miss it, so other rockets may
// target the cube again.
void SolidColorItem::SetCurrentCell(Cell* cell) {
  if (cell != CurrentCell() && std::exchange(_wasInBubbleWhenFireworksTargeted, false))
    IncomingFireworksRocketCount() = 0;
  SpriteBasedItem::SetCurrentCell(cell);
}

FireworksPriority SolidColorItem::GetFireworksPriority() {
  const Cell* cell = CurrentCell();
  if (IncomingFireworksRocketCount() >= GetLayerCount() || !cell) return FireworksPriority::NA;
  const auto choose = [&](FireworksPriority plain, FireworksPriority hinted) {
    return _isHinted ? hinted : plain;
  };
  if (cell->HasBubble) return choose(FireworksPriority::P0, FireworksPriority::P0_Hinted);
  const auto* fireworks = FireworksController::Instance();
  if (fireworks && fireworks->IsUnderToy(*cell))
    return choose(FireworksPriority::P1, FireworksPriority::P1_Hinted);
  return FilledNewly ? FireworksPriority::NA : choose(FireworksPriority::P2, FireworksPriority::P2_Hinted);
}

}  // namespace game
