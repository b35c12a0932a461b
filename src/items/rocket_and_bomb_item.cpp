#include "items/rocket_and_bomb_item.h"

#include <algorithm>

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "engine/fields.h"
#include "items/rocket_flight.h"
#include "play/particle_pool.h"
#include "play/score_manager.h"
#include "ui/audio_manager.h"

namespace game {

namespace {

const engine::Register<RocketAndBombItem> registered{"RocketAndBombItem"};

constexpr float SpinSeconds = 1.07f;  // the combo spins before it explodes
constexpr float LaunchDelay = 0.05f;  // from the explosion to the launch of the rocket heads

}  // namespace

void RocketAndBombItem::Describe(engine::Fields& fields) {
  SpecialItem::Describe(fields);
  fields("HeadsUp", HeadsUp);
  fields("HeadsDown", HeadsDown);
  fields("HeadsLeft", HeadsLeft);
  fields("HeadsRight", HeadsRight);
}

engine::Routine RocketAndBombItem::ExplodeCells() {
  AudioManager::Play(AudioTag::ComboRocketBombSpin, PlayMode::Frame);
  const Cell& start = *CurrentCell();
  const TessaryGrid& grid = *start.CurrentGrid;
  std::vector<engine::Hold> fallBlockers;
  for (Cell* cell : grid.WalkOnAll())
    if (std::abs(cell->X - start.X) <= 1) fallBlockers.push_back(cell->RejectsFallInside());
  co_await engine::Seconds(SpinSeconds);
  ParticlePool::PlayParticle(&ParticlePool::RocketAndBombParticle, start.GetFrozenPosition());
  AudioManager::Play(AudioTag::ComboRocketBombExplode, PlayMode::Frame);
  co_await engine::Seconds(LaunchDelay);

  RocketFlight flight(grid, RocketFlight::ExplodeTime);
  for (int i = 0; i < 3; ++i) {
    const int x = start.X + i - 1, y = start.Y + i - 1;
    flight.Launch(*HeadsUp[size_t(i)], x, start.Y, Direction::Up);
    flight.Launch(*HeadsDown[size_t(i)], x, start.Y, Direction::Down);
    flight.Launch(*HeadsLeft[size_t(i)], start.X, y, Direction::Left);
    flight.Launch(*HeadsRight[size_t(i)], start.X, y, Direction::Right);
  }
  for (int step = 0; step <= std::max(grid.Width, grid.Height); ++step) {
    co_await flight.WaitForStep(step);
    for (Cell* cell : flight.CellsAt(step)) Hit(cell);
  }
  AcceptFallsInGroup();
  ScoreManager::RaiseScore(ScoreGained);
}

void RocketAndBombItem::AfterExplosion() { StartRoutine(RemoveLater(1)); }

}  // namespace game
