#include "engine/per_run.h"

namespace engine {
namespace {
std::vector<std::function<void()>>& Resets() {
  static auto* resets = new std::vector<std::function<void()>>;
  return *resets;
}
}  // namespace

void detail::AtRunEnd(std::function<void()> reset) { Resets().push_back(std::move(reset)); }

void ResetPerRun() {
  for (auto& reset : Resets()) reset();
}

}  // namespace engine
