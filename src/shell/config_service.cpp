#include "shell/config_service.h"

#include "shell/camera_helper.h"

namespace game {

float ConfigService::GetScreenOffsetY() { return ScreenOffsetYFactor * CameraHelper->Height; }
float ConfigService::GetBottomOffsetY() { return BottomOffsetYFactor * CameraHelper->Height; }

}  // namespace game
