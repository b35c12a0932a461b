// The statistics services to which the game reports. Each service's API key is stored in keys.json under the
// service's name.
#include "analytics/outside_services.h"
#include "analytics/statistics_manager.h"
#include "engine/format.h"
#include "shell/addresses.h"
#include "shell/guid.h"

namespace game {
namespace {

// The app store that the services record for all players.
constexpr const char* DistributionChannel = "xiaomi";

// Reports events to one of the services. Each value is sent under the name of its parameter in
// IEventStatistics.
class StatisticsService : public IEventStatistics {
 public:
  // Data about the player that the service stores in addition to events.
  enum class Account {
    None,     // nothing; this service doesn't get a "start" event either
    Profile,  // a new profile at each start, with the last level that was entered or won
    Device    // one account per device, with the next level to win
  };
  StatisticsService(const char* service, Account account) : _service(service), _account(account) {}

  void Init() override {
    if (_account == Account::None) return;
    Send("start", {{"channel", DistributionChannel}});
    if (_account != Account::Profile) return;
    std::string profile = NewGuid();
    std::erase(profile, '-');
    Send("sign in", {{"profile", profile}});
  }
  void OnLoginDaily(Text key) override { Send(key, {}); }
  void OnLevelStart(Text key, Text level) override { Send(key, {{"level", level}}); }
  void OnLevelEnter(Text key, Text level, Text type) override {
    Send(key, {{"level", level}, {"type", type}});
    SendAccountLevel(level, 0);
  }
  void OnLevelWin(Text key, Text level, Text score, Text star, Text moves, Text buyMoves, Text time,
                  Text playDate, Text playHours) override {
    Send(key, {{"level", level},
               {"score", score},
               {"star", star},
               {"moves", moves},
               {"buyMoves", buyMoves},
               {"time", time},
               {"playDate", playDate},
               {"playHours", playHours}});
    SendAccountLevel(level, _account == Account::Device ? 1 : 0);
  }
  void OnLevelLose(Text key, Text level, Text buyMoves, Text time, Text playDate, Text playHours) override {
    Send(key, {{"level", level},
               {"buyMoves", buyMoves},
               {"time", time},
               {"playDate", playDate},
               {"playHours", playHours}});
  }
  void OnUseTool(Text key, Text level, Text tool, Text count) override {
    Send(key, {{"level", level}, {"tool", tool}, {"count", count}});
  }
  void OnBuyTool(Text key, Text level, Text tool, Text count, Text gold) override {
    Send(key, {{"level", level}, {"tool", tool}, {"count", count}, {"gold", gold}});
  }
  void OnBuyMoves(Text key, Text level, Text gold) override { Send(key, {{"level", level}, {"gold", gold}}); }
  void OnBuyLives(Text key, Text level, Text gold) override { Send(key, {{"level", level}, {"gold", gold}}); }
  void OnOpenShop(Text key, Text level, Text day) override { Send(key, {{"level", level}, {"day", day}}); }
  void OnIAP(Text key, Text level, Text boosterClick, Text result) override {
    Send(key, {{"level", level}, {"boosterClick", boosterClick}, {"result", result}});
  }
  void OnAD(Text key, Text type, Text level) override { Send(key, {{"type", type}, {"level", level}}); }
  void OnADFailed(Text key, Text type, Text trigger, Text level, Text reason) override {
    Send(key, {{"type", type}, {"trigger", trigger}, {"level", level}, {"reason", reason}});
  }
  void OnLoadConfigFailed(Text key, Text reason) override { Send(key, {{"reason", reason}}); }

 private:
  void Send(Text key, const Parameters& parameters) const { SendToService(_service, key, parameters); }
  void SendAccountLevel(Text level, int offset) const {
    if (const auto number = engine::ToNumber<int>(level); number && _account != Account::None)
      Send("account level", {{"level", std::to_string(*number + offset)}});
  }

  const char* _service;
  Account _account;
};

}  // namespace

// Registers all statistics services that have an API key.
void StatisticsManager::RegisterProduct() {
  using enum StatisticsService::Account;
  const auto registerIfConfigured = [](const char* service, StatisticsService::Account account) {
    if (!Key(service).empty()) Register(service, std::make_unique<StatisticsService>(service, account));
  };
  registerIfConfigured("StatisticsA", Device);
  registerIfConfigured("StatisticsC", None);
  registerIfConfigured("StatisticsB", Profile);
}

}  // namespace game
