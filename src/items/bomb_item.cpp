#include "items/bomb_item.h"

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "engine/fields.h"
#include "items/item_abilities.h"
#include "play/particle_pool.h"
#include "play/score_manager.h"
#include "ui/audio_manager.h"

namespace game {
namespace {

const engine::Register<BombItem> registered{"BombItem"};

// Delay of a bomb that was hit by another bomb, in seconds.
constexpr float ChainDelay = 0.1f;
// Time from the flash to the hits, and from the hits until pieces fall again, in seconds.
constexpr float BlastDelay = 0.1f, FallDelay = 0.05f;

}  // namespace

void BombItem::Describe(engine::Fields& fields) {
  SpecialItem::Describe(fields);
  fields("Particle", Particle);
}

void BombItem::AfterPoolInit() {
  SpecialItem::AfterPoolInit();
  _explodeDelay = 0;
  Particle->SetActive(false);  // the fuse starts to burn when the bomb enters a cell
}

void BombItem::OnCellChanged() {
  SpecialItem::OnCellChanged();
  Particle->SetActive(IsActive);
}

void BombItem::OnCellItemExploded() { Particle->SetActive(true); }

void BombItem::ChangeSorting(Sorting sorting) {
  SpecialItem::ChangeSorting(sorting);
  GetSorting().Above(1).ApplyTo(*Particle);
}

CellList BombItem::GetNeigbours(int size) const {
  const Cell& center = *CurrentCell();
  CellList cells;
  for (int x = center.X - size; x <= center.X + size; ++x)
    for (int y = center.Y - size; y <= center.Y + size; ++y)
      if (Cell* cell = center.CurrentGrid->At(x, y)) cells.push_back(cell);
  return cells;
}

void BombItem::PlayExplodeParticle() {
  ParticlePool::PlayParticle(&ParticlePool::BombExplodeParticle, Host().WorldPosition());
}

engine::Routine BombItem::ExplodeCells() {
  AudioManager::Play(AudioTag::ItemSpecialBomb, PlayMode::Frame);
  const CellList cells = GetNeigbours(1);
  if (_explodeDelay > 0) co_await engine::Seconds(_explodeDelay);
  PlayExplodeParticle();
  co_await engine::Seconds(BlastDelay);
  const std::vector<engine::Hold> fallBlockers = Blast(cells);  // keep the cells empty until the end
  co_await engine::Seconds(FallDelay);
}

std::vector<engine::Hold> BombItem::Blast(const CellList& cells) {
  std::vector<engine::Hold> fallBlockers;
  // Pieces that a bomb hits at least twice. If the blast reaches only one of their cells, the second hit
  // follows at the end. Pointers are safe here: pieces that are removed exist until the end of the frame.
  std::vector<ICanExplodeAtLeast2*> robustItems;
  ScoreGained = 0;
  for (Cell* cell : cells) {
    fallBlockers.push_back(cell->RejectsFallInside());
    Item* item = cell->HasItem() && !cell->HasCellItem() ? cell->CurrentItem() : nullptr;
    if (auto* bomb = dynamic_cast<BombItem*>(item)) bomb->_explodeDelay = ChainDelay;
    auto* robust = dynamic_cast<ICanExplodeAtLeast2*>(item);
    Hit(cell);
    if (!robust || !cell->HasItem()) continue;
    robust->MarkShouldExplodeAtLeast2();
    robustItems.push_back(robust);
  }
  for (ICanExplodeAtLeast2* item : robustItems) item->CheckIfExtraExplodeNeeded();
  ScoreManager::RaiseScore(GetScore() + ScoreGained);
  return fallBlockers;
}

}  // namespace game
