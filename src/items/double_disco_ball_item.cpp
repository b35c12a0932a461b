#include "items/double_disco_ball_item.h"

#include "board/cell.h"
#include "board/grid_extensions.h"
#include "engine/animator.h"
#include "engine/fields.h"
#include "engine/mesh.h"
#include "engine/visual_tweens.h"
#include "play/score_manager.h"
#include "ui/audio_manager.h"

namespace game {
using engine::Seconds;

namespace {

const engine::Register<DoubleDiscoBallItem> registered{"DoubleDiscoBallItem"};

constexpr float ChargeSeconds = 2.3f;  // until the disco balls burst
constexpr float RingInterval = 0.11f;
constexpr float BrightenSeconds = 1.7f;  // until the hole in the dark overlay is larger than the screen

// Builds an overlay with a round hole of radius 1 and a soft edge. The overlay is large enough to cover the
// screen wherever the hole is on the board.
void MakeSheetWithHole(engine::Mesh& mesh) {
  constexpr int corners = 48;
  constexpr struct {
    float Radius, Alpha;
  } circles[] = {{1, 0}, {1.7f, 0.75f}, {2.6f, 1}, {40, 1}};
  constexpr int count = int(std::size(circles));
  for (int i = 0; i < corners; ++i) {
    const float angle = 2 * engine::Pi * float(i) / corners;
    for (const auto& circle : circles)
      mesh.Points.push_back({engine::Vec2(std::cos(angle), std::sin(angle)) * circle.Radius,
                             engine::White.WithAlpha(circle.Alpha)});
    for (int ring = 0; ring + 1 < count; ++ring) {
      const int current = i * count + ring, next = (i + 1) % corners * count + ring;
      mesh.Triangles.insert(mesh.Triangles.end(), {current, current + 1, next, next, current + 1, next + 1});
    }
  }
}

}  // namespace

void DoubleDiscoBallItem::Describe(engine::Fields& fields) {
  SpecialItem::Describe(fields);
  fields("BackgroundSprite", BackgroundSprite);
}

void DoubleDiscoBallItem::OnCreated() { MakeSheetWithHole(*BackgroundSprite); }

engine::Routine DoubleDiscoBallItem::ExplodeCells() {
  AudioManager::Play(AudioTag::ComboDiscoDisco, PlayMode::Frame);
  const CellRings rings = GetCircles(*CurrentCell()->CurrentGrid, *CurrentCell());
  engine::FadeTo(*BackgroundSprite, 0.6f, 0.35f);
  co_await Seconds(ChargeSeconds);

  CurrentAnimator->Play("Burst");
  engine::ScaleTo(BackgroundSprite->Host(), 16, BrightenSeconds).SetEase(engine::Ease::InQuad);
  for (const std::vector<Cell*>& ring : rings) {
    co_await Seconds(RingInterval);
    HitRing(ring);
  }
  co_await Seconds(RingInterval);
  ScoreManager::RaiseScore(ScoreGained);
  AcceptFallsInGroup();
}

// Hits all cells of a ring. Other special items are removed without exploding.
void DoubleDiscoBallItem::HitRing(const std::vector<Cell*>& ring) {
  for (Cell* cell : ring) {
    const engine::Ref<Item> item = cell->HasItem() ? cell->CurrentItem() : nullptr;
    auto* special = item && item->IsSpecialItem() ? static_cast<SpecialItem*>(item.Get()) : nullptr;
    if (special) special->SpecialItemCanOnlyExplodeSelf = true;
    Hit(cell);
    if (special) special->SpecialItemCanOnlyExplodeSelf = false;  // it survives if something covers its cell
  }
}

void DoubleDiscoBallItem::AfterExplosion() {
  // Brightens the sides of wide windows, which the hole in the overlay doesn't reach in time.
  engine::FadeTo(*BackgroundSprite, 0, 0.15f).SetDelay(0.35f);
  StartRoutine(RemoveLater(0.5f));
}

}  // namespace game
