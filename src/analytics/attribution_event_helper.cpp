#include "analytics/attribution_event_helper.h"

#include <algorithm>

#include "analytics/outside_services.h"
#include "data/keys.h"
#include "data/once_data_helper.h"
#include "engine/per_run.h"

namespace game {
namespace {

constexpr int MilestoneLevels[] = {1, 5, 15, 30, 45};

void Send(std::string_view token, const Parameters& parameters = {}) {
  SendToService(token, token, parameters);
}

void SendPurchase(std::string_view revenue, std::string_view count, const BillingProduct* product) {
  if (product) Send(revenue, {{"revenue", product->Price}, {"currency", product->Currency}});
  Send(count);
}

}  // namespace

void AttributionEventHelper::SendLevelEndEvent(int levelNo) {
  if (std::ranges::find(MilestoneLevels, levelNo) == std::end(MilestoneLevels)) return;
  const std::string level = std::to_string(levelNo), key = std::string(KeyReportedLevelPrefix) + level;
  OnceDataHelper& once = *OnceDataHelper::Instance();
  if (once.IsCompleted(key)) return;
  Send("LEVEL_" + level + "_END");
  once.CompleteKey(key);
}

void AttributionEventHelper::SendLifeAskEvent() { Send("LIFE_ASK"); }
void AttributionEventHelper::SendTeamJoinEvent() { Send("TEAM_JOIN"); }
void AttributionEventHelper::SendD1Level25EndEvent() { Send("D1_LEVEL25_END"); }
void AttributionEventHelper::SendDay1Retention() { Send("D1_RETENTION"); }
void AttributionEventHelper::SendDay3Retention() { Send("D3_RETENTION"); }
void AttributionEventHelper::Send3DaysRetention() { Send("THREE_DAYS_RETENTION"); }

void AttributionEventHelper::SendPurchaseEvent(const BillingProduct* product) {
  SendPurchase("REVENUE", "PURCHASE", product);
}

void AttributionEventHelper::SendFirstPurchaseEvent(const BillingProduct* product) {
  SendPurchase("FIRST_REVENUE", "FIRST_PURCHASE", product);
}

void AttributionEventHelper::SendInitLogin(const std::string& senderId, const std::string& userId) {
  static engine::PerRun<bool> sent{false};
  if (!std::exchange(*sent, true)) Send("INIT_LOGIN", {{"s", senderId}, {"user_id", userId}});
}

}  // namespace game
