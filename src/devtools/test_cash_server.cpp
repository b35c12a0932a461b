#include "devtools/test_cash_server.h"

#include "cash/cash_server_service.h"
#include "cash/cash_user_service.h"
#include "engine/fields.h"
#include "shell/addresses.h"
#include "shell/log_manager.h"

namespace game {
namespace {

const engine::Register<TestCashServer> registered{"TestCashServer"};

std::string Token() { return Key("TestPanelToken"); }

// Logs a response. Must not be used for accounts, because they contain a token.
template <class Entity>
void LogResponse(const Entity* response) {
  LogManager::Debug(LogTags::BaseModule, "{0}", response ? WriteEntity(*response) : "No response");
}

void StoreAccount(const UserEntity* user) {
  if (user) CashUserService::HandleUserEntity(*user);
}

}  // namespace

void TestCashServer::Describe(engine::Fields& fields) {
  using Server = CashServerService;
  constexpr int rewardAtStart = 10035, claimedReward = 10000;  // ids
  constexpr int videosLeft = 20;
  fields.Action("Register", [] { Server::Register(false, StoreAccount); });
  fields.Action("Login", [] { Server::Login(Token(), {}); });
  fields.Action("Gonext", [] { Server::Gonext(Token(), rewardAtStart, LogResponse<StrengthEntity>); });
  fields.Action("QueryStrength", [] { Server::QueryStrength(Token(), LogResponse<StrengthEntity>); });
  fields.Action("AddStrengthByAd",
                [] { Server::StrengthAdv(Token(), videosLeft, LogResponse<StrengthEntity>); });
  fields.Action("Reward", [] { Server::Reward(Token(), claimedReward, 1, LogResponse<RewardEntity>); });
  fields.Action("Withdraw", [] { Server::Withdraw(Token(), "0", 0, LogResponse<WithdrawEntity>); });
  fields.Action("QueryAdInterCount", [] { Server::QueryAdInterCount(Token()); });
}

}  // namespace game
