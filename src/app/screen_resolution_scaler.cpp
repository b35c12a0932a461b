#include "app/screen_resolution_scaler.h"

#include <algorithm>
#include <utility>

#include "data/preference_keys.h"
#include "engine/application.h"
#include "engine/camera.h"
#include "engine/preferences.h"
#include "shell/log_manager.h"
#include "shell/task.h"

namespace game {
namespace {

constexpr int MinRenderWidth = 800;
constexpr float RenderScale = 0.8f;
constexpr float ResolutionTimeout = 2;  // seconds

// Whether an earlier change has timed out, perhaps in another run.
bool IsAlreadyTimeout() { return engine::Preferences::Current().HasKey(PreferenceKeys::RESOLUTION_TIMEOUT); }

engine::Routine WaitForNewResolution(engine::PixelSize requested,
                                     ScreenResolutionScaler::Completion onComplete) {
  const auto hasChanged = [requested] { return engine::Application::Instance()->RenderSize() == requested; };
  const double deadline = engine::Loop::Instance()->Now() + ResolutionTimeout;
  co_await engine::Until([=] { return hasChanged() || engine::Loop::Instance()->Now() >= deadline; });
  if (hasChanged()) {
    co_await engine::EndOfFrame();
    onComplete("Resolution Changed", 0);
    co_return;
  }
  engine::Preferences::Current().SetInt(PreferenceKeys::RESOLUTION_TIMEOUT, 1);
  engine::Preferences::Current().Save();
  onComplete("Resolution Timeout", ResolutionTimeout);
}

}  // namespace

engine::PixelSize ScreenResolutionScaler::ResolutionFor(engine::PixelSize display) {
  if (display.Width <= MinRenderWidth) return display;
  const int width = int(std::max(float(display.Width) * RenderScale, float(MinRenderWidth)));
  return {width, int(int64_t(width) * display.Height / display.Width)};
}

void ScreenResolutionScaler::SetResolution(Completion onComplete) {
  engine::Application* application = engine::Application::Instance();  // null in tests
  const engine::PixelSize display = engine::Camera::WindowSize(), requested = ResolutionFor(display);
  if (!application || requested == display || IsAlreadyTimeout())
    return onComplete("Resolution Not Changed", 0);
  application->SetRenderSize(requested);
  LogManager::Debug(LogTags::InitialManager, "Set resolution to: {0}x{1}", requested.Height, requested.Width);
  StartTask(WaitForNewResolution(requested, std::move(onComplete)), LifeTime::App);
}

}  // namespace game
