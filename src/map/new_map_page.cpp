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
#include "shell/config_service.h"
#include "ui/camera_sizer.h"

namespace game {
namespace {

const engine::Register<NewMapPage> registered{"NewMapPage"};

// Vertical offsets of the icons from the lower edge of the top bar and from the upper edge of the navigation
// bar.
constexpr float TopOffset = 0.1f, TabletTopOffset = -0.1f, BottomOffset = 0.22f;
// Heights of a column of three icons and of a chest, before they are scaled.
constexpr float IconColumnHeight = 7.28f, ChestHeight = 2.5f;
constexpr engine::Vec3 CoinOffset{0, 2.5f, 0};  // from the level button to the start of flying coins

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
  PlaceIcons(sizer);
  CoverScreenWithBackground();
  MapDisplayController->OnMapDisplaysChange();
  CoinAnimationStartPosition = LevelButton->Host().WorldPosition() + CoinOffset;
}

// Places the chests and the level button above the navigation bar, and the other icons below the top bar.
void NewMapPage::PlaceIcons(const CameraSizer& sizer) {
  const float scale = sizer.PanelScale(), screenTopY = CameraHelper->Height / 2;
  BottomContainer->SetScale(scale);
  BottomContainer->SetPosition({0, sizer.BottomPanelReach() + BottomOffset * scale - screenTopY, 0});
  // Shrinks the icons if there isn't enough height for three of them above a chest, for example on an
  // unfolded foldable phone.
  const float topOffset = CameraHelper->IsIpad ? TabletTopOffset : TopOffset;
  const float topBarY = screenTopY - sizer.TopPanelReach(),
              chestTopY = BottomContainer->Position().y + ChestHeight * scale;
  const float topScale = std::min(scale, (topBarY - chestTopY) / (IconColumnHeight - topOffset));
  TopContainer->SetScale(topScale);
  TopContainer->SetPosition({0, topBarY + topOffset * topScale, 0});
}

// Scales the background picture to cover the screen below the notch, and aligns their lower edges. On
// tablets, this crops the ceiling of the toy room instead of the toys on the floor.
void NewMapPage::CoverScreenWithBackground() {
  const engine::Vec2 size = BackgroundImage->DrawnSize();
  const float visibleHeight = CameraHelper->Height - ConfigService::GetScreenOffsetY();
  const float scale = std::max(CameraHelper->Width / size.x, visibleHeight / size.y);
  BackgroundImage->Host().SetScale(scale);
  BackgroundImage->Host().SetPosition(engine::Vec2(0, (size.y * scale - CameraHelper->Height) / 2));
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
  UpdateLevelButton();
}

// Updates the visible level button. After a win, it first shows the old level, so that the player can watch
// the button change.
void NewMapPage::UpdateLevelButton() {
  const bool hasNewWin = LevelBuilder::LastLevel->MovedToNextLevel;
  CurrentLevelButton().UpdateLevelButton(!hasNewWin);
}

// Shows or hides the league's button and the player's rank. The rank stays visible for a while after the end
// of the league.
void NewMapPage::PrepareChampionsLeagueDisplay() {
  const bool wasRunning = CLStageButton->Host().ActiveSelf();
  const bool isRunning = ChampionsLeagueHelper::IsRunning();
  const bool hasJoined = ChampionsLeagueHelper::IsInChampionsLeague();
  const bool showsRank = ChampionsLeagueHelper::ShouldShowRank();
  LevelButton->Host().SetActive(!isRunning);
  CLStageButton->Host().SetActive(isRunning);
  if (isRunning) CLStageButton->PrepareButton(ChampionsLeagueHelper::LevelNo(), *CurrentMapManager);
  LevelChest->SetActive(!showsRank);
  CLRankDisplay->Activate(showsRank, hasJoined);
  if (isRunning != wasRunning) UpdateLevelButton();
}

LevelButton& NewMapPage::CurrentLevelButton() const {
  return CLStageButton->Host().ActiveSelf() ? *CLStageButton : *LevelButton;
}

}  // namespace game
