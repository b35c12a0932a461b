#include "shell/dynamic_scaler.h"

#include "engine/node.h"
#include "engine/sprite.h"
#include "shell/camera_helper.h"

namespace game {
namespace {
const engine::Register<DynamicScaler> registered{"DynamicScaler"};
}

void DynamicScaler::OnFrame() {
  const float parentScale = Host().Parent() ? Host().Parent()->WorldScale().x : 1;
  const float width = Host().Get<engine::Sprite>()->DrawnSize().x;
  Host().SetScale({CameraHelper->Width / parentScale / width, Host().Scale().y, 1});
}

}  // namespace game
