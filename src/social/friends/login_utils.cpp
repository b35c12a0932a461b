#include "social/friends/login_utils.h"

#include "data/user_id_helper.h"
#include "social/friends/facebook_session.h"
#include "social/friends/fb_friends_manager.h"

namespace game {

void LoginUtils::SoftLogout() {
  FacebookSession::Instance()->LogOut();
  FBFriendsManager::Reset();
  UserIdHelper& player = *UserIdHelper::Instance();
  player.FacebookId = player.FacebookToken = "";
  player.WriteToDb();
}

}  // namespace game
