#include "ui/camera_sizer.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/fields.h"
#include "engine/sprite.h"
#include "shell/camera_helper.h"
#include "shell/config_service.h"
#include "ui/dialog_manager.h"

namespace game {
namespace {

const engine::Register<CameraSizer> registered{"CameraSizer"};

constexpr float DesignWidth = 7;                     // scene width for which the margins were chosen
constexpr float Margin = 0.5f, TabletMargin = 1.5f;  // total space above and below the board

// Aspect ratios (width divided by height) that tell the kinds of screens apart. The iPhone 4 has exactly 2:3,
// and tablets are wider than that. Usual phones have 9:16 = 0.5625.
constexpr float TabletAspect = 0.66766667f, Iphone4Aspect = 0.665f;
constexpr float MaxAspectOf16x9 = 0.5635f, MinAspectOf16x9 = 0.5622f;

// Scales the background to cover the screen. Moves it up by the height of the banner, because the lower panel
// moves up, too.
void Cover(engine::Sprite& background, const engine::Camera& camera) {
  const engine::Vec2 size = background.DrawnSize();
  background.Host().SetScale(std::max(camera.Width() / size.x, camera.Height() / size.y));
  background.Host().SetPosition(engine::Vec2(0, float(ConfigService::BannerHeight)));
}

}  // namespace

void CameraSizer::Describe(engine::Fields& fields) {
  fields("DesiredWidth", DesiredWidth);
  fields("HeightOfTopPanel", HeightOfTopPanel);
  fields("HeightOfBottomPanel", HeightOfBottomPanel);
  fields("CurrentMainCamera", CurrentMainCamera);
  fields("TopPanel", TopPanel);
  fields("CenterPanel", CenterPanel);
  fields("BottomPanel", BottomPanel);
  fields("Grounds", Grounds);
  fields("CurrentBackgroundSpriteRenderer", CurrentBackgroundSpriteRenderer);
}

void CameraSizer::OnCreated() {
  if (!CurrentMainCamera) CurrentMainCamera = Host().Get<engine::Camera>();
  SetCameraSize();
}

void CameraSizer::OnFrame() {
  if (engine::Camera::WindowSize() == _screen) return;
  SetCameraSize();
  if (DialogManager* dialogs = DialogManager::Instance()) dialogs->RescaleDialogs();
  Resized();
}

void CameraSizer::SetCameraSize() {
  engine::Camera& camera = *CurrentMainCamera;
  _screen = engine::Camera::WindowSize();
  const float reservedHeight = HeightOfTopPanel + HeightOfBottomPanel + ConfigService::BannerHeight;
  camera.HalfHeight =
      std::max(RequiredHeight(camera.Aspect(), DesiredWidth, reservedHeight), MinHeightForBoard()) / 2;
  if (CurrentBackgroundSpriteRenderer) Cover(*CurrentBackgroundSpriteRenderer, camera);
  UpdateCameraHelper();
  PlacePanels();
  WidenBackgrounds();
}

float CameraSizer::PanelScale() const {
  return std::min(CurrentMainCamera->Width() / DesiredWidth, MaxPanelScale);
}

// Returns the smallest camera height at which the board fits between the panels. The board is square. The
// panels grow with the camera's width, but at most to MaxPanelScale.
float CameraSizer::MinHeightForBoard() const {
  const float banner = ConfigService::BannerHeight;
  const float boardAndBanner = DesiredWidth + banner, panels = HeightOfTopPanel + HeightOfBottomPanel;
  // The following are shares of the camera's height. Some space stays free below the bottom panel and, if
  // there is a banner, also below the banner (see BottomPanelReach).
  const float bottomOffset = ConfigService::BottomOffsetYFactor;
  const float belowPanel = bottomOffset / 2, belowBanner = banner > 0 ? bottomOffset : 0;
  const float usableShare = 1 - ConfigService::ScreenOffsetYFactor - belowPanel - belowBanner;
  const float growingPanelsShare = panels * CurrentMainCamera->Aspect() / DesiredWidth;
  const float boardShare = usableShare - growingPanelsShare;
  const float heightWithLargestPanels = (boardAndBanner + panels * MaxPanelScale) / usableShare;
  if (boardShare <= 0) return heightWithLargestPanels;  // growing panels leave no room for the board
  return std::min(boardAndBanner / boardShare, heightWithLargestPanels);
}

float CameraSizer::TopPanelReach() const {
  return HeightOfTopPanel * PanelScale() + ConfigService::GetScreenOffsetY();
}

float CameraSizer::BottomPanelReach() const {
  const float banner = ConfigService::BannerHeight;
  return HeightOfBottomPanel * PanelScale() + ConfigService::GetHalfBottomOffsetY() +
         (banner > 0 ? banner + ConfigService::GetBottomOffsetY() : 0);
}

float CameraSizer::SpaceAboveBoard() const {
  const float space = CurrentMainCamera->Height() - TopPanelReach() - BottomPanelReach();
  return TopPanelReach() + (space - DesiredWidth) / 2;
}

bool CameraSizer::IsTablet(float aspect) { return aspect > TabletAspect; }

float CameraSizer::RequiredHeight(float aspect, float width, float heightOfPanels) {
  const float margin = (IsTablet(aspect) ? TabletMargin : Margin) * width / DesignWidth;
  const float usableShare = 1 - ConfigService::ScreenOffsetYFactor - ConfigService::BottomOffsetYFactor / 2;
  const float board = width;  // the board is square
  return std::max((margin + heightOfPanels + board) / usableShare, width / aspect);
}

void CameraSizer::PlacePanels() const {
  const CameraMetrics& screen = *CameraHelper;
  const float scale = PanelScale();
  const auto place = [&](engine::Node& panel, float y) {
    panel.SetScale(scale);
    panel.SetRotation({0, 0, 0});
    panel.SetWorldPosition({screen.Top.x, y, panel.WorldPosition().z});
  };
  // Upper and lower limit of the area between the panels. If a panel is missing, half of its height is left
  // free.
  float centerTop = screen.Top.y - HeightOfTopPanel / 2,
        centerBottom = screen.Bottom.y + HeightOfBottomPanel / 2;
  if (TopPanel) {
    centerTop = screen.Top.y - TopPanelReach();
    place(*TopPanel, centerTop + HeightOfTopPanel * scale / 2);
  }
  if (BottomPanel) {
    centerBottom = screen.Bottom.y + BottomPanelReach();
    place(*BottomPanel, centerBottom - HeightOfBottomPanel * scale / 2);
  }
  if (CenterPanel) CenterPanel->SetWorldPosition({0, (centerTop + centerBottom) / 2, 0});
}

void CameraSizer::WidenBackgrounds() {
  const float widthFactor = CurrentMainCamera->Width() / DesiredWidth / PanelScale();
  for (auto& ground : Grounds) ground->Size.x *= widthFactor / _backgroundScale;
  _backgroundScale = widthFactor;
}

void CameraSizer::UpdateCameraHelper() const {
  const engine::Camera& camera = *CurrentMainCamera;
  const auto pointAt = [&](float x, float y) { return engine::Vec3(camera.PointAt({x, y}), 0); };
  CameraMetrics& metrics = *CameraHelper;
  metrics.CurrentCamera = CurrentMainCamera;
  metrics.Aspect = camera.Aspect();
  metrics.OrtographicSize = camera.HalfHeight;
  metrics.Width = camera.Width();
  metrics.Height = camera.Height();
  metrics.Left = pointAt(0, 0.5f);
  metrics.Right = pointAt(1, 0.5f);
  metrics.Top = pointAt(0.5f, 1);
  metrics.Center = pointAt(0.5f, 0.5f);
  metrics.Bottom = pointAt(0.5f, 0);
  metrics.IsIpad = IsTablet(metrics.Aspect);
  metrics.IsIphone4 = metrics.Aspect > Iphone4Aspect;
  metrics.IsShorterThan16x9 = metrics.Aspect > MaxAspectOf16x9;
  metrics.IsLongerThan16x9 = metrics.Aspect < MinAspectOf16x9;
}

}  // namespace game
