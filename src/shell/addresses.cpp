#include "shell/addresses.h"

#include <map>

#include "engine/assets.h"
#include "engine/guard.h"
#include "engine/per_run.h"
#include "engine/value.h"
#include "shell/log_manager.h"

namespace game {
namespace {

using List = std::map<std::string, std::string, std::less<>>;
engine::PerRun<List> all;

List& All() {
  if (!all->empty()) return *all;
  engine::Guarded("addresses.json", [] {
    const auto file = engine::ReadAsset("addresses.json");
    if (!file) throw std::runtime_error("is missing");
    for (const auto& [service, address] : engine::Value::Parse(*file).Members())
      all->emplace(service, address.AsString());
  });
  return *all;
}

bool Safe(std::string_view address) {
  constexpr std::string_view known[] = {"https://", "http://127.0.0.1:", "http://localhost:"};
  return std::any_of(std::begin(known), std::end(known),
                     [&](auto start) { return address.starts_with(start); });
}

}  // namespace

std::string Address(std::string_view service) {
  const auto found = All().find(service);
  if (found == All().end()) engine::ReportFailure("addresses.json", "no line for " + std::string(service));
  if (found == All().end() || found->second.empty()) return {};
  if (Safe(found->second)) return found->second;
  LogManager::Error(LogTags::NetworkHelper, "The address of {0} is not safe", service);
  return {};
}

void SetAddress(std::string_view service, std::string address) {
  All().insert_or_assign(std::string(service), std::move(address));
}

}  // namespace game
