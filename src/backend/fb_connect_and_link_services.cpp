#include "backend/fb_connect_and_link_services.h"

#include "data/database_manager.h"
#include "data/inbox_dao.h"
#include "data/level_helper.h"
#include "data/paid_goods.h"
#include "data/reset_manager.h"
#include "data/transaction.h"
#include "data/user_id_change_listener.h"
#include "data/user_id_helper.h"
#include "shell/constants.h"
#include "shell/log_manager.h"
#include "social/friends/facebook_session.h"
#include "social/social_helper.h"

namespace game {
namespace {

constexpr int BeginnerLevels = 5;

// Whether the player has won only a few levels with the current account.
bool IsBeginner() { return LevelHelper::Instance()->GetHighestLevelUserWon() < BeginnerLevels; }

void NotifyServices(int64_t userId, const std::string& fbId, bool isOtherAccount) {
  UserIdHelper& player = *UserIdHelper::Instance();
  player.PushTagChanged(Constants::PushFBTag, fbId);
  player.PushTagChanged(Constants::PushUserIdTag, std::to_string(userId));
  UserIdChangeListener::UserIdChanged();
  if (isOtherAccount) SocialHelper::RefreshUser();
  FacebookSession* facebook = FacebookSession::Instance();
  if (facebook && fbId.empty()) facebook->LogOut();
}

}  // namespace

bool FbConnectAndLinkServices::SwitchUser(int64_t newUserId, const std::string& newToken,
                                          const std::string& newFbId, const std::string& newFbToken) {
  UserIdHelper& player = *UserIdHelper::Instance();
  const int64_t oldUserId = player.UserId;
  const bool isOtherAccount = oldUserId != newUserId;
  const bool replacesAccount = isOtherAccount && oldUserId != 0;
  if (isOtherAccount)
    LogManager::Debug(LogTags::ConnectToFacebookCommand, "User Id is changed. Old:{0} New:{1}", oldUserId,
                      newUserId);
  const Rewards paid = PaidGoods::FindTransferable(IsBeginner());
  Transaction changes(*DatabaseManager::Instance());
  if (replacesAccount) {
    // Without its token, the player couldn't return to a guest account.
    if (!player.IsConnectedToFb()) player.SaveCurrentUserIdAndToken();
    ResetManager::Instance()->ResetAll();
  }
  player.UserId = newUserId;
  player.Token = newToken;
  player.FacebookId = newFbId;
  player.FacebookToken = newFbToken;
  player.FacebookName.clear();
  player.WriteToDb();
  if (replacesAccount) {
    player.MarkProgressMissing();
    PaidGoods::Transfer(paid);
  }
  if (isOtherAccount) InboxDAO::Instance()->LoadFromFile(std::to_string(newUserId));
  changes.Commit();
  NotifyServices(newUserId, newFbId, isOtherAccount);
  return replacesAccount;
}

}  // namespace game
