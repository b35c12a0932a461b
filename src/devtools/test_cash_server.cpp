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

// Must not be used for accounts, because they contain a token.
template <class Entity>
void Write(const Entity* reply) {
  LogManager::Debug(LogTags::BaseModule, "{0}", reply ? WriteEntity(*reply) : "No response");
}

void StoreAccount(const UserEntity* user) {
  if (user) CashUserService::HandleUserEntity(*user);
}

}  // namespace

void TestCashServer::Describe(engine::Fields& fields) {
  using Server = CashServerService;
  fields.Action("Register", [] { Server::Register(false, StoreAccount); });
  fields.Action("Login", [] { Server::Login(Token(), {}); });
  fields.Action("Gonext", [] { Server::Gonext(Token(), 10035, Write<StrengthEntity>); });
  fields.Action("QueryStrength", [] { Server::QueryStrength(Token(), Write<StrengthEntity>); });
  fields.Action("AddStrengthByAd", [] { Server::StrengthAdv(Token(), 20, Write<StrengthEntity>); });
  fields.Action("Reward", [] { Server::Reward(Token(), 10000, 1, Write<RewardEntity>); });
  fields.Action("Withdraw", [] { Server::Withdraw(Token(), "0", 0, Write<WithdrawEntity>); });
  fields.Action("QueryAdInterCount", [] { Server::QueryAdInterCount(Token()); });
}

}  // namespace game
