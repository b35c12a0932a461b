#include "play/bottom_panel.h"

#include "board/level_builder.h"
#include "engine/node.h"

namespace game {
namespace {

const engine::Register<BottomPanel> registered{"BottomPanel"};

constexpr int HighBoard = 9;
constexpr float Rise = 0.05f;

}  // namespace

void BottomPanel::OnStart() { BottomDefaultPosition = Host().WorldPosition(); }

void BottomPanel::ChangeBottomPanlePosition(engine::Vec3 position) {
  const auto* builder = LevelBuilder::Instance();
  const int rows = builder ? builder->GetCurrentLevelBorderHeight() : 0;
  const bool leavesRoom = rows > 0 && rows < HighBoard;
  Host().SetWorldPosition(position + engine::Vec3(0, leavesRoom ? Rise : 0, 0));
}

}  // namespace game
