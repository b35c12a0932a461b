// Skipping the celebration after a win: the "tap to skip" text and its touch area.
#include <algorithm>

#include "board/level.h"
#include "board/level_builder.h"
#include "data/keys.h"
#include "data/simple_db_property_dao.h"
#include "engine/collider.h"
#include "engine/format.h"
#include "engine/label.h"
#include "engine/node.h"
#include "shell/camera_helper.h"
#include "ui/camera_sizer.h"

namespace game {
namespace {

// Returns the height of the "tap to skip" text relative to the middle of the board. `edgeOfPanel`: upper edge
// of the bottom panel.
float TapToSkipHeight(int rows, float edgeOfPanel) {
  // Fixed heights for tall boards on short screens.
  if (rows == 9 && CameraHelper->IsIpad) return -5.03f;
  if (rows == 8 && CameraHelper->IsIpad) return -5.44f;
  if (rows == 9 && CameraHelper->IsIphone4) return -4.86f;
  const float edgeOfBoard = -float(rows) / 2;
  return (edgeOfPanel + edgeOfBoard) / 2 + 0.27f;
}

}  // namespace

// Hides the text and disables the touch area. The level enables both after a win.
void LevelBuilder::PrepareTapToSkip() {
  if (TapToSkipText) TapToSkipText->SetEnabled(false);
  if (TapToSkipCollider) TapToSkipCollider->SetEnabled(false);
  _currentTapToSkipCount = NumberOrZero(SimpleDbPropertyDao::Instance()->FindValueByKey(TapToSkipKey));
}

// Adds 1 to the stored number of scenes in which the "tap to skip" text has been shown.
void LevelBuilder::IncreaseTapToSkipCount() {
  SimpleDbPropertyDao::Instance()->UpdateOrCreateValueByKey(TapToSkipKey,
                                                            std::to_string(_currentTapToSkipCount + 1));
}

void LevelBuilder::TapToSkip() {
  if (Level* level = CurrentLevel()) level->SkipWinAnimations();
}

// Places the "tap to skip" text and its touch area. The touch area is the screen below the top panel. The
// text is halfway between the board and the bottom panel or, for tall boards on short screens, at a fixed
// height. The text never covers the bottom panel.
void LevelBuilder::PlaceTapToSkip() {
  if (!CurrentCameraSizer || !TapToSkipCollider || !TapToSkipText) return;
  const CameraSizer& sizer = *CurrentCameraSizer;
  const CameraMetrics& camera = *CameraHelper;
  const float middle = Host().WorldPosition().y;  // of the board
  TapToSkipCollider->Size = {camera.Width, camera.Height};
  TapToSkipCollider->Offset = {0, -sizer.TopPanelReach() - middle};

  constexpr float distanceFromPanel = 0.45f;
  const float edgeOfPanel = camera.Bottom.y + sizer.BottomPanelReach() - middle;
  const float height = TapToSkipHeight(BoardHeight(*_currentLevelMetaData), edgeOfPanel);
  engine::Node& textNode = TapToSkipText->Host();
  textNode.SetPosition(
      engine::Vec2(textNode.Position().x, std::max(height, edgeOfPanel + distanceFromPanel)));
}

}  // namespace game
