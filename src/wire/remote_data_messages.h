// Contents of files that the game downloads from the server. These messages have no envelope. The latest
// files are cached in sales.dat and badwords.dat, prefixed with their length.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace wire {

// A document with a version, used for the bad-word lists.
struct RemoteConfigData {
  int32_t version = 0;  // replaces a document with a lower version
  std::optional<std::string> jsonData;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, version);
    field.Required(2, jsonData);
  }
};

struct RemotePurchase {
  std::optional<std::string> Name;  // name of the offer ("Hammer")
  int32_t Amount = 0;               // the price in coins
  int32_t Count = 0;                // number of items that the player gets
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, Name);
    field.Required(2, Amount);
    field.Required(3, Count);
  }
};

struct RemoteCoins {
  std::optional<std::string> Package;  // id of the product in the platform's store
  int32_t No = 0;                      // position among the packs
  int32_t Amount = 0;                  // coins in the pack
  int32_t LifeTime = 0;                // hours of unlimited lives in the pack
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, Package);
    field.Required(2, No);
    field.Required(3, Amount);
    field.Required(4, LifeTime);
  }
};

struct RemoteSaleData {
  int32_t version = 0;
  std::vector<RemotePurchase> purchases;  // offers that cost coins
  std::vector<RemoteCoins> coins;         // packs of coins that cost money
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, version);
    field.Repeated(2, purchases);
    field.Repeated(3, coins);
  }
};

struct ClientAssetMetaData {
  std::string name;
  std::string url;
  std::string meta;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, name);
    field.Optional(2, url);
    field.Optional(3, meta);
  }
};

struct GetClientAssetsResponseMessage {
  std::vector<ClientAssetMetaData> assets;
  int64_t serverTime = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Repeated(1, assets);
    field.Optional(2, serverTime);
  }
};

}  // namespace wire
