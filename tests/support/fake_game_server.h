// Game server that is driven by the test.
#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/http.h"
#include "engine/loop.h"
#include "shell/addresses.h"
#include "wire/codec.h"
#include "wire/envelope.h"

namespace support {

// Simulated game server. Commands arrive one frame after the game has sent them. Example:
//   server.Reply(wire::MessageTypes::ST_CLAIM_MSG, wire::StClaimResponseMessage{.success = 1});
//   BackendCaller::Send<StClaimCommand>(groupId, onComplete);
//   EXPECT_EQ(server.NextCommands(), (std::vector{wire::MessageTypes::ST_CLAIM_MSG}));
//   server.Respond();
struct FakeGameServer : engine::FakeHttp {
  FakeGameServer() { game::SetAddress("GameServer", "https://game.example/"); }

  // Sets the reply to all further commands of this type. By default, commands succeed with an empty reply.
  template <class M>
  void Reply(wire::MessageTypes command, const M& body) {
    _replies[command].data = wire::Write(body);
  }
  // Makes all further commands of this type fail.
  void Refuse(wire::MessageTypes command, wire::ResultCodes result) { _replies[command].resultCode = result; }

  // Steps the game until the next request arrives, and returns it. If none arrives, returns an empty one.
  wire::Request Next() {
    for (int i = 0; i < 5; ++i) {
      while (!Requests().empty() && Requests().front().Request.Method == engine::HttpRequest::Kind::Head)
        Respond({.Result = engine::HttpResult::Error});  // after a failure, the game may check the network
      if (!Requests().empty()) break;
      engine::Loop::Instance()->Step();
    }
    return Requests().empty() ? wire::Request() : wire::Read<wire::Request>(Requests().front().Request.Body);
  }
  // Returns the types of the commands in the next request.
  std::vector<wire::MessageTypes> NextCommands() {
    std::vector<wire::MessageTypes> types;
    for (const wire::GenericMessage& message : Next().messages) types.push_back(message.type);
    return types;
  }
  // Returns the content of a command in the next request. `message`: its index.
  template <class M>
  M Body(size_t message = 0) {
    return wire::Read<M>(Next().messages.at(message).data.value_or(""));
  }

  // Responds to the next request, with the replies that were set by `Reply`.
  void Respond(wire::Response response) {
    for (const wire::GenericMessage& command : Next().messages) {
      wire::GenericMessage reply = _replies[command.type];
      reply.type = wire::MessageTypes(int(command.type) + 1);
      reply.id = command.id;
      response.messages.push_back(std::move(reply));
    }
    FakeHttp::Respond(200, wire::Write(response));
  }
  // Reports success. The account's change counter stays the same.
  void Respond() { Respond({.syncId = -1}); }
  using FakeHttp::Respond;

 private:
  std::map<wire::MessageTypes, wire::GenericMessage> _replies;
};

}  // namespace support
