#include "cash/cash_server_service.h"

#include <set>

#include "shell/addresses.h"
#include "shell/log_manager.h"

namespace game {
namespace {

constexpr double TimeoutSeconds = 10;

engine::PerRun<std::set<std::string>> pendingRequests;

}  // namespace

bool CashServerService::HasServer() { return !Address("RewardServer").empty(); }

template <class Entity>
void CashServerService::Post(const char* path, std::vector<engine::HttpField> fields, Callback<Entity> done) {
  const bool isPending = !pendingRequests->insert(path).second;
  if (isPending) return;  // `done` isn't needed: the pending request's callback does the same
  engine::Http::Current().Send(
      {.Url = Address("RewardServer", path),
       .Method = engine::HttpRequest::Kind::Post,
       .Fields = std::move(fields),
       .MaxBodySize = 64 * 1024,
       .Timeout = TimeoutSeconds,
       .OnDone = [path, done = std::move(done)](const engine::HttpResponse& response) {
         pendingRequests->erase(path);
         const auto entity = response.IsSuccess() ? ReadEntity<Entity>(response.Body) : std::nullopt;
         if (!entity)
           LogManager::Warning(LogTags::BaseModule, "No valid response to {0}: {1} {2}", path,
                               response.Status, response.Error);
         if (done) done(entity ? &*entity : nullptr);
       }});
}

void CashServerService::Register(bool organic, Callback<UserEntity> done) {
  Post("register", {{"N1", organic ? "1" : "0"}}, std::move(done));
}

void CashServerService::Login(const std::string& token, Callback<UserEntity> done) {
  Post("login", {{"Token", token}}, std::move(done));
}

void CashServerService::Gonext(const std::string& token, int rewardId, Callback<StrengthEntity> done) {
  Post("gonext", {{"Token", token}, {"RewardId", std::to_string(rewardId)}}, std::move(done));
}

void CashServerService::QueryStrength(const std::string& token, Callback<StrengthEntity> done) {
  Post("strength", {{"Token", token}}, std::move(done));
}

void CashServerService::StrengthAdv(const std::string& token, int videosLeft, Callback<StrengthEntity> done) {
  Post("strength/adv", {{"Token", token}, {"Avth", std::to_string(videosLeft)}}, std::move(done));
}

void CashServerService::Reward(const std::string& token, int rewardId, int multiple,
                               Callback<RewardEntity> done) {
  Post("reward",
       {{"Token", token}, {"RewardId", std::to_string(rewardId)}, {"Multiple", std::to_string(multiple)}},
       std::move(done));
}

void CashServerService::Withdraw(const std::string& token, const std::string& account,
                                 int completedWithdrawals, Callback<WithdrawEntity> done) {
  Post("goods/20", {{"Token", token}, {"Account", account}, {"GCount", std::to_string(completedWithdrawals)}},
       std::move(done));
}

void CashServerService::QueryAdInterCount(const std::string& token) {
  engine::Http::Current().Send({.Url = Address("RewardServer", "adi"),
                                .Method = engine::HttpRequest::Kind::Post,
                                .Fields = {{"Token", token}},
                                .Timeout = TimeoutSeconds});
}

}  // namespace game
