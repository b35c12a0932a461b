// Reports a few numbers about levels and purchases to external statistics services.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

// Interface to a statistics service. Each function's `key` is the name of the event. All values are passed as
// strings.
class IEventStatistics {
 public:
  using Text = const std::string&;
  virtual ~IEventStatistics() = default;
  virtual void Init() {}
  virtual void OnLoginDaily(Text key) {}
  virtual void OnLevelStart(Text key, Text level) {}
  // `type`: 0 entered, 1 restarted after running out of moves, 2 restarted otherwise, 3 the game was closed
  // during the level.
  virtual void OnLevelEnter(Text key, Text level, Text type) {}
  virtual void OnLevelWin(Text key, Text level, Text score, Text star, Text moves, Text buyMoves, Text time,
                          Text playDate, Text playHours) {}
  virtual void OnLevelLose(Text key, Text level, Text buyMoves, Text time, Text playDate, Text playHours) {}
  virtual void OnUseTool(Text key, Text level, Text tool, Text count) {}
  virtual void OnBuyTool(Text key, Text level, Text tool, Text count, Text gold) {}
  virtual void OnBuyMoves(Text key, Text level, Text gold) {}
  virtual void OnBuyLives(Text key, Text level, Text gold) {}
  virtual void OnOpenShop(Text key, Text level, Text day) {}
  virtual void OnIAP(Text key, Text level, Text boosterClick, Text result) {}
  virtual void OnAD(Text key, Text type, Text level) {}
  virtual void OnADFailed(Text key, Text type, Text trigger, Text level, Text reason) {}
  virtual void OnLoadConfigFailed(Text key, Text reason) {}
};

// Passes every event on to all registered services, in the order of their registration.
class StatisticsManager {
 public:
  // Registers the services whose keys in keys.json aren't empty.
  static void RegisterProduct();
  // Adds a service, unless there is already one with this name.
  static void Register(std::string_view productName, std::unique_ptr<IEventStatistics> eventStatistics);
  // Removes all services. Called when the game is closed.
  static void Clear() { Services().clear(); }

  // Calls a function on every registered service:
  //   StatisticsManager::Notify(&IEventStatistics::OnLevelEnter, "LevelEnter", "3", "0");
  template <class... Parameters, class... Args>
  static void Notify(void (IEventStatistics::*event)(Parameters...), const Args&... args) {
    for (auto& [name, service] : Services()) (service.get()->*event)(args...);
  }

 private:
  static std::vector<std::pair<std::string, std::unique_ptr<IEventStatistics>>>& Services();
};

}  // namespace game
