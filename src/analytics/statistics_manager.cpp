#include "analytics/statistics_manager.h"

#include <algorithm>

namespace game {

std::vector<std::pair<std::string, std::unique_ptr<IEventStatistics>>>& StatisticsManager::Services() {
  static std::vector<std::pair<std::string, std::unique_ptr<IEventStatistics>>> services;
  return services;
}

void StatisticsManager::Register(std::string_view productName,
                                 std::unique_ptr<IEventStatistics> eventStatistics) {
  auto& services = Services();
  const bool isKnown = std::any_of(services.begin(), services.end(),
                                   [&](const auto& known) { return known.first == productName; });
  if (!isKnown) services.emplace_back(productName, std::move(eventStatistics));
}

}  // namespace game
