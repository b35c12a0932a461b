// A game server that knows several accounts, and a network that loses requests and answers.
#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <random>
#include <string>

#include "engine/clock.h"
#include "engine/http.h"
#include "shell/addresses.h"
#include "wire/codec.h"
#include "wire/envelope.h"
#include "wire/progress_messages.h"
#include "wire/session_messages.h"

namespace support {

// Made after the loop and the game run, which the accounts outlive. Whoever signs in at Facebook with the
// token "7" is person 7.
class AccountServer : public engine::HandHttp {
 public:
  struct Account {
    int64_t Id = 0;
    std::string Person, LastDevice;
    std::map<int, wire::UserLevelProgressMetaData> Levels;
    std::optional<wire::InventoryMetaData> Balances;
    int SyncId = 0;
    int HighestLevel() const { return Levels.empty() ? 0 : Levels.rbegin()->first; }
  };

  using Accounts = std::map<int64_t, Account>;

  explicit AccountServer(Accounts& accounts, std::mt19937& random) : _random(random), _accounts(accounts) {
    game::SetAddress("GameServer", "https://game.example/");
  }
  // While it is calm, nothing gets lost.
  bool IsCalm = false;
  const Account& Of(int64_t id) { return _accounts[id]; }
  // Somebody who is at Facebook has played elsewhere.
  void Add(std::string person, int coins, int highestLevel) {
    Account& account = Add();
    account.Person = std::move(person);
    account.Balances = wire::InventoryMetaData{.coins = coins, .life = 5};
    account.Levels[highestLevel] = {highestLevel, 1000, 3, {}};
    account.SyncId = 1;
  }
  // Another phone has gone on with that account.
  void PlayElsewhere(int64_t id, int coins) {
    Account& account = _accounts[id];
    account.Balances->coins += coins;
    account.SyncId += 1 + int(_random() % 3);
    account.LastDevice = "tablet";
  }

  // Answers the oldest request, if there is one.
  void Serve() {
    if (Requests().empty()) return;
    const engine::HttpRequest& request = Requests().front().Request;
    if (!request.Url.starts_with(game::Address("GameServer"))) return Answer(404);
    if (request.Method == engine::HttpRequest::Kind::Head) return Answer(200);
    const unsigned fate = IsCalm ? 9 : _random() % 10;
    const std::string answer = fate == 0 ? "" : wire::Write(Respond(wire::Read<wire::Request>(request.Body)));
    if (fate > 1) return Answer(200, answer);
    Answer({.End = engine::HttpEnd::TimedOut, .Sent = true});
  }

 private:
  using Types = wire::MessageTypes;
  using Results = wire::ResultCodes;

  static bool IsProgress(Types type) {
    return type == Types::SYNC_LEVEL_MSG || type == Types::SYNC_INVENTORY_MSG ||
           type == Types::SYNC_CHEST_MSG;
  }

  wire::Response Respond(const wire::Request& request) {
    wire::Response response{.syncId = -1};
    const auto has = [&](auto is) { return std::ranges::any_of(request.messages, is, &Message::type); };
    Account* account = request.user ? &_accounts[request.user->userId] : nullptr;
    const bool isFull = has([](Types type) { return type == Types::SYNC_FULL_MSG; });
    const bool isProgress = has(IsProgress);
    if (account && isProgress && !isFull && request.syncId != account->SyncId)
      return {.resultCode = Results::RESULT_OUT_OF_SYNC,
              .syncId = account->SyncId,
              .lastDeviceId = account->LastDevice};
    for (const Message& message : request.messages) {
      Message reply{.type = Types(int(message.type) + 1), .id = message.id};
      reply.data = CarryOut(message, request, account, reply.resultCode);
      response.messages.push_back(std::move(reply));
    }
    if (account && (isFull || isProgress)) {
      response.syncId = ++account->SyncId;
      account->LastDevice = request.deviceId;
    }
    return response;
  }

  using Message = wire::GenericMessage;
  std::string CarryOut(const Message& message, const wire::Request& request, Account*& account,
                       Results& result) {
    const std::string body = message.data.value_or("");
    const int64_t now = engine::Clock::Current().UtcMilliseconds();
    if (message.type == Types::LOGIN_MSG) {
      account = &Add();
      return wire::Write(wire::LoginResponseMessage{.user = Identity(*account), .serverTime = now});
    }
    if (!account) return result = Results::RESULT_NO_SUCH_USER, "";
    switch (message.type) {
      case Types::PING_MSG:
        return wire::Write(wire::PingResponseMessage{now, account->SyncId, account->LastDevice, 0, {}});
      case Types::SYNC_LEVEL_MSG:
        KeepLevels(*account, wire::Read<wire::SyncLevelMessage>(body).progress);
        return "";
      case Types::SYNC_INVENTORY_MSG:
        Keep(*account, wire::Read<wire::SyncInventoryMessage>(body).inventory);
        return wire::Write(wire::SyncInventoryResponseMessage{.serverTime = now});
      case Types::SYNC_FULL_MSG:
        return wire::Write(Synchronise(*account, wire::Read<wire::SyncFullMessage>(body), request, now));
      case Types::FB_CONNECT_MSG:
        return Connect(*account, *wire::Read<wire::FacebookConnectMessage>(body).fbToken, result);
      default:
        return "";
    }
  }

  static void KeepLevels(Account& account, const std::vector<wire::UserLevelProgressMetaData>& won) {
    for (const auto& level : won) account.Levels[level.levelNo] = level;
  }

  // Nobody here has unlimited lives.
  static void Keep(Account& account, const std::optional<wire::InventoryMetaData>& balances) {
    account.Balances = balances;
    if (balances) account.Balances->unlimitedLife = 0;
  }

  // The device's balances go on when it was the last one here, or has come further.
  static wire::SyncFullResponseMessage Synchronise(Account& account, const wire::SyncFullMessage& sent,
                                                   const wire::Request& request, int64_t now) {
    const int behind = account.SyncId - request.syncId;
    const int highest = account.HighestLevel();
    KeepLevels(account, sent.levelProgress);
    const bool isChosen = (request.deviceId == account.LastDevice && behind >= 0 && behind <= 1) ||
                          account.HighestLevel() > highest || !account.Balances;
    if (isChosen) Keep(account, sent.inventory);
    wire::SyncFullResponseMessage reply{.inventory = account.Balances, .serverTime = now};
    reply.clientChosen = isChosen;
    for (const auto& [no, level] : account.Levels) reply.levelProgress.push_back(level);
    return reply;
  }

  std::string Connect(Account& account, const std::string& person, Results& result) {
    const auto other =
        std::ranges::find_if(_accounts, [&](const auto& one) { return one.second.Person == person; });
    const bool isNew = other == _accounts.end();
    if (isNew && !account.Person.empty()) return result = Results::RESULT_INVALID_FB_CONNECT_SCENARIO, "";
    Account& next = isNew ? account : other->second;
    next.Person = person;
    return wire::Write(wire::FacebookConnectResponseMessage{.user = Identity(next),
                                                            .newFBUser = isNew               ? 1
                                                                         : &next != &account ? 2
                                                                                             : 0});
  }

  Account& Add() {
    const int64_t id = 20001 + int64_t(_accounts.size());
    return _accounts[id] = {.Id = id};
  }
  static wire::UserMetaData Identity(const Account& account) {
    return {.userId = account.Id, .token = "secret", .fbId = account.Person, .fbToken = account.Person};
  }

  std::mt19937& _random;
  Accounts& _accounts;
};

}  // namespace support
