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

// Returns the smallest camera height at which the board fits between the panels. The board is square, and the
// panels grow with the camera's width.
float CameraSizer::MinHeightForBoard() const {
  const float banner = ConfigService::BannerHeight, below = ConfigService::BottomOffsetYFactor;
  const float uncovered = 1 - ConfigService::ScreenOffsetYFactor - below / 2 - (banner > 0 ? below : 0);
  const float panels = HeightOfTopPanel + HeightOfBottomPanel, board = DesiredWidth + banner;
  const float largest = (board + panels * MaxPanelScale) / uncovered;
  const float left = uncovered - panels * CurrentMainCamera->Aspect() / DesiredWidth;
  return left > 0 ? std::min(board / left, largest) : largest;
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

bool CameraSizer::IsTablet(float aspect) { return aspect > 0.66766667f; }

float CameraSizer::RequiredHeight(float aspect, float width, float heightOfPanels) {
  const float free = (IsTablet(aspect) ? TabletMargin : Margin) * width / DesignWidth;
  const float uncovered = 1 - ConfigService::ScreenOffsetYFactor - ConfigService::BottomOffsetYFactor / 2;
  return std::max((free + heightOfPanels + width) / uncovered, width / aspect);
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
  float spaceTop = screen.Top.y - HeightOfTopPanel / 2,
        spaceBottom = screen.Bottom.y + HeightOfBottomPanel / 2;
  if (TopPanel) {
    spaceTop = screen.Top.y - TopPanelReach();
    place(*TopPanel, spaceTop + HeightOfTopPanel * scale / 2);
  }
  if (BottomPanel) {
    spaceBottom = screen.Bottom.y + BottomPanelReach();
    place(*BottomPanel, spaceBottom - HeightOfBottomPanel * scale / 2);
  }
  if (CenterPanel) CenterPanel->SetWorldPosition({0, (spaceTop + spaceBottom) / 2, 0});
}

void CameraSizer::WidenBackgrounds() {
  const float widthFactor = CurrentMainCamera->Width() / DesiredWidth / PanelScale();
  for (auto& ground : Grounds) ground->Size.x *= widthFactor / _backgroundScale;
  _backgroundScale = widthFactor;
}

void CameraSizer::UpdateCameraHelper() const {
  const engine::Camera& camera = *CurrentMainCamera;
  const auto point = [&](float x, float y) { return engine::Vec3(camera.PointAt({x, y}), 0); };
  CameraMetrics& metrics = *CameraHelper;
  metrics.CurrentCamera = CurrentMainCamera;
  metrics.Aspect = camera.Aspect();
  metrics.OrtographicSize = camera.HalfHeight;
  metrics.Width = camera.Width();
  metrics.Height = camera.Height();
  metrics.Left = point(0, 0.5f);
  metrics.Right = point(1, 0.5f);
  metrics.Top = point(0.5f, 1);
  metrics.Center = point(0.5f, 0.5f);
  metrics.Bottom = point(0.5f, 0);
  metrics.IsIpad = IsTablet(metrics.Aspect);
  metrics.IsIphone4 = metrics.Aspect > 0.665f;
  metrics.IsShorterThan16x9 = metrics.Aspect > 0.5635f;
  metrics.IsLongerThan16x9 = metrics.Aspect < 0.5622f;
}

}  // namespace game
