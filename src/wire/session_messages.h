// Messages about the session: ping, login, linked devices, Facebook accounts, versions and consent.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "wire/envelope.h"

namespace wire {

// Instructions from the server in the response to a ping. The first two are carried out at once. The others
// switch a feature on or off.
struct ServerCommandFlags {
  static constexpr int32_t UploadLogFiles = 1 << 0;
  static constexpr int32_t ClearCloudBackup = 1 << 1;
  static constexpr int32_t ShowHelpDesk = 1 << 9;
  static constexpr int32_t UseSingleConnection = 1 << 10;  // one address for all hosts of the teams server
  static constexpr int32_t AllowNotifications = 1 << 11;
};

struct PingResponseMessage {
  int64_t serverTime = 0;  // in milliseconds since 1970; if it is missing, the ping has failed
  int32_t syncId = 0;
  std::string lastDeviceId;  // device that last synchronised this player; "skip" matches any device
  int32_t command = 0;       // a set of ServerCommandFlags
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, serverTime);
    field.Optional(2, syncId);
    field.Optional(3, lastDeviceId);
    field.Optional(4, command);
  }
};

struct LoginMessage {
  std::optional<std::string> autoLoginId;  // id of this device in analytics; empty in this build
  int64_t cloudUserId = 0;                 // the account in the platform's cloud backup
  std::string cloudUserToken;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, autoLoginId);
    field.Optional(2, cloudUserId);
    field.Optional(3, cloudUserToken);
  }
};

struct LoginResponseMessage {
  std::optional<UserMetaData> user;
  int64_t serverTime = 0;       // in milliseconds since 1970
  int32_t consentAccepted = 0;  // 1: the server knows that the player has accepted the terms
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, user);
    field.Optional(2, serverTime);
    field.Optional(3, consentAccepted);
  }
};

struct AutoLoginIdMessage {
  std::optional<std::string> autoLoginId;  // as in LoginMessage
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, autoLoginId); }
};

struct AutoLoginIdResponseMessage {
  int32_t status = 0;  // more than 0: accepted
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, status); }
};

struct LinkDeviceGenerateTicketResponseMessage {
  std::optional<std::string> linkTicket;  // code that the player types on the other device
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, linkTicket); }
};

struct LinkDeviceLoginMessage {
  std::optional<std::string> linkTicket;  // as typed by the player
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, linkTicket); }
};

// The account that this device has been linked to. The reply contains it as "ok 42 token".
struct LinkedAccount {
  int64_t UserId = 0;
  std::string Token;

  // Parses a string such as "ok 42 token". Any other string means that linking has failed; the result is then
  // empty.
  static std::optional<LinkedAccount> Parse(std::string_view result);
};

struct LinkDeviceLoginResponseMessage {
  std::optional<std::string> result;  // see LinkedAccount
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, result); }
};

// Body of FB_CONNECT_MSG.
struct FacebookConnectMessage {
  std::optional<std::string> fbToken;
  std::string autoLoginId;  // as in LoginMessage
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, fbToken);
    field.Optional(2, autoLoginId);
  }
};

// Body of FB_CONNECT_RESPONSE_MSG.
struct FacebookConnectResponseMessage {
  std::optional<UserMetaData> user;  // account that the client uses from now on
  int32_t newFBUser = 0;  // 1: first connection of this Facebook user; 2: switched to another account
  int32_t consentAccepted = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Optional(1, user);
    field.Optional(2, newFBUser);
    field.Optional(3, consentAccepted);
  }
};

// Client versions and levels that the server supports.
struct ClientInfo {
  int32_t clientVersion = 0;
  int32_t maxLevel = 0;                // highest existing level
  int32_t forceMinAndroidVersion = 0;  // older clients have to be updated
  int32_t forceMinIOSVersion = 0;
  int32_t forceMinAmazonVersion = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, clientVersion);
    field.Required(2, maxLevel);
    field.Optional(3, forceMinAndroidVersion);
    field.Optional(4, forceMinIOSVersion);
    field.Optional(5, forceMinAmazonVersion);
  }
};

struct GetInfoResponseMessage {
  std::optional<ClientInfo> clientInfo;
  std::optional<std::string> serverVersion;
  int32_t dailyBonus = 0;  // 1: the player can claim it now
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, clientInfo);
    field.Required(2, serverVersion);
    field.Required(3, dailyBonus);
  }
};

struct GetServerInfoResponseMessage {
  std::optional<ClientInfo> clientInfo;
  std::optional<std::string> serverVersion;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, clientInfo);
    field.Required(2, serverVersion);
  }
};

struct ConsentAddMessage {
  int64_t timestamp = 0;  // when the player accepted the terms, in milliseconds since 1970
  int64_t userId = 0;
  std::string UnknownFields;

  void Fields(auto& field) {
    field.Required(1, timestamp);
    field.Required(2, userId);
  }
};

struct ConsentAddResponseMessage {
  int64_t userId = 0;
  std::string UnknownFields;

  void Fields(auto& field) { field.Required(1, userId); }
};

}  // namespace wire
