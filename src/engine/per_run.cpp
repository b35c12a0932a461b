#include "engine/per_run.h"

#include <stdexcept>

#include "engine/type_name.h"

namespace engine {
namespace {
std::vector<std::function<void()>>& Resets() {
  static auto* resets = new std::vector<std::function<void()>>;
  return *resets;
}
}  // namespace

void detail::RegisterReset(std::function<void()> reset) { Resets().push_back(std::move(reset)); }

void detail::ThrowNoService(const std::type_info& service) {
  throw std::logic_error("no game is running that provides the service " + TypeName(service));
}

void ResetPerRun() {
  for (auto& reset : Resets()) reset();
}

}  // namespace engine
