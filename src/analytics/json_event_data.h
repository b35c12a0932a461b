// JSON data that is sent with analytics events. Member names match the JSON keys.
#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "analytics/json_object.h"

namespace game {

enum class InventoryItemType : int;

// A record of an analytics event. It is filled in when the event happens, and converted to JSON when the
// event is sent, possibly on another thread.
struct JsonEventData {
  virtual ~JsonEventData() = default;
  virtual void Write(JsonObject& json) const = 0;
  std::string Text() const;
};

// --- Parts of records ---

// Number of boosters of each type, in the inventory or in a reward.
struct JsonBoosters {
  std::map<InventoryItemType, int> Counts;
  void Write(JsonObject& json) const;
};

struct JsonInventory : JsonBoosters {
  int HC = 0;  // coins
  int number_of_lives = 0, unlimited_lives_min = 0;

  void FillInventoryData();
  static JsonInventory Now();
  void Write(JsonObject& json) const;
};

// The contents of a chest.
struct JsonGifts : JsonBoosters {
  int coin = 0;

  // Stores an amount of coins or boosters. Ignores other types.
  void Set(InventoryItemType type, int amount);
  void Write(JsonObject& json) const;
};
struct JsonStarChestGifts : JsonGifts {
  int life_refill = 0;
  void Write(JsonObject& json) const;
};
struct JsonDailyBonusGifts : JsonGifts {
  int life = 0;
  void Write(JsonObject& json) const;
};

// --- Records ---

// Base class for the data that is sent with many analytics events. Contains the game's version, ids of the
// device, the player's stage in the champions league, and whether the device is online.
struct JsonBaseData : JsonEventData {
  std::string aid, device_id, app_version;
  int cl_stage = 0, cl_id = 0;  // stage in the champions league, and id of the league
  int online = 0;

  JsonBaseData();
  void FillChampionsLeagueData();
  void Write(JsonObject& json) const override;
};

// The base data, followed by the members of `Extra`.
struct JsonExtraData : JsonBaseData {
  explicit JsonExtraData(engine::Value more) : Extra(std::move(more)) {}
  engine::Value Extra;  // an object
  void Write(JsonObject& json) const override;
};

// The base data with the ids of the session and of the attempt at a level.
struct JsonSessionData : JsonBaseData {
  std::string game_session_id, gameplay_id;

  JsonSessionData();
  void Write(JsonObject& json) const override;
};

struct JsonSessionDataWithInventory : JsonSessionData {
  JsonInventory inventory = JsonInventory::Now();
  void Write(JsonObject& json) const override;
};

struct JsonStartLevel : JsonSessionData {
  std::string device_model, os_version, number_of_inbox_lives;
  JsonInventory inventory = JsonInventory::Now();
  int crown = 0;

  JsonStartLevel();
  void Write(JsonObject& json) const override;
};

struct JsonSpendData : JsonBaseData {
  std::string game_session_id, hc_before_spending, max_level, if_life_refill;
  JsonInventory inventory = JsonInventory::Now();

  JsonSpendData();
  void Write(JsonObject& json) const override;
};

struct JsonPurchaseData : JsonBaseData {
  std::string game_session_id, product_id, error_code, hc_before_purchase, trigger_reason, max_level;
  std::string if_life_refill, transaction_id, orderId;
  JsonInventory inventory = JsonInventory::Now();

  JsonPurchaseData();
  void Write(JsonObject& json) const override;
};

struct JsonBuyCoinsData : JsonSessionData {
  std::string max_level, if_life_refill;
  JsonInventory inventory = JsonInventory::Now();

  JsonBuyCoinsData();
  void Write(JsonObject& json) const override;
};

struct JsonChangeName : JsonBaseData {
  std::string old_name, new_name;
  void Write(JsonObject& json) const override;
};

struct JsonFacebookConnectData : JsonBaseData {
  int max_level_after = 0;
  std::string connect_from;
  void Write(JsonObject& json) const override;
};
struct JsonFacebookDisconnectData : JsonFacebookConnectData {
  std::string discon_type = "UserDisconnect";
  void Write(JsonObject& json) const override;
};

struct JsonTeamChest : JsonBaseData {
  int star_count_goal = 0, star_count_collected = 0;
  JsonGifts gifts;
  JsonInventory inventory = JsonInventory::Now();
  void Write(JsonObject& json) const override;
};

struct JsonTeamTournament : JsonBaseData {
  int member_count = 0;
  JsonGifts gifts;
  JsonInventory inventory = JsonInventory::Now();
  void Write(JsonObject& json) const override;
};

// The contents of a chest or card, and the player's inventory after it was opened.
template <class Gifts>
struct JsonGiftData : JsonBaseData {
  Gifts gifts;
  JsonInventory inventory = JsonInventory::Now();

  void Write(JsonObject& json) const override {
    JsonBaseData::Write(json);
    json("gifts", gifts)("inventory", inventory);
  }
};
using JsonLevelChest = JsonGiftData<JsonGifts>;
using JsonLevelStarChest = JsonGiftData<JsonStarChestGifts>;
using JsonDailyBonus = JsonGiftData<JsonDailyBonusGifts>;

}  // namespace game
