// The statistics services that the game reports to, each under its line of keys.json.
#include "analytics/outside_services.h"
#include "analytics/statistics_manager.h"
#include "engine/format.h"
#include "shell/addresses.h"

namespace game {
namespace {

// Every number and word goes by the name that it has in IEventStatistics. The service also keeps the player's
// level.
class StatisticsService : public IEventStatistics {
 public:
  // `afterWin`: by how much the level that it keeps is above the one that was won.
  StatisticsService(const char* service, int afterWin) : _service(service), _afterWin(afterWin) {}

  void Init() override { Tell("start", {{"channel", "xiaomi"}}); }
  void OnLoginDaily(Text key) override { Tell(key, {}); }
  void OnLevelStart(Text key, Text level) override { Tell(key, {{"level", level}}); }
  void OnLevelEnter(Text key, Text level, Text type) override {
    Tell(key, {{"level", level}, {"type", type}});
    KeepLevel(level, 0);
  }
  void OnLevelWin(Text key, Text level, Text score, Text star, Text moves, Text buyMoves, Text time,
                  Text playDate, Text playHours) override {
    Tell(key, {{"level", level},
               {"score", score},
               {"star", star},
               {"moves", moves},
               {"buyMoves", buyMoves},
               {"time", time},
               {"playDate", playDate},
               {"playHours", playHours}});
    KeepLevel(level, _afterWin);
  }
  void OnLevelLose(Text key, Text level, Text buyMoves, Text time, Text playDate, Text playHours) override {
    Tell(key, {{"level", level},
               {"buyMoves", buyMoves},
               {"time", time},
               {"playDate", playDate},
               {"playHours", playHours}});
  }
  void OnUseTool(Text key, Text level, Text tool, Text count) override {
    Tell(key, {{"level", level}, {"tool", tool}, {"count", count}});
  }
  void OnBuyTool(Text key, Text level, Text tool, Text count, Text gold) override {
    Tell(key, {{"level", level}, {"tool", tool}, {"count", count}, {"gold", gold}});
  }
  void OnBuyMoves(Text key, Text level, Text gold) override { Tell(key, {{"level", level}, {"gold", gold}}); }
  void OnBuyLives(Text key, Text level, Text gold) override { Tell(key, {{"level", level}, {"gold", gold}}); }
  void OnOpenShop(Text key, Text level, Text day) override { Tell(key, {{"level", level}, {"day", day}}); }
  void OnIAP(Text key, Text level, Text boosterClick, Text result) override {
    Tell(key, {{"level", level}, {"boosterClick", boosterClick}, {"result", result}});
  }
  void OnAD(Text key, Text type, Text level) override { Tell(key, {{"type", type}, {"level", level}}); }
  void OnADFailed(Text key, Text type, Text trigger, Text level, Text reason) override {
    Tell(key, {{"type", type}, {"trigger", trigger}, {"level", level}, {"reason", reason}});
  }
  void OnLoadConfigFailed(Text key, Text reason) override { Tell(key, {{"reason", reason}}); }

 private:
  void Tell(Text key, const Parameters& parameters) const { TellService(_service, key, parameters); }
  void KeepLevel(Text level, int more) const {
    if (const auto number = engine::ToNumber<int>(level))
      Tell("account level", {{"level", std::to_string(*number + more)}});
  }

  const char* _service;
  int _afterWin;
};

}  // namespace

void StatisticsManager::RegisterProduct() {
  const auto add = [](const char* service, int afterWin) {
    if (!Key(service).empty()) Register(service, std::make_unique<StatisticsService>(service, afterWin));
  };
  add("StatisticsA", 1);
  add("StatisticsB", 0);
}

}  // namespace game
