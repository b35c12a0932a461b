#include "engine/per_run.h"

#include <stdexcept>
#include <string>

namespace engine {
namespace {
std::vector<std::function<void()>>& Resets() {
  static auto* resets = new std::vector<std::function<void()>>;
  return *resets;
}
}  // namespace

void detail::AtRunEnd(std::function<void()> reset) { Resets().push_back(std::move(reset)); }

void detail::NoService(const char* name) {
  throw std::logic_error(std::string("There is no run of the game with its service ") + name);
}

void ResetPerRun() {
  for (auto& reset : Resets()) reset();
}

}  // namespace engine
