#include "shell/config_service.h"

#include "engine/fields.h"
#include "shell/camera_helper.h"

namespace game {
namespace {

const engine::Register<UIAdjustPresenter> registered{"UIAdjustPresenter"};

void Move(const std::vector<engine::Link<engine::Node>>& nodes, float offsetY) {
  for (const auto& node : nodes)
    if (node) node->SetWorldPosition(node->WorldPosition() + engine::Vec3(0, offsetY, 0));
}

}  // namespace

float ConfigService::GetScreenOffsetY() { return ScreenOffsetYFactor * CameraHelper->Height; }
float ConfigService::GetBottomOffsetY() { return BottomOffsetYFactor * CameraHelper->Height; }

void UIAdjustPresenter::Describe(engine::Fields& fields) {
  fields("TopTsfms", TopTsfms);
  fields("BottomTsfms", BottomTsfms);
}

void UIAdjustPresenter::OnStart() {
  Move(TopTsfms, -ConfigService::GetScreenOffsetY());
  Move(BottomTsfms, ConfigService::GetHalfBottomOffsetY());
}

}  // namespace game
