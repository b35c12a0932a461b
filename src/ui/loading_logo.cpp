#include "ui/loading_logo.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<LoadingLogo> registered{"LoadingLogo"};

constexpr float PictureWidth = 7, PictureHeight = 112.0f / 9;
constexpr float LogoY = 3.55f;           // in the picture
constexpr float MinEdgeDistance = 1.1f;  // from the logo's middle to the upper edge of the screen

}  // namespace

void LoadingLogo::Describe(engine::Fields& fields) { fields("Logo", Logo); }

void LoadingLogo::OnFrame() {
  if (engine::Camera::WindowSize() != _screen) FitToScreen();
}

void LoadingLogo::FitToScreen() {
  _screen = engine::Camera::WindowSize();
  const engine::Camera& camera = *Host().GetInParents<engine::Camera>();
  const float scaleX = camera.Width() / PictureWidth, scaleY = camera.Height() / PictureHeight;
  const float scale = std::max(scaleX, scaleY), logoScale = std::min(scaleX, scaleY) / scale;
  Host().SetScale(scale);
  Logo->SetScale(logoScale);
  // The wider the window is, the more of the picture's upper part is cut off.
  const float upperEdge = camera.Height() / scale / 2;
  Logo->SetPosition({0, std::min(LogoY, upperEdge - MinEdgeDistance * logoScale), 0});
}

}  // namespace game
