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

// Mark on a cube: the special item that its group would create.
enum class Mark { None, Rocket, Bomb, DiscoBall };
constexpr std::string_view markSuffixes[] = {"", "_rocket", "_bomb", "_disco"};

Mark MarkFor(ItemType specialItemType) {
  switch (specialItemType) {
    case ItemType::Rocket:
      return Mark::Rocket;
    case ItemType::Bomb:
      return Mark::Bomb;
    case ItemType::DiscoBall:
      return Mark::DiscoBall;
    default:
      return Mark::None;
  }
}

// All pictures of cubes by colour and mark, such as "items/cube_red" and "items/cube_red_rocket". Looked up
// only once, because the marks change often.
struct CubePictures {
  CubePictures() {
    for (size_t color = 0; color < MatchTypeCount; ++color)
      for (size_t mark = 0; mark < std::size(markSuffixes); ++mark)
        All[color][mark] = engine::Picture("items/cube_" + std::string(PictureColor(MatchType(color))) +
                                           std::string(markSuffixes[mark]));
  }
  std::array<std::array<engine::Picture, std::size(markSuffixes)>, MatchTypeCount> All;
};

engine::Picture PictureOf(MatchType color, Mark mark) {
  static engine::PerRun<std::optional<CubePictures>> pictures;
  if (!*pictures) (*pictures).emplace();
  return (*pictures)->All[size_t(Index(color))][size_t(mark)];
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
  const Mark mark = MarkFor(specialItemType);
  _isHinted = mark != Mark::None;
  CurrentSpriteRenderer->Picture = PictureOf(_currentMatchType, mark);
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

// Cubes in bubbles come first, then cubes below a duck or another toy, then all others. Within each of these
// three kinds, cubes whose group would create a special item come last.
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
