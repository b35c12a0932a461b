#include "analytics/json_event_data.h"

#include "analytics/lumo_analytics.h"
#include "backend/network_helper.h"
#include "data/booster_catalogue.h"
#include "data/inbox_dao.h"
#include "data/inventory_helper.h"
#include "data/level_helper.h"
#include "data/life_status_helper.h"
#include "events/general_event_manager.h"
#include "league/champions_league_helper.h"
#include "map/crown_display.h"
#include "shell/constants.h"
#include "shell/tessary_native_tools.h"

namespace game {

std::string JsonEventData::Text() const {
  JsonObject json;
  Write(json);
  return json.Text();
}

void JsonBoosters::Write(JsonObject& json) const {
  for (const BoosterKind& booster : BoosterKinds()) {
    const auto count = Counts.find(booster.Type);
    json(booster.ReportName().c_str(), count == Counts.end() ? 0 : count->second);
  }
}

void JsonInventory::FillInventoryData() {
  const InventoryHelper& owned = *InventoryHelper::Instance();
  HC = owned.GetItemAmount(InventoryItemType::Coins);
  number_of_lives = LifeStatusHelper::Instance()->CurrentLifeData().LivesCount;
  unlimited_lives_min = LifeStatusHelper::Instance()->GetUnlimitedLifeTime() / 60;
  for (const BoosterKind& booster : BoosterKinds()) Counts[booster.Type] = owned.GetItemAmount(booster.Type);
}

JsonInventory JsonInventory::Now() {
  JsonInventory owned;
  owned.FillInventoryData();
  return owned;
}

void JsonInventory::Write(JsonObject& json) const {
  json("HC", HC)("number_of_lives", number_of_lives)("unlimited_lives_min", unlimited_lives_min);
  JsonBoosters::Write(json);
}

void JsonGifts::Set(InventoryItemType type, int amount) {
  if (type == InventoryItemType::Coins)
    coin = amount;
  else if (FindBooster(type))
    Counts[type] = amount;
}

void JsonGifts::Write(JsonObject& json) const {
  json("coin", coin);
  JsonBoosters::Write(json);
}

void JsonStarChestGifts::Write(JsonObject& json) const {
  JsonGifts::Write(json);
  json("life_refill", life_refill);
}

void JsonDailyBonusGifts::Write(JsonObject& json) const {
  JsonGifts::Write(json);
  json("life", life);
}

JsonBaseData::JsonBaseData()
    : aid(*LumoAnalytics::AdvertisingId),
      device_id(LumoAnalytics::GetDeviceId()),
      app_version(Constants::ClientVersion) {
  FillChampionsLeagueData();
}

void JsonBaseData::FillChampionsLeagueData() {
  const bool inLeague = ChampionsLeagueHelper::IsInChampionsLeague();
  cl_stage = inLeague ? ChampionsLeagueHelper::CurrentStage() : 0;
  cl_id = inLeague ? ChampionsLeagueHelper::LeagueId() : 0;
  online = NetworkHelper::IsThereConnection();
}

void JsonBaseData::Write(JsonObject& json) const {
  json("aid", aid)("device_id", device_id)("app_version", app_version);
  json("cl_stage", cl_stage)("cl_id", cl_id)("online", online);
}

void JsonExtraData::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  for (const auto& [name, value] : Extra.Members()) json(name.c_str(), value);
}

JsonSessionData::JsonSessionData()
    : game_session_id(*LumoAnalytics::SessionId), gameplay_id(LumoAnalytics::GameplayId()) {}

void JsonSessionData::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  json("game_session_id", game_session_id)("gameplay_id", gameplay_id);
}

void JsonSessionDataWithInventory::Write(JsonObject& json) const {
  JsonSessionData::Write(json);
  json("inventory", inventory);
}

JsonStartLevel::JsonStartLevel()
    : number_of_inbox_lives(std::to_string(InboxDAO::Instance()->GetCount())),
      crown(GeneralEventManager::CrownRush() ? CrownDisplay::GetCrownStage() : -1) {
  const DeviceNames device = TessaryNativeTools::CurrentDeviceNames();
  device_model = device.Model;
  os_version = device.System;
}

void JsonStartLevel::Write(JsonObject& json) const {
  JsonSessionData::Write(json);
  json("device_model", device_model)("os_version", os_version);
  json("number_of_inbox_lives", number_of_inbox_lives)("inventory", inventory)("crown", crown);
}

JsonSpendData::JsonSpendData() : game_session_id(*LumoAnalytics::SessionId) {}

void JsonSpendData::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  json("game_session_id", game_session_id)("hc_before_spending", hc_before_spending)("max_level", max_level);
  json("if_life_refill", if_life_refill)("inventory", inventory);
}

JsonPurchaseData::JsonPurchaseData() : game_session_id(*LumoAnalytics::SessionId) {}

void JsonPurchaseData::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  json("game_session_id", game_session_id)("product_id", product_id)("error_code", error_code);
  json("hc_before_purchase", hc_before_purchase)("trigger_reason", trigger_reason)("max_level", max_level);
  json("if_life_refill", if_life_refill)("transaction_id", transaction_id)("orderId", orderId);
  json("inventory", inventory);
}

JsonBuyCoinsData::JsonBuyCoinsData()
    : max_level(std::to_string(LevelHelper::Instance()->GetHighestLevelUserWon() + 1)) {}

void JsonBuyCoinsData::Write(JsonObject& json) const {
  JsonSessionData::Write(json);
  json("max_level", max_level)("if_life_refill", if_life_refill)("inventory", inventory);
}

void JsonChangeName::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  json("old_name", old_name)("new_name", new_name);
}

void JsonFacebookConnectData::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  json("max_level_after", max_level_after)("connect_from", connect_from);
}

void JsonFacebookDisconnectData::Write(JsonObject& json) const {
  JsonFacebookConnectData::Write(json);
  json("discon_type", discon_type);
}

void JsonTeamChest::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  json("star_count_goal", star_count_goal)("star_count_collected", star_count_collected);
  json("gifts", gifts)("inventory", inventory);
}

void JsonTeamTournament::Write(JsonObject& json) const {
  JsonBaseData::Write(json);
  json("member_count", member_count)("gifts", gifts)("inventory", inventory);
}

}  // namespace game
