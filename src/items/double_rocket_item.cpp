#include "items/double_rocket_item.h"

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "engine/fields.h"
#include "items/rocket_flight.h"
#include "play/particle_pool.h"
#include "play/score_manager.h"
#include "ui/audio_manager.h"

namespace game {

namespace {

const engine::Register<DoubleRocketItem> registered{"DoubleRocketItem"};

constexpr float LaunchDelay = 0.4f;

}  // namespace

void DoubleRocketItem::Describe(engine::Fields& fields) {
  SpecialItem::Describe(fields);
  fields("HeadUp", HeadUp);
  fields("HeadDown", HeadDown);
  fields("HeadLeft", HeadLeft);
  fields("HeadRight", HeadRight);
}

void DoubleRocketItem::OnExplodeSelf() {
  ParticlePool::PlayParticle(&ParticlePool::ComboCreationParticle, Host().WorldPosition());
}

engine::Routine DoubleRocketItem::ExplodeCells() {
  const Cell& start = *CurrentCell();
  co_await engine::Seconds(LaunchDelay);
  AudioManager::Play(AudioTag::ComboRocketRocket, PlayMode::Frame);
  const float secondsToFirstCell = HeadRight->Position().x * RocketFlight::ExplodeTime;
  RocketFlight flight(*start.CurrentGrid, secondsToFirstCell);
  flight.Launch(*HeadUp, start.X, start.Y, Direction::Up);
  flight.Launch(*HeadDown, start.X, start.Y, Direction::Down);
  flight.Launch(*HeadLeft, start.X, start.Y, Direction::Left);
  flight.Launch(*HeadRight, start.X, start.Y, Direction::Right);
  for (int step = 0; step <= flight.LastStep(); ++step) {
    co_await flight.WaitForStep(step);
    for (Cell* cell : flight.CellsAt(step)) Hit(cell);
  }
  AcceptFallsInGroup();
  ScoreManager::RaiseScore(ScoreGained);
}

void DoubleRocketItem::AfterExplosion() { StartRoutine(RemoveLater(1)); }

}  // namespace game
