// Synchronisation of the player's progress between device and server.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "wire/chest_messages.h"

namespace wire {

// The player's balances: coins, boosters, stars and lives.
struct InventoryMetaData {
  int32_t coins = 0;
  int32_t hammer = 0;
  int32_t anvil = 0;
  int32_t boxingGlove = 0;
  int32_t rocket = 0;
  int32_t bomb = 0;
  int32_t discoBall = 0;
  int32_t extra5Moves = 0;
  int32_t shuffle = 0;
  int32_t userType = 0;  // bits: 1 has paid, 2 has used up the nickname change
  int32_t stars = 0;
  int32_t life = 0;
  std::string lifeTime;       // start of the wait for the next life, by server and device clock: "1 2"
  int32_t unlimitedLife = 0;  // seconds left; from the client, -1: expired, 0: unchanged
  int32_t piggyBank = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, coins);
    field.Optional(2, hammer);
    field.Optional(3, anvil);
    field.Optional(4, boxingGlove);
    field.Optional(5, rocket);
    field.Optional(6, bomb);
    field.Optional(7, discoBall);
    field.Optional(8, extra5Moves);
    field.Optional(9, shuffle);
    field.Optional(10, userType);
    field.Optional(11, stars);
    field.Optional(12, life);
    field.Optional(13, lifeTime);
    field.Optional(14, unlimitedLife);
    field.Optional(15, piggyBank);
  }
};

// The player's best result in a level.
struct UserLevelProgressMetaData {
  int32_t levelNo = 0;
  int32_t score = 0;
  int32_t stars = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, levelNo);
    field.Required(2, score);
    field.Required(3, stars);
  }
};

struct SyncLevelMessage {
  std::vector<UserLevelProgressMetaData> progress;  // results that the server doesn't know yet
  std::string UnknownFields;

  void Fields(auto& field) { field.Repeated(1, progress); }
};

struct SyncInventoryMessage {
  std::optional<InventoryMetaData> inventory;
  std::string UnknownFields;

  void Fields(auto& field) { field.Optional(1, inventory); }
};

struct SyncInventoryResponseMessage {
  int32_t unlimitedLife = 0;  // seconds left
  int64_t serverTime = 0;     // in milliseconds since 1970
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, unlimitedLife);
    field.Optional(2, serverTime);
  }
};

struct SyncFullMessage {
  std::vector<UserLevelProgressMetaData> levelProgress;  // results that the server doesn't know yet
  std::optional<InventoryMetaData> inventory;
  std::optional<ChestMetaData> chests;
  int32_t clLevel = 0;  // next level in the champions league, from 1; 0: not in the league
  int64_t clId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Repeated(1, levelProgress);
    field.Optional(2, inventory);
    field.Optional(3, chests);
    field.Optional(4, clLevel);
    field.Optional(5, clId);
  }
};

// Body of SYNC_FULL_RESPONSE_MSG: the player's progress after the synchronisation
struct SyncFullResponseMessage {
  std::vector<UserLevelProgressMetaData> levelProgress;
  std::optional<InventoryMetaData> inventory;  // before deltaInventory is added
  std::optional<ChestMetaData> chests;
  int64_t starChestTime = 0;
  std::optional<InventoryMetaData> deltaInventory;  // changes to be added to the inventory; can be negative
  int64_t serverTime = 0;                           // in milliseconds since 1970
  int32_t clientChosen = 0;                         // 1: the server has adopted this device's progress
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Repeated(1, levelProgress);
    field.Required(2, inventory);
    field.Optional(3, chests);
    field.Optional(4, starChestTime);
    field.Optional(5, deltaInventory);
    field.Optional(6, serverTime);
    field.Optional(7, clientChosen);
  }
};

struct LifeSentMessage {
  std::vector<std::string> facebookIds;
  std::optional<std::string> name;
  int32_t typeOfReq = 0;
  std::optional<std::string> fromId;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Repeated(1, facebookIds);
    field.Required(2, name);
    field.Required(3, typeOfReq);
    field.Required(4, fromId);
  }
};

}  // namespace wire
