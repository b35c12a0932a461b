#include "items/horizontal_rocket_item.h"

#include "board/cell.h"
#include "board/tessary_grid.h"
#include "engine/fields.h"
#include "items/rocket_flight.h"
#include "play/score_manager.h"
#include "ui/audio_manager.h"

namespace game {

static const engine::Register<HorizontalRocketItem> registered{"HorizontalRocketItem"};

void HorizontalRocketItem::Describe(engine::Fields& fields) {
  SpecialItem::Describe(fields);
  fields("Head1", Head1);
  fields("Head2", Head2);
}

void HorizontalRocketItem::OnCreated() {
  _head1Position = Head1->Position();
  _head2Position = Head2->Position();
}

void HorizontalRocketItem::AfterPoolInit() {
  SpecialItem::AfterPoolInit();
  Head1->SetPosition(_head1Position);
  Head2->SetPosition(_head2Position);
  _shouldBlockFalls = true;
}

// Also runs the explosion of the vertical rocket, which derives from this class.
engine::Routine HorizontalRocketItem::ExplodeCells() {
  AudioManager::Play(AudioTag::ItemSpecialRocket, PlayMode::Frame);
  const Cell& start = *CurrentCell();
  std::vector<engine::Hold> fallBlockers;
  for (Cell* cell : start.CurrentGrid->WalkOnAll())
    if (IsVertical() ? cell->X == start.X : cell->Y == start.Y)
      fallBlockers.push_back(cell->RejectsFallInside());

  const float secondsToFirstCell = engine::Length(_head2Position) * RocketFlight::ExplodeTime;
  RocketFlight flight(*start.CurrentGrid, secondsToFirstCell);
  flight.Launch(*Head1, start.X, start.Y, IsVertical() ? Direction::Down : Direction::Left);
  flight.Launch(*Head2, start.X, start.Y, IsVertical() ? Direction::Up : Direction::Right);
  for (int step = 0; step <= flight.LastStep(); ++step) {
    co_await flight.WaitForStep(step);
    for (Cell* cell : flight.CellsAt(step)) Hit(cell);
  }
  ScoreManager::RaiseScore(ScoreGained);
}

void HorizontalRocketItem::AfterExplosion() { StartRoutine(RemoveLater(1)); }

}  // namespace game
