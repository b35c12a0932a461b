#include "ui/loading_logo.h"

#include <algorithm>

#include "engine/camera.h"
#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<LoadingLogo> registered{"LoadingLogo"};

constexpr float PictureWidth = 7, PictureHeight = 112.0f / 9;

}  // namespace

void LoadingLogo::Describe(engine::Fields& fields) { fields("Logo", Logo); }

void LoadingLogo::OnFrame() {
  if (engine::Camera::WindowSize() != _screen) FitToScreen();
}

void LoadingLogo::FitToScreen() {
  _screen = engine::Camera::WindowSize();
  const engine::Camera& camera = *Host().GetInParents<engine::Camera>();
  const float scaleX = camera.Width() / PictureWidth, scaleY = camera.Height() / PictureHeight;
  Host().SetScale(std::max(scaleX, scaleY));
  Logo->SetScale(std::min(scaleX, scaleY) / std::max(scaleX, scaleY));
}

}  // namespace game
