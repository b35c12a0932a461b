#include "shell/config_service.h"

#include "engine/camera.h"
#include "engine/fields.h"

namespace game {
namespace {

const engine::Register<UIAdjustPresenter> registered{"UIAdjustPresenter"};

float ScreenHeight() {
  const auto cameras = engine::Camera::FromBackToFront();
  return cameras.empty() ? 0 : cameras.front()->Height();
}

void Move(const std::vector<engine::Link<engine::Node>>& nodes, float offsetY) {
  for (const auto& node : nodes)
    if (node) node->SetWorldPosition(node->WorldPosition() + engine::Vec3(0, offsetY, 0));
}

}  // namespace

float ConfigService::GetScreenOffsetY() { return ScreenOffsetYFactor * ScreenHeight(); }
float ConfigService::GetBottomOffsetY() { return BottomOffsetYFactor * ScreenHeight(); }

void UIAdjustPresenter::Describe(engine::Fields& fields) {
  fields("TopTsfms", TopTsfms);
  fields("BottomTsfms", BottomTsfms);
}

void UIAdjustPresenter::OnStart() {
  Move(TopTsfms, -ConfigService::GetScreenOffsetY());
  Move(BottomTsfms, ConfigService::GetHalfBottomOffsetY());
}

}  // namespace game
