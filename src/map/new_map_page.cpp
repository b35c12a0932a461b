#include "map/new_map_page.h"

#include <algorithm>
#include <utility>

#include "board/level_builder.h"
#include "engine/fields.h"
#include "engine/format.h"
#include "engine/sprite.h"
#include "league/champions_league_helper.h"
#include "league/cl_rank_display.h"
#include "league/cl_stage_button.h"
#include "map/level_button.h"
#include "map/map_display_controller.h"
#include "map/map_manager.h"
#include "map/new_map_animation_controller.h"
#include "shell/camera_helper.h"
#include "ui/camera_sizer.h"

namespace game {
namespace {

const engine::Register<NewMapPage> registered{"NewMapPage"};

// Vertical offsets of the icons from the lower edge of the top bar and from the upper edge of the navigation
// bar.
constexpr float TopOffset = 0.1f, TabletTopOffset = -0.1f, BottomOffset = 0.22f;
// Heights of a column of three icons and of a chest, before they are scaled.
constexpr float IconColumnHeight = 7.28f, ChestHeight = 2.5f;

}  // namespace

void NewMapPage::Describe(engine::Fields& fields) {
  fields("CurrentMapManager", CurrentMapManager);
  fields("BackgroundImage", BackgroundImage);
  fields("LevelButton", LevelButton);
  fields("LevelChest", LevelChest);
  fields("CLStageButton", CLStageButton);
  fields("CLRankDisplay", CLRankDisplay);
  fields("MapDisplayController", MapDisplayController);
  fields("TopContainer", TopContainer);
  fields("BottomContainer", BottomContainer);
}

void NewMapPage::FitToScreen(const CameraSizer& sizer) {
  const CameraMetrics& screen = *CameraHelper;
  const float scale = sizer.PanelScale(), edge = screen.OrtographicSize;
  const float top = screen.IsIpad ? TabletTopOffset : TopOffset;
  BottomContainer->SetScale(scale);
  BottomContainer->SetPosition({0, sizer.BottomPanelReach() + BottomOffset * scale - edge, 0});
  // Shrinks the icons if there isn't enough height for three of them above a chest, for example on an
  // unfolded foldable phone.
  const float topBarY = edge - sizer.TopPanelReach(),
              chestTopY = BottomContainer->Position().y + ChestHeight * scale;
  const float topScale = std::min(scale, (topBarY - chestTopY) / (IconColumnHeight - top));
  TopContainer->SetScale(topScale);
  TopContainer->SetPosition({0, topBarY + top * topScale, 0});
  const engine::Vec2 picture = BackgroundImage->DrawnSize();
  const float cover = std::max(screen.Width / picture.x, screen.Height / picture.y);
  BackgroundImage->Host().SetScale(cover);
  // Aligns the background picture with the lower edge of the screen. On tablets, this crops the ceiling of
  // the toy room instead of the toys on the floor.
  BackgroundImage->Host().SetPosition(engine::Vec2(0, (picture.y * cover - screen.Height) / 2));
  MapDisplayController->OnMapDisplaysChange();
  CoinAnimationStartPosition = LevelButton->Host().WorldPosition() + engine::Vec3(0, 2.5f, 0);
}

void NewMapPage::LoadMapAsset(int id, std::function<void()> onMapAssetLoaded) {
  BackgroundImage->Picture = engine::Picture(engine::Format("backgrounds/map_{0:000}", id));
  IsReady = false;
  StartRoutine(WaitForPicture(std::move(onMapAssetLoaded)));
}

// Waits until the picture is loaded. Pictures are loaded when they are first drawn, so this one is ready at
// the end of the frame.
engine::Routine NewMapPage::WaitForPicture(std::function<void()> onMapAssetLoaded) {
  co_await engine::EndOfFrame();
  IsReady = true;
  if (onMapAssetLoaded) onMapAssetLoaded();
}

void NewMapPage::OnPause(bool paused) {
  if (!paused) PrepareMapDisplays();
}

void NewMapPage::PrepareMapDisplays() {
  MapDisplayController->PrepareAll();
  if (CurrentMapManager->CurrentNewMapAnimationController->AnimationFlowInProgress) return;
  PrepareChampionsLeagueDisplay();
  // Shows the old level on the button after a win, so that the player can watch the button change.
  CurrentLevelButton().UpdateLevelButton(!LevelBuilder::LastLevel->MovedToNextLevel);
}

// Shows or hides the league's button and the player's rank. The rank stays visible for a while after the end
// of the league.
void NewMapPage::PrepareChampionsLeagueDisplay() {
  const bool wasRunning = CLStageButton->Host().ActiveSelf();
  const bool isRunning = ChampionsLeagueHelper::IsRunning(),
             hasJoined = ChampionsLeagueHelper::IsInChampionsLeague();
  const bool showsRank = ChampionsLeagueHelper::ShouldShowRank();
  LevelButton->Host().SetActive(!isRunning);
  CLStageButton->Host().SetActive(isRunning);
  if (isRunning) CLStageButton->PrepareButton(ChampionsLeagueHelper::LevelNo(), *CurrentMapManager);
  LevelChest->SetActive(!showsRank);
  CLRankDisplay->Activate(showsRank, hasJoined);
  if (isRunning != wasRunning)
    CurrentLevelButton().UpdateLevelButton(!LevelBuilder::LastLevel->MovedToNextLevel);
}

LevelButton& NewMapPage::CurrentLevelButton() const {
  return CLStageButton->Host().ActiveSelf() ? *CLStageButton : *LevelButton;
}

}  // namespace game
