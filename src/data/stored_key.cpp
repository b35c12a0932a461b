#include "data/stored_key.h"

#include "data/user_id_helper.h"

namespace game {

std::string UserKey(StoredKey key) { return UserKey(key, UserIdHelper::Instance()->UserId); }

std::string UserKey(StoredKey key, int64_t userId) { return std::string(key) + std::to_string(userId); }

}  // namespace game
