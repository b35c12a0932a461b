#include "social/page/social_loading.h"

#include "engine/node.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "shell/task.h"

namespace game {
namespace {
const engine::Register<SocialLoading> registered{"SocialLoading"};
}

void SocialLoading::Display(bool immediately) {
  ++_displayCount;
  LogManager::Debug(LogTags::SocialLoading, "Showing loading:, {0}", _displayCount);
  if (immediately)
    Host().SetActive(true);
  else if (!_waiter.Running() && !Host().Active())
    _waiter = StartTask(ShowLater(*this));
}

engine::Routine SocialLoading::ShowLater(engine::Ref<SocialLoading> loading) {
  co_await engine::Seconds(Constants::PointOneSecond);
  loading->Host().SetActive(true);
}

void SocialLoading::Hide() {
  --_displayCount;
  LogManager::Debug(LogTags::SocialLoading, "Hiding loading:, {0}", _displayCount);
  if (_displayCount > 0) return;
  if (_displayCount < 0) LogManager::Error(LogTags::SocialLoading, "Minus loading:, {0}", _displayCount);
  _displayCount = 0;
  _waiter.Stop();
  Host().SetActive(false);
}

}  // namespace game
